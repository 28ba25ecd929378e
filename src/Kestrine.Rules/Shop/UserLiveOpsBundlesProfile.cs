using System.Globalization;

namespace Kestrine.Rules.Shop;

/// <summary>The bundles that the player has bought, and those that they were shown last.</summary>
public sealed class UserLiveOpsBundlesProfile(MyProfileTO profileTO) : BaseSubProfile<LiveOpsBundlesProfileTO>(profileTO)
{
    /// <summary>Around the ends of a turn, devices and servers may differ.</summary>
    static readonly TimeSpan tolerance = TimeSpan.FromMinutes(1);

    [Inject] readonly LiveOpsBundleConfig liveOpsBundleConfig = null!;
    [Inject] readonly KestrineTime time = null!;

    protected override LiveOpsBundlesProfileTO CreateInitialData(TesselRoot root) => new(root);

    public bool HasAlreadyBought(BaseLiveOpsBundleTemplate? bundle) => bundle != null && Data.purchasedItems_id.Contains(bundle.id);
    public bool IsForcedShown(BaseLiveOpsBundleTemplate? bundle) => bundle != null && Data.forcedVisibleItems_id.Contains(bundle.id);

    public void Cmd_SetAsBought(BaseLiveOpsBundleTemplate? bundle)
    {
        if (bundle == null || HasAlreadyBought(bundle)) return;
        Data.purchasedItems = [.. Data.purchasedItems, bundle];
        Data.purchasedTurns.Add(CreateEntry(bundle, GetTurnId(bundle)));
    }

    public void Cmd_RemoveBought(BaseLiveOpsBundleTemplate bundle)
    {
        Data.purchasedItems = Data.purchasedItems.FindAll(item => item != bundle);
        Data.purchasedTurns.RemoveAll(turn => turn.uniqueShopId == GetTurnId(bundle));
    }

    public void Cmd_SetForcedShown(BaseLiveOpsBundleTemplate? bundle, bool forceShow)
    {
        if (bundle == null || forceShow == IsForcedShown(bundle)) return;
        Data.forcedVisibleItems = forceShow
            ? [.. Data.forcedVisibleItems, bundle] : Data.forcedVisibleItems.FindAll(item => item != bundle);
    }

    public Cheat_MorvicAudit CreateSetForcedShownCheatAudit(BaseLiveOpsBundleTemplate bundle, bool forceShow) =>
        new(bundle.Root) { cheat = CheatType.ForceShowLiveOpsBundle, value1 = (int)bundle.id, value2 = forceShow ? 1 : 0 };

    public void Cmd_RunSetForcedShownCheatAudit(Cheat_MorvicAudit audit) =>
        Cmd_SetForcedShown(liveOpsBundleConfig.GetLiveOpsBundleById((uint)audit.value1), audit.value2 > 0);

    public List<LiveOpsBundlesProfileEntryTO> GetTrackedLiveOpsBundles() => Data.trackedLiveOpsBundles;

    public void Cmd_StoreTrackedItems(IEnumerable<LiveOpsBundleShopItem> items) =>
        Data.trackedLiveOpsBundles = [.. items.Select(item =>
            CreateEntry(item.Template, item.UniqueShopId, item.PurchaseDataWrapper.IAPPurchaseData?.USDReportingCents ?? 0))];

    /// <summary>Forgets bundles that are gone. Those of a group can be bought again when their next turn comes.</summary>
    public void Cmd_SanitizeOldItems(
        IReadOnlyCollection<BaseLiveOpsBundleTemplate> validBundles, IReadOnlyCollection<BaseLiveOpsBundleTemplate> validGroupBundles)
    {
        Data.purchasedItems =
            Data.purchasedItems.FindAll(
                bundle => validBundles.Contains(bundle) && !(validGroupBundles.Contains(bundle) && IsTurnOver(bundle)));
        Data.purchasedTurns.RemoveAll(turn => !Data.purchasedItems.Exists(bundle => GetTurnId(bundle) == turn.uniqueShopId));
        Data.forcedVisibleItems = Data.forcedVisibleItems.FindAll(validBundles.Contains);
    }

    /// <summary>
    /// Whether the turn in which the bundle was bought is over. The dates of that turn are stored: the bundle may have its next turn when
    /// the player returns.
    /// </summary>
    bool IsTurnOver(BaseLiveOpsBundleTemplate bundle)
    {
        var turn = Data.purchasedTurns.Find(turn => turn.uniqueShopId == GetTurnId(bundle)) ?? CreateEntry(bundle, "");
        return turn.startTime > time.Timestamp + tolerance || turn.endTime < time.Timestamp - tolerance;
    }

    LiveOpsBundlesProfileEntryTO CreateEntry(BaseLiveOpsBundleTemplate bundle, string id, int usdReportingCents = 0) => new(Data.Root)
    {
        uniqueShopId = id, usdReportingCents = usdReportingCents,
        startTime = LiveOpsBundleUtils.GetStartTime(bundle, liveOpsBundleConfig, time),
        endTime = LiveOpsBundleUtils.GetEndTime(bundle, liveOpsBundleConfig, time),
    };

    static string GetTurnId(BaseLiveOpsBundleTemplate bundle) => bundle.id.ToString(CultureInfo.InvariantCulture);
}
