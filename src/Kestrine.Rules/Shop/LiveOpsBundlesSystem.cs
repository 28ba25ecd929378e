/*
 * Creates the shop items of the configured bundles, keeps the list of those on sale, and reports
 * when bundles start and end. Items are validated and created once; GenerateCachedShopItemList
 * then filters them through CanPurchaseBundle for the current timestamp. ShopItemsList repeats
 * this filtering when the timestamp differs from shownAt, and handlers such as Cmd_OnSongUnlocked
 * force it by clearing shownAt. NeedsToUpdateSystem compares the list with the bundles tracked in
 * the profile, and Cmd_UpdateSystem reports the differences before it stores the new state.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Shop;

/// <summary>Bundles that are on sale for a limited time. The list of current bundles is cached until it may have changed.</summary>
public sealed partial class LiveOpsBundlesSystem : IShopSubSystem, IPurchasingSubsystem
{
    internal const string Channel = "LiveOpsBundles";

    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsBundleConfig liveOpsBundleConfig = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly UserLiveOpsBundlesProfile bundlesProfile = null!;
    [Inject] readonly UserPurchasingV2 userPurchasing = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly PurchasingSystemV2 purchasingSystem = null!;
    [Inject] readonly PurchasingUtils purchasingUtils = null!;
    [Inject] readonly ShopOwnedSongRefundsSystem ownedSongRefunds = null!;
    [Inject] readonly ShopSubSystemRoosters shopRoosters = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPickerSystem = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CardGachaBoxSystem cardGachaBoxSystem = null!;
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;

    /// <summary>The items of all configured bundles, with the result of their validation. They don't change while the game runs.</summary>
    List<(LiveOpsBundleShopItem Item, bool IsValid)>? allItems;
    /// <summary>
    /// The items on sale. The list is created again for each command, since commands have different times and may change what is on sale.
    /// </summary>
    List<LiveOpsBundleShopItem>? shownItems;
    /// <summary>The time for which <see cref="shownItems"/> was calculated. Null if the list is outdated.</summary>
    DateTime? shownAt;
    /// <summary>
    /// The next moment at which the list may change through time alone, or null if none is known.
    /// It is calculated together with shownItems, so ShopItemsList must be read before it.
    /// </summary>
    DateTime? soonestBundleChange;

    /// <summary>
    /// Read again on each use. Turning the flag off empties AllItems but keeps allItems, so the
    /// same items return when it is turned on again.
    /// </summary>
    bool IsEnabled => featureFlags.LiveOpsBundlesEnabled;

    public List<LiveOpsBundleShopItem> AllCMSBundles => [.. AllItems.Select(entry => entry.Item)];
    /// <summary>
    /// Leaves out the bundles meant for groups, which are in AllValidatedBundleGroupBundles.
    /// Validated doesn't mean on sale: time, requirements and contents are checked by
    /// CanPurchaseBundle.
    /// </summary>
    public List<LiveOpsBundleShopItem> AllValidatedLiveOpsBundles => FindValidated(inGroups: false);
    public List<LiveOpsBundleShopItem> AllValidatedBundleGroupBundles => FindValidated(inGroups: true);
    public List<LiveOpsBundleShopItem> AllValidatedBundles => [.. AllValidatedLiveOpsBundles, .. AllValidatedBundleGroupBundles];
    /// <summary>The bundles that were on sale when <see cref="ShopItemsList"/> was last calculated.</summary>
    public IReadOnlyList<LiveOpsBundleShopItem> VisibleBundlesInShop => shownItems ?? [];

    public IReadOnlyList<LiveOpsBundleShopItem> ShopItemsList
    {
        get
        {
            // A shownAt of null equals no timestamp, so an invalidated list is always calculated
            // again, even within the same command.
            if (shownAt != time.Timestamp) GenerateCachedShopItemList();
            return shownItems!;
        }
    }

    /// <summary>
    /// The spread runs the lazy iterators once and stores the items, so that all callers share the
    /// same objects. While the feature is off nothing is stored, and the items are created on the
    /// first use after it is turned on.
    /// </summary>
    List<(LiveOpsBundleShopItem Item, bool IsValid)> AllItems =>
        !IsEnabled ? [] : allItems ??= [.. liveOpsBundleConfig.LiveOpsBundles.SelectMany(CheckAndCreateLiveOpsBundle)];

    /// <summary>
    /// Each item falls on one side of allowInBundleGroup, so AllValidatedBundles can join both
    /// lists without duplicates. The order of the configuration is kept.
    /// </summary>
    List<LiveOpsBundleShopItem> FindValidated(bool inGroups) =>
        [.. AllItems.Where(entry => entry.IsValid && entry.Item.Template.allowInBundleGroup == inGroups).Select(entry => entry.Item)];

    /// <summary>
    /// True for validated bundles whether or not they are on sale. GetRewards depends on this to
    /// serve a payment that finishes after the bundle's end.
    /// </summary>
    public bool ContainsTemplate(BaseLiveOpsBundleTemplate? bundle) =>
        AllItems.Exists(entry => entry.IsValid && entry.Item.Template == bundle);

    /// <summary>
    /// Returns the items even if validation fails, marked as invalid, because AllCMSBundles
    /// includes them.
    /// </summary>
    IEnumerable<(LiveOpsBundleShopItem, bool)> CheckAndCreateLiveOpsBundle(BaseLiveOpsBundleTemplate bundle)
    {
        var result = LiveOpsBundleValidation.ValidateLiveOpsBundle(
            bundle, gameConfig, campaignSongs.AllUserPlayableBeatmaps, null, liveOpsBundleConfig, time);
        // A failed bundle that has already ended is not worth a warning, so only current and
        // future ones are logged.
        if (!result.CanUse && LiveOpsBundleUtils.GetEndTime(bundle, liveOpsBundleConfig, time) > time.Timestamp)
            Logger.WarnWithCode(Channel, ErrorCodes.LiveOpsBundleNotValid,
                "LiveOpsBundle Validation failed for bundle id:", bundle.id,
                " idLabel:", bundle.idLabel is "" ? "NULL" : bundle.idLabel, " ",
                string.Join("; ", result.Fails.Select(fail => fail.Details)));
        return GenerateBundleShopItems(bundle).Select(item => (item, result.CanUse));
    }

    /// <summary>
    /// Creates one item per data set for a dynamic bundle: three data sets give three items with
    /// the same template and the indexes 0 to 2. EvaluateDynamicBundleSet later decides which of
    /// them applies.
    /// </summary>
    IEnumerable<LiveOpsBundleShopItem> GenerateBundleShopItems(BaseLiveOpsBundleTemplate bundle)
    {
        if (bundle is DynamicGachaLiveOpsBundleTemplate dynamic)
        {
            // If there are no data sets, the comparison with null is false and the bundle gets no
            // items.
            for (var i = 0; i < dynamic.dataSets?.dataSets.Length; i++)
            {
                var item = container.CreateInstance<LiveOpsBundleShopItem>();
                item.Setup(dynamic, i);
                yield return item;
            }
            yield break;
        }
        var single = container.CreateInstance<LiveOpsBundleShopItem>();
        single.Setup(bundle);
        yield return single;
    }

    /// <summary>
    /// Filters the items for the current time, then works out when time alone will next change the
    /// result. Standalone bundles come first, followed by those of the current groups.
    /// </summary>
    void GenerateCachedShopItemList()
    {
        // The boxes must be generated again, since the player's songs may have changed within the
        // same timestamp.
        previewBoxes.Clear();
        var now = time.Timestamp;
        var standalone = AllValidatedLiveOpsBundles;
        var ofGroups = AllValidatedBundleGroupBundles;
        shownItems =
        [
            .. standalone.Where(BundleValidForPurchase),
            .. LiveOpsBundleUtils.GetCurrentBundlesFromBundleGroup(liveOpsBundleConfig, now)
                .SelectMany(current => ofGroups.Where(item => item.Template == current && BundleValidForPurchase(item))),
        ];
        // Set only after the filtering. The checks in CanPurchaseBundle must therefore not read
        // ShopItemsList, which would start this method again without end.
        shownAt = now;

        // Only hidden bundles with a start in the future count. Those hidden for another reason,
        // such as a requirement, don't become available through time.
        var starts = standalone.Except(shownItems).Select(item => LiveOpsBundleUtils.GetStartTime(item.Template, liveOpsBundleConfig, time))
            .Where(start => start > now);
        // Items with a payment in progress and forced ones are shown regardless of time, so their
        // end changes nothing. For an end at 14:00, the next change is 14:00 when seen at 13:50,
        // and 14:01 when seen at 14:00:30.
        var ends = shownItems.Where(item => !item.IsPurchaseInProgress && !bundlesProfile.IsForcedShown(item.Template))
            .Select(item => LiveOpsBundleUtils.GetEndTime(item.Template, liveOpsBundleConfig, time))
            // An item stays in the list for as long as it can still be bought after its end.
            .Select(end => end > now ? end : end + tolerance);
        var groupChange = IsEnabled ? LiveOpsBundleUtils.GetSoonestBundleGroupChange(liveOpsBundleConfig, now) : null;
        // The cast to a nullable type lets Min skip a missing group change and return null for no
        // changes at all, where it would otherwise throw.
        soonestBundleChange = starts.Concat(ends).Select(change => (DateTime?)change).Append(groupChange).Min();
    }

    /// <summary>
    /// Only marks the list as outdated. The old shownItems stay readable, which
    /// VisibleBundlesInShop and Cmd_OnIAP make use of.
    /// </summary>
    public void InvalidateCache()
    {
        shownAt = null;
        previewBoxes.Clear();
    }

    /// <summary>
    /// New songs or cards can change what a bundle still has to give. The list isn't calculated
    /// here but at its next use.
    /// </summary>
    public void Cmd_NewDeluxeSongsAdded() => InvalidateCache();
    public void Cmd_NewCardsReceived() => InvalidateCache();

    public void Cmd_OnSessionStarted()
    {
        // With the feature off both lists would be empty, and the profile would be cleaned up as
        // if no bundles existed.
        if (!IsEnabled) return;
        bundlesProfile.Cmd_SanitizeOldItems(
            [.. AllValidatedBundles.Select(item => item.Template)], [.. AllValidatedBundleGroupBundles.Select(item => item.Template)]);
    }

    public void Cmd_OnSongUnlocked(BeatmapTemplate beatmap) => InvalidateCache();
    public void Cmd_OnNewVenueReached() => InvalidateCache();
    public void Cmd_RefreshAfterSongAllocation() => InvalidateCache();

    public void Cmd_OnIAP(ShopItemTemplate item)
    {
        // Uses the list from before the payment. A new list would already take the payment into account.
        List<string> before = [.. (shownItems ?? ShopItemsList).Select(bundle => bundle.Template.idLabel)];
        InvalidateCache();
        // Compares labels in order, so a bundle that was added, removed or moved triggers the
        // event. With "a", "b" before and only "b" after, it is sent.
        if (!before.SequenceEqual(ShopItemsList.Select(bundle => bundle.Template.idLabel)))
            events.Dispatch(new ShopSystemItemsUpdatedEvent(null, null));
    }

    public bool NeedsToUpdateSystem()
    {
        if (!featureFlags.TrackLiveOpsBundlesInProfile) return false;
        var tracked = bundlesProfile.GetTrackedLiveOpsBundles();
        // The count finds tracked bundles that are gone, the search finds new ones. With a and b
        // tracked, a list of only a differs in count, while a list of b and c has the same count
        // but an untracked c.
        return tracked.Count != ShopItemsList.Count || ShopItemsList.Any(item => !IsTracked(item));
    }

    public void Cmd_UpdateSystem()
    {
        if (!featureFlags.TrackLiveOpsBundlesInProfile) return;
        // Must come before the new state is stored: the events are the differences between the
        // list and the tracked bundles, and storing first would remove them.
        if (analytics.Enabled)
            foreach (var evt in GetBundleStartAndEndAnalytics(ShopItemsList)) analytics.Track(evt);
        bundlesProfile.Cmd_StoreTrackedItems(ShopItemsList);
    }

    /// <summary>Reports the bundles that have started or ended since the player last saw the list.</summary>
    public List<MorvicAnalyticEvent> GetBundleStartAndEndAnalytics(IReadOnlyList<LiveOpsBundleShopItem> items)
    {
        if (!featureFlags.SendLiveOpsBundleStartEndAnalytics) return [];
        // A bundle that is gone may no longer have an item, so its end event takes the time from
        // the tracked entry. For a new bundle the end time is calculated.
        var gone = bundlesProfile.GetTrackedLiveOpsBundles().Where(entry => !items.Any(item => item.UniqueShopId == entry.uniqueShopId));
        var come = items.Where(item => !IsTracked(item));
        return
        [
            .. gone.Select(entry => CreateEvent(IAPBundleEndEvent, entry.uniqueShopId, entry.endTime)),
            .. come.Select(item =>
                CreateEvent(
                    IAPBundleStartEvent, item.UniqueShopId, LiveOpsBundleUtils.GetEndTime(item.Template, liveOpsBundleConfig, time))),
        ];

        static MorvicAnalyticEvent CreateEvent(string name, string uniqueShopId, DateTime endTime) =>
            new MorvicAnalyticEvent(name).Add(iap_game_product_id, uniqueShopId).Add(iap_bundle_end_time, endTime.ToUnixMs());
    }

    bool IsTracked(LiveOpsBundleShopItem item) =>
        bundlesProfile.GetTrackedLiveOpsBundles().Exists(entry => entry.uniqueShopId == item.UniqueShopId);

    public void PopulateShopItemsInto(List<IShopItem> items)
    {
        if (IsEnabled) items.AddRange(ShopItemsList);
    }

    /// <summary>
    /// Reading ShopItemsList brings soonestBundleChange up to date before it is returned. Without
    /// it, the value could belong to an earlier timestamp.
    /// </summary>
    public DateTime? GetTimeToRefreshShopItemList() => IsEnabled && ShopItemsList != null ? soonestBundleChange : null;

    /// <summary>
    /// Picks the first item in list order that isn't being paid for, hasn't had its full-screen
    /// alert seen, and is either marked for the home screen or of high priority. It doesn't record
    /// the alert as seen.
    /// </summary>
    public ShopAlertResult FindAlertToShowNow()
    {
        var important = ShopItemsList.FirstOrDefault(item => !item.IsPurchaseInProgress
            && !shopRoosters.HaveSeenAlert(item, ShopAlertType.FullScreen)
            && (item.Template.showOnHomescreenDialog || LiveOpsBundleUtils.IsHighPriorityBundle(item.Template, liveOpsBundleConfig)));
        return important == null
            ? ShopAlertResult.CreateBlank() : new(ShopAlertType.FullScreen, important, important.HomeScreenFullDialogPrefab);
    }

    /// <summary>Returns a bundle on sale whose box may contain the song.</summary>
    public LiveOpsBundleShopItem? FindBuyableBundleForBeatmap(BeatmapTemplate? beatmap)
    {
        // The fixed seed makes the search repeatable. The picker is evaluated directly and not
        // through the player's preview, so a match only means that the song is in the pool.
        MorvicRandom random = new(0);
        return beatmap == null ? null : AllValidatedLiveOpsBundles.Where(BundleValidForPurchase).FirstOrDefault(item =>
            item.Template is DynamicGachaLiveOpsBundleTemplate { gachaBoxTemplate.BeatmapPicker: { } picker }
            && beatmapPickerSystem.Evaluate(picker, random, null).beatmapPool.Exists(other => other.id == beatmap.id));
    }
}
