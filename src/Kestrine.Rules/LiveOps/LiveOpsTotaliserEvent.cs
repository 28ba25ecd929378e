/*
 * Presents a running event to the rest of the game: its reward ladder, its boosters and its
 * general properties. Values come from the template, the settings, the player's currencies and the
 * stored event data. The ladder is a progress object that is created on first use and then shared,
 * so the handler gives points and claims rewards through the same object that the queries here
 * read. Whether the player can go on depends on the songs still on offer, which a refresh fills
 * again.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>
/// An event that offers a few songs, whose notes give points for a ladder of rewards. Every few hours, it offers other songs.
/// </summary>
public sealed partial class LiveOpsTotaliserEvent : BaseLiveOpsEvent<LiveOpsTotaliserEventTemplate, LiveOpsTotaliserEventTO>
{
    public const string AnalyicsEventTypeId = KestrineAnalyticsConstants.live_event_type_totaliser;

    /// <summary>
    /// The container fills these fields, not a constructor, so initialisers can't use them.
    /// </summary>
    [Inject] readonly LiveOpsTotaliserEventSettings settings = null!;
    [Inject] readonly SongSelectionCurator curator = null!;
    [Inject] readonly UserCurrencies currencies = null!;
    [Inject] readonly UserFtueFlags ftueFlags = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;
    [Inject] readonly IMorvicDiContainer container = null!;

    /// <summary>
    /// Created by TotaliserProgress from the totaliserTO of that moment, and not rebuilt if that is
    /// replaced later. The handler's EventStarted therefore assigns it before the ladder is used.
    /// </summary>
    TotaliserProgress? progress;
    /// <summary>
    /// Starts at -1 because 0 is a real count of played songs. It isn't stored in the event data,
    /// so a new event object starts again.
    /// </summary>
    int boosterBundleSeenAfterSongPlayCount = -1;

    // The ladder

    public TotaliserProgress TotaliserProgress =>
        progress ??= container.Inject(new TotaliserProgress(Template.rewards, Data.totaliserTO ??= new(Data.Root),
            settings.pointsCurrency));
    public CurrencyDefinition? PointsCurrency => settings.pointsCurrency;
    /// <summary>
    /// Looks at reached rewards only; some of them may still be unclaimed.
    /// </summary>
    public bool IsTotaliserComplete => TotaliserProgress.FindNumUnreachedRewards() == 0;
    /// <summary>
    /// Returns indexes into the template's rewards in ascending order. It is a finished list, so
    /// the handler can claim rewards while it loops over it.
    /// </summary>
    public List<int> GetClaimableRewards() => [.. Enumerable.Range(0, Template.rewards.Length).Where(IsClaimable)];

    /// <summary>The points for finishing a song: the first configured entry that matches.</summary>
    public TotaliserEventSongEndPointDefinition? GetBonusPointsForFinishingSong(BeatmapTemplate beatmap, Grade? grade) =>
        settings.songEndPoints.FirstOrDefault(row =>
            (row.Difficulty == null || row.Difficulty == beatmap.GetDifficulty()) && (row.Grade == null || row.Grade == grade)
            && row.BeatmapType == beatmap.GetBeatmapType());

    // Boosters

    public int NumberBoostersLeft => currencies.GetActualValue(settings.boostersCurrency);
    /// <summary>
    /// Owning a booster is enough here, although ProcessPoints saves it if a play reaches the last
    /// reward without it.
    /// </summary>
    public override bool IsBoosted => NumberBoostersLeft > 0;
    public int MaxNumBoosterShopPurchases => Template.boosterShopMaxPurchases;
    public int NumBoosterShopPurchases => Data.numBoosterShopPurchases;
    /// <summary>
    /// Counts from the last refresh, as Cmd_Refresh sets it back to 0.
    /// </summary>
    public int NumPointBoostAdsShownSinceSongRefresh => Data.bonusPointAdsViewedSinceSongRefresh;
    /// <summary>
    /// Remembers the count at which the bundle was shown. If that was 4, it counts as seen until a
    /// fifth song is finished.
    /// </summary>
    public void SetBoosterBundleAutoSeenForCurrentPlayedSongsCount() => boosterBundleSeenAfterSongPlayCount = TotalPlayedBeatmapsCount;
    public bool HasBoostBundleBeenAutoSeenForCurrentPlayedSongsCount => boosterBundleSeenAfterSongPlayCount == TotalPlayedBeatmapsCount;

    // The event

    public override VantorAsset? ListElementAsset => settings.ListElement;
    public override VantorAsset? SongIntroOverlayAsset => settings.songIntroOverlay;
    public override VantorAsset? PlaySongScreenWidgetAsset => settings.mainMenuWidget;
    public override int DisplaySortOrder => settings.listElementSortOrder;
    /// <summary>
    /// False once each offered song is played or removed, until a refresh brings new ones.
    /// </summary>
    public override bool CanPlayMore() => NumPlayableBeatmaps > 0;
    public override EventsTabRoosterType GetEventTabRoosterType() => EventsTabRoosterType.Special;
    public override bool CanReceiveCheckpointRewards(BeatmapTemplate? beatmap) => true;

    public override void AddAnalytics(MorvicAnalyticEvent evt)
    {
        evt.Add(KestrineAnalyticsConstants.live_event_id, Template.id).Add(KestrineAnalyticsConstants.live_event_type, AnalyicsEventTypeId);
        AddBalances(evt);
    }

    /// <summary>
    /// Separate from AddAnalytics, so that an analytics event can carry the balances without the
    /// event's id and type.
    /// </summary>
    public void AddBalances(MorvicAnalyticEvent evt) => evt.Add(KestrineAnalyticsConstants.TotaliserBoosterBalance, NumberBoostersLeft)
        .Add(KestrineAnalyticsConstants.TotaliserTokenBalance, TotaliserProgress.TotalPointsCollected);

    /// <summary>
    /// A reward must be reached, unclaimed and possible to give. A step without a reward of its own
    /// needs only the right state.
    /// </summary>
    bool IsClaimable(int index) => TotaliserProgress.GetStateAtIndex(index) == TotaliserProgress.CollectionState.Collectable
        && (Template.rewards[index].reward is not { } reward || TotaliserProgress.CanGetReward(reward));

    public sealed class TypeMap(LiveOpsTotaliserEventSettings settings)
        : LiveOpsEventTypesMapping.TypeMap<
            LiveOpsTotaliserEventTemplate, LiveOpsTotaliserEventTO, LiveOpsTotaliserEvent, LiveOpsTotaliserEventHandler>
    {
        public override bool FeatureFlagEnabled => featureFlags.LiveOpsTotaliserEvent;
        public override BaseLiveOpsEventTO CreateBlankDataTO(BaseLiveOpsEventTemplate template) =>
            new LiveOpsTotaliserEventTO(template.Root);
        /// <summary>
        /// Points go to the event's own ladder, so no season is needed.
        /// </summary>
        public override bool RequiresSeasonActive(BaseLiveOpsEventTemplate template) => false;
        public override TimeSpan GetMinTimeRequiredToStartEvent(BaseLiveOpsEventTemplate template) => TimeSpan.FromMinutes(3);
        /// <summary>
        /// The requirement shared by these events and the template's own one must both be met.
        /// </summary>
        protected override bool IsRequirementsMet(LiveOpsTotaliserEventTemplate template) =>
            requirements.IsRequirementsMet(settings.requirement) && requirements.IsRequirementsMet(template.requirement);
    }
}
