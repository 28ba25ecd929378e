namespace Kestrine.Rules.Shop;

/// <summary>
/// The configured shop, which determines the items that the player sees now. While an item is shown, the profile stores a record of it,
/// with the rewards that were drawn for this player.
/// </summary>
public sealed partial class ShopSystem
{
    const string Channel = "Shop";

    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly UserDebugData userDebugData = null!;
    [Inject] readonly UserShopItems userShopItems = null!;
    [Inject] readonly UserShopIAPState userShopIAPState = null!;
    [Inject] readonly UserRandoms userRandoms = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPickerSystem = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly LegacyShopSystemRoosters roosters = null!;
    [Inject] readonly FrontendStateData frontendStateData = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;

    List<LegacyShopItem>? currentShopItems;
    List<ShopItemList> currentShopItemList = [];
    DateTime? nextNewShopItemDisplayTime;

    /// <summary>Prevents refreshes of the shop while a new player gets their first rewards.</summary>
    public bool disableShopRefreshForInitialisation;

    ShopSettings Settings => gameConfig.ShopSettings;

    public void SetDisableShopRefreshForInitialisation(bool disable) => disableShopRefreshForInitialisation = disable;

    public List<LegacyShopItem> GetCurrentShopItems()
    {
        if (currentShopItems == null) BuildLists(time.TimestampWithoutCheatTime);
        return currentShopItems!;
    }

    /// <summary>Returns the current items, grouped by the sections of the shop.</summary>
    public List<ShopItemList> GetCurrentShopItemAsCollection()
    {
        GetCurrentShopItems();
        return currentShopItemList;
    }

    public int Cmd_GetCurrentShopItemListCount() => GetCurrentShopItemAsCollection().Sum(list => list.LegacyItems.Count);

    public LegacyShopItem? GetShopItemForTemplate(ShopItemTemplate? template) =>
        template == null ? null : GetCurrentShopItems().Find(item => item.GetTemplate()?.id == template.id);

    /// <summary>
    /// Returns the item to buy, created from its record. The lists of items aren't used, since they may be outdated, and a server has none.
    /// </summary>
    public LegacyShopItem? GetRecordedItem(ShopItemTemplate template) =>
        userShopItems.GetItem(template) is { } record && TestRewardsValid(record) ? CreateItem(record) : null;

    public ShopItemCollection? FindShopItemInItemList(ShopItemTemplate? template) => template?.ShopCategory is not { } category ? null
        : Array.Find(
            Settings.ShopItemCollections, collection => Array.Exists(collection.ShopCategories, entry => entry?.id == category.id));

    public ShopItemIterator GetShopItemIterator() => ShopItemIterator.CreateShopItemIterator(gameConfig, ShopItemInclusionType.Generic);

    /// <summary>Adds new items, removes those that have ended, and makes daily items available again.</summary>
    public void Cmd_RefreshShop(DateTime timeNow)
    {
        if (disableShopRefreshForInitialisation) return;
        GetCurrentShopItems(); // Caches the old items, to compare them with the new ones.
        var candidates = GetShopItemIterator();
        RemoveOrRenewItems(candidates, timeNow);
        foreach (var template in candidates.ShopItems)
            if (ShouldAddNewItem(template, timeNow)) AddItem(template);
            else Cmd_RefreshItemIfRequired(userShopItems.GetItem(template));
        Cmd_RegenerateShopItemList(timeNow);
        Cmd_CalculateNextNewShopItemDisplayTime(timeNow, candidates);
    }

    void RemoveOrRenewItems(ShopItemIterator candidates, DateTime timeNow)
    {
        var records = userShopItems.GetItems();
        for (var i = records.Count - 1; i >= 0; i--)
        {
            var record = records[i];
            if (record.Template is { } template && candidates.HasShopItem(template)
                && (CanBeShown(template, timeNow, false) || MustRemember(record, timeNow)))
            {
                if (template.repeatsDaily && GetDay(template, GetShopTime(timeNow)) > GetDay(template, record.LastPurchaseTime))
                    record.TimesPurchased = 0;
                continue;
            }

            if (record.Template is { } gone && (!gone.HideInShopListWhenAtMaxPurchases || LegacyShopItem.IsWithinMaxPurchases(record)))
                SendShopBundleEndedAnalytic(record);
            records.RemoveAt(i);
        }
    }

    /// <summary>
    /// Whether the record of a hidden item must be kept. Otherwise, its number of purchases would be lost, and a one-time item could be
    /// bought again.
    /// </summary>
    bool MustRemember(ShopItemTO record, DateTime timeNow) =>
        record is { TimesPurchased: > 0, Template: { } template } && !LegacyShopItem.IsUnlimitedPurchases(template)
            && IsItsTime(template, timeNow);

