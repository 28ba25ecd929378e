namespace Kestrine.Rules.Shop;

/// <summary>
/// Determines the content of a showdown's box: some of the showdown's songs, and additional rewards. The box is sold by a command of its
/// own.
/// </summary>
public sealed class LeaderboardEventBundleBoxSystem
{
    [Inject] readonly BeatmapFilterSystem beatmapFilterSystem = null!;
    [Inject] readonly LeaderboardEventBundleSettings bundleSettings = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings eventSettings = null!;
    [Inject] readonly UserFtueFlags userFtueFlags = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly LiveOpsEventSchedules schedules = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;

    public bool LeaderboardEventBundleBoxFeatureEnabled => featureFlags.LeaderboardEventGachaPurchaseFlowEnabled;

    public LeaderboardEventBundleShopItem GetBundleShopItem(LiveOpsLeaderboardEventTemplate template) =>
        new(template, bundleSettings, this)
        {
            ExpiryTime = schedules.TryUnshiftFromLocalTime(template.endTime, template.useLocalTime) + template.eventEndedCooloffDuration,
        };

    /// <summary>Returns the showdown's box if it is on sale and contains a song that the player can win, otherwise null.</summary>
    public LeaderboardEventBundleShopItem? FindBuyableBox(LiveOpsLeaderboardEventTemplate? showdown) =>
        showdown != null && HasEligibleSongsToGive(showdown) && GetBundleShopItem(showdown) is var box
            && box.ExpiryTime > kestrineTime.Timestamp ? box : null;

    /// <summary>Whether the box gives all songs that are left in it, instead of drawing some of them.</summary>
    public bool IsSureWhatItGives(LiveOpsLeaderboardEventTemplate template) =>
        GetEligibleBeatmapsInBundle(template).Distinct().Count() <= (CanGetSongAsFreeFtueSong() ? 1 : bundleSettings.songCount);

    public IEnumerable<BeatmapTemplate> GetAllBeatmapsInBundle(LiveOpsLeaderboardEventTemplate template) =>
        !LeaderboardEventBundleBoxFeatureEnabled ? []
        : template.segments.SelectMany(segment => segment.beatmaps).Where(set => set.canBuy).Select(set => set.beatmap)
            .OfType<BeatmapTemplate>();

    public IEnumerable<BeatmapTemplate> WhereNotOwnedNorReserved(IEnumerable<BeatmapTemplate> beatmaps) =>
        beatmapFilterSystem.WhereNotOwnedNorReserved(beatmaps);
    public IEnumerable<BeatmapTemplate> GetEligibleBeatmapsInBundle(LiveOpsLeaderboardEventTemplate template) =>
        WhereNotOwnedNorReserved(GetAllBeatmapsInBundle(template));
    public bool HasEligibleSongsToGive(LiveOpsLeaderboardEventTemplate template) => GetEligibleBeatmapsInBundle(template).Any();
    public bool CanPotentiallyBuyBeatmap(LiveOpsLeaderboardEventTemplate template, BeatmapTemplate beatmap) =>
        GetEligibleBeatmapsInBundle(template).Contains(beatmap);
    public BaseRewardTemplate[] GetOtherRewards(LiveOpsLeaderboardEventTemplate template) => bundleSettings.additionalRewards;

    /// <summary>Whether the next box is free, since it would be the player's first.</summary>
    public bool CanGetSongAsFreeFtueSong() => eventSettings.ftureFirstFreeSongGivenFlag is { } given && !userFtueFlags.IsFlagSet(given);
}

public sealed class LeaderboardEventBundleShopItem(
    LiveOpsLeaderboardEventTemplate template, LeaderboardEventBundleSettings settings,
    LeaderboardEventBundleBoxSystem boxSystem) : IShopItem
{
    public LiveOpsLeaderboardEventTemplate Template { get; set; } = template;
    public DateTime? ExpiryTime { get; set; }
    public string UniqueShopId { get; set; } = $"leaderboard-event-bundle-{template.id}";
    public CurrencyAmountTO Cost => new(Template.Root)
    {
        currency = settings.boxPurchaseCurrency, amount = boxSystem.CanGetSongAsFreeFtueSong() ? 0 : Template.playlistBundleGemCost,
    };
    public bool IsFree => Cost.amount == 0;
    public ShopCategoryTemplate? Category => settings.category;
    public VantorAsset? ShopItemPrefab => settings.shopItemPrefab;
    public int CategoryOrdering => -1;
    public bool RoosteringEnabled => false;
    public ShopPurchaseDataWrapper? PurchaseDataWrapper => null;
}
