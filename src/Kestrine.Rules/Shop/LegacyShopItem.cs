namespace Kestrine.Rules.Shop;

/// <summary>An item of the configured shop, with the rewards that it gives this player.</summary>
public sealed class LegacyShopItem : IShopItem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly UserDebugData userDebugData = null!;
    [Inject] readonly MorvicLang lang = null!;
    [Inject] readonly KestrineTime time = null!;

    string uniqueShopId = "";

    public ShopItemTO ItemTO { get; private set; } = null!;

    public ShopCategoryTemplate? Category => null;
    public int CategoryOrdering => GetTemplate()?.CategoryOrdering ?? 0;
    public VantorAsset? ShopItemPrefab => GetVisuals()?.PrefabAsset;
    public DateTime? ExpiryTime => GetShowEndTimeWithoutCheatTimeSkip();
    public string UniqueShopId => uniqueShopId.Length > 0 ? uniqueShopId : uniqueShopId = GetTemplate().GetUniqueShopId();
    public bool RoosteringEnabled => false;
    public ShopPurchaseDataWrapper? PurchaseDataWrapper => null;

    public void InitFromTO(ShopItemTO item) => ItemTO = item;

    /// <summary>Recreates an item that left the shop during its payment.</summary>
    public void InitFromPendingIAPPurchase(ShopItemTemplate template, BaseRewardCollectionTO? precalculatedRewards) =>
        ItemTO = new(gameConfig.Root) { Template = template, PreCalculatedRewards = precalculatedRewards };

    public static bool IsUnlimitedPurchases(ShopItemTemplate? template) => template?.MaximumPurchaseCount < 1;

    public static bool IsWithinMaxPurchases(ShopItemTO? item) =>
        item?.Template is { } template && (IsUnlimitedPurchases(template) || item.TimesPurchased < template.MaximumPurchaseCount);

    public bool UnlimitedPurchases() => IsUnlimitedPurchases(GetTemplate());
    public bool WithinMaxPurchases() => IsWithinMaxPurchases(ItemTO);
    public int GetTimesPurchased() => ItemTO.TimesPurchased;
    public DateTime GetTimeOfLastPurchase() => ItemTO.LastPurchaseTime;
    public int GetMaxPurchaseCount() => GetTemplate()?.MaximumPurchaseCount ?? 0;

    /// <summary>
    /// When the item appears, by the real clock: time that a developer has skipped is subtracted. Compare it with
    /// <see cref="KestrineTime.TimestampWithoutCheatTime"/>.
    /// </summary>
    public DateTime GetShowBeginTime() => (GetTemplate()?.ShowBeginTime ?? default) - TimeSkip;
    /// <summary>
    /// When the item disappears, by the shop's clock, which includes time that a developer has skipped. Compare it with
    /// <see cref="KestrineTime.Timestamp"/>.
    /// </summary>
    public DateTime GetShowEndTimeWithoutCheatTimeSkip() => shopSystem.GetShowEndTime(ItemTO.Template!);
    /// <summary>
    /// When the item disappears, by the real clock: time that a developer has skipped is subtracted. Compare it with
    /// <see cref="KestrineTime.TimestampWithoutCheatTime"/>.
    /// </summary>
    public DateTime GetShowEndTimeWithCheatTimeSkip() => GetShowEndTimeWithoutCheatTimeSkip() - TimeSkip;

    /// <summary>
    /// When to announce the item. For a daily item, this is when it can be bought again, by the clock of
    /// <see cref="KestrineTime.Timestamp"/>. For any other item, it is when the item appears, by the clock of
    /// <see cref="KestrineTime.TimestampWithoutCheatTime"/>.
    /// </summary>
    public DateTime GetShowBeginTimeForNotification() =>
        GetTemplate() is { repeatsDaily: true } template ? ShopSystem.GetDailyBoundary(template, time.Timestamp) : GetShowBeginTime();

    public DateTime GetShowEndTimeForNotification() =>
        GetTemplate() is { repeatsDaily: true } ? GetShowBeginTimeForNotification().AddDays(1) : GetShowEndTimeWithoutCheatTimeSkip();

    public ShopItemTemplate? GetTemplate() => ItemTO.Template;
    public ShopItemVisualTemplate? GetVisuals() => GetTemplate()?.ItemVisual;
    public string GetTextureID() => ItemTO.GetTextureID();
    public IPurchasableItem? GetPurchasable() => PurchasableFactory.FromShopItemTemplate(GetTemplate());
    public bool GetIsContentAlreadyOwned() => ItemTO.ContentAlreadyOwned;
    public bool IsBundle() => GetTemplate()?.ShopCategory?.idLabel == "specialOffers";

    public BaseRewardCollectionTO? GetPrecalculatedRewards() => ItemTO.PreCalculatedRewards;
    public List<T>? GetPrecalculatedRewardsOfType<T>() where T : BaseRewardTO =>
        GetPrecalculatedRewards()?.Rewards.OfType<T>().Where(reward => reward.GetType() == typeof(T)).ToList();
    public GachaBoxRewardTO? GetFirstGachaBoxReward() => GetPrecalculatedRewardsOfType<GachaBoxRewardTO>()?.FirstOrDefault();

    public T? GetFirstRewardOfType<T>() where T : BaseRewardTemplate =>
        GetPurchasable()?.GetRewards()?.Rewards.OfType<T>().FirstOrDefault();
    public CurrencyRewardTemplate? GetFirstCurrencyReward() => GetFirstRewardOfType<CurrencyRewardTemplate>();

    public List<BeatmapTemplate> GetFeaturedSongRewardBeatmaps() =>
        [.. GetPrecalculatedRewardsOfType<FeaturedSongRewardTO>()?.SelectMany(reward => reward.BeatmapSelection?.beatmaps ?? []) ?? []];

    public BeatmapSelectionTO? GetFirstBeatmapSelection() =>
        GetPrecalculatedRewards()?.Rewards.Find(reward => reward is GachaBoxRewardTO or FeaturedSongRewardTO) switch
    {
        GachaBoxRewardTO box => box.GachaBox?.beatmapSelection,
        FeaturedSongRewardTO songs => songs.BeatmapSelection,
        _ => null,
    };

    /// <summary>The tag that all of the item's songs have.</summary>
    public SongTag? GetSongTag() =>
        GetPrecalculatedRewards()?.Rewards.Find(
            reward => reward is GachaBoxRewardTO { GachaBox.box: not null } or FeaturedSongRewardTO) switch
    {
        GachaBoxRewardTO box => box.GachaBox?.box?.BeatmapPicker?.SongTag,
        FeaturedSongRewardTO songs => songs.BeatmapPicker?.SongTag,
        _ => null,
    };

    public string GetTitleForAudit() => DoShopItemReplacements(GetTemplate()?.TitleLoc);
    public string GetSubtitleForAudit() => DoShopItemReplacements(GetTemplate()?.SubtitleLoc);

    /// <summary>Translates a text of the item, and fills in the placeholders for its content, such as the song.</summary>
    public string DoShopItemReplacements(Translation? translation)
    {
        var text = lang.Tran(translation);
        if (GetFirstBeatmapSelection()?.beatmaps is [var beatmap, ..])
        {
            if (beatmap?.Song?.SongTitleLoc is { } title) text.Bind("beatmap", title);
            if (beatmap?.Song?.SongArtistLoc is { } artist) text.Bind("artist", artist);
            if (GetSongTag().GetGenreTemplate(gameConfig)?.displayStringLoc is { } genre) text.Bind("genre", genre);
        }
        if (GetFirstCurrencyReward() is { } currency)
            text.Bind("currencyAmount", currency.Amount).Bind("currencyType", currency.Currency?.NameLoc);
        return text.GetText();
    }

    TimeSpan TimeSkip => userDebugData.GetDebugCheatSkipTimespan();
}
