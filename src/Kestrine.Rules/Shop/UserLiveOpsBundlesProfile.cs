using System.Globalization;

namespace Kestrine.Rules.Shop;

/// <summary>The bundles that the player has bought, and those that they saw last.</summary>
public sealed class UserLiveOpsBundlesProfile(MyProfileTO profileTO) : BaseSubProfile<LiveOpsBundlesProfileTO>(profileTO)
{
    /// <summary>
    /// The clocks of devices and servers may differ by this much, so a bundle's sale counts as over only this long after its end.
    /// </summary>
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

    /// <summary>
    /// Removes purchased bundles that no longer exist. A bundle that a group sells repeatedly is also removed when its sale ends, so that
    /// the player can buy it again in the next sale.
    /// </summary>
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
    /// Whether the sale in which the player bought the bundle is over. The dates of that sale are stored, since the same bundle may be on
    /// sale again when the player returns.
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