    void AddItem(ShopItemTemplate template)
    {
        MorvicRandom random = new(userRandoms.GetNextRandomShopSeed());
        ShopItemTO record = new(gameConfig.Root) { Template = template, PreCalculatedRewards = PreCalculateRewards(template, random) };
        userShopItems.AddNewItem(record);
        roosters.Cmd_NewShopItemAdded(template);
        foreach (var featured in record.PreCalculatedRewards.Rewards.OfType<FeaturedSongRewardTO>())
            foreach (var beatmap in featured.BeatmapSelection?.beatmaps ?? []) userShopItems.AddPreviouslyFeaturedSong(beatmap);
        SendShopBundleStartedAnalytic(record);
    }

    public void Cmd_RegenerateShopItemList(DateTime timeNowUnAdjusted)
    {
        var before = GetCurrentShopItems();
        var countBefore = Cmd_GetCurrentShopItemListCount();
        BuildLists(timeNowUnAdjusted);
        roosters.Cmd_SanitiseRoosters();
        var isAnnounced = Cmd_CalculateUpdateEventCheck(before, GetCurrentShopItems());
        if (isAnnounced || countBefore == 0 || countBefore == Cmd_GetCurrentShopItemListCount()) return;
        events.Dispatch(new ShopSystemItemsUpdatedEvent(null, null));
    }

    void BuildLists(DateTime timeNowUnAdjusted)
    {
        currentShopItems = ConvertToShopItems(userShopItems.GetItems(), timeNowUnAdjusted);
        currentShopItemList = SortIntoCollections(currentShopItems);
    }

    public List<LegacyShopItem> ConvertToShopItems(IEnumerable<ShopItemTO> records, DateTime timeNowUnAdjusted) =>
        [.. records.Where(record => TestRewardsValid(record) && CanBeShown(record.Template, timeNowUnAdjusted, false)).Select(CreateItem)];

    public List<ShopItemList> ConvertToShopItemCollection(IEnumerable<ShopItemTO> records, DateTime timeNowUnAdjusted) =>
        SortIntoCollections(ConvertToShopItems(records, timeNowUnAdjusted));

    List<ShopItemList> SortIntoCollections(List<LegacyShopItem> items) =>
        [.. Settings.ShopItemCollections.Select(collection => new ShopItemList(collection, FindItemsIn(collection, items)))];

    static List<IShopItem> FindItemsIn(ShopItemCollection collection, List<LegacyShopItem> items) =>
        [.. collection.ShopCategories.Where(category => category != null).SelectMany(category => items.Where(item =>
            item.GetTemplate() is { } template && template.ShopCategory?.id == category.id
                && (!template.HideInShopListWhenAtMaxPurchases || item.WithinMaxPurchases())))];

    LegacyShopItem CreateItem(ShopItemTO record)
    {
        var item = container.CreateInstance<LegacyShopItem>();
        item.InitFromTO(record);
        return item;
    }

    /// <summary>
    /// Announces the items that have appeared or disappeared, and clears the alerts of those that have disappeared. Returns false if there
    /// was nothing to announce.
    /// </summary>
    public bool Cmd_CalculateUpdateEventCheck(List<LegacyShopItem> originalShopItems, List<LegacyShopItem> newShopItems)
    {
        var added = newShopItems.FindAll(item => !ContainsShopItemTemplate(originalShopItems, item));
        var removed = originalShopItems.FindAll(item => !ContainsShopItemTemplate(newShopItems, item));
        var hasChanged = added.Count + removed.Count > 0;
        if (hasChanged) events.Dispatch(new ShopSystemItemsUpdatedEvent(added, removed));
        frontendStateData.Cmd_ClearInvalidShopItemAlerts(newShopItems);
        return hasChanged;
    }

    public static bool ContainsShopItemTemplate(List<LegacyShopItem> items, LegacyShopItem item) =>
        items.Exists(other => other.GetTemplate() == item.GetTemplate());

    /// <summary>Does nothing: skipped time is stored in the developer's own data.</summary>
    public void Cmd_Cheat_SkipTime(DateTime timeNow, TimeSpan timespan) { }
}

/// <summary>The configured items that are part of any section of the shop, without duplicates.</summary>
public sealed class ShopItemIterator
{
    readonly Dictionary<uint, ShopItemTemplate> shopItemsById = [];

    public List<ShopItemTemplate> ShopItems { get; } = [];

    public static ShopItemIterator CreateShopItemIterator(GameConfig config, ShopItemInclusionType? inclusionType = null)
    {
        ShopItemIterator items = new();
        HashSet<uint?> categories = [.. config.ShopSettings.ShopItemCollections
            .SelectMany(static collection => collection.ShopCategories).Select(static category => category?.id)];
        foreach (var item in config.ShopItems)
            if ((inclusionType == null || item.InclusionType == inclusionType) && item.ShopCategory is { } category
                && categories.Contains(category.id))
                items.AddShopItem(item);
        return items;
    }

    public void AddShopItem(ShopItemTemplate? item)
    {
        if (item != null && shopItemsById.TryAdd(item.id, item)) ShopItems.Add(item);
    }

    public bool HasShopItem(ShopItemTemplate? item) => item != null && shopItemsById.ContainsKey(item.id);
}
