/*
 * Carries the details of live event changes from the code that makes them to the listeners of the
 * event dispatcher. The start and end messages serve all kinds of event, while the others belong
 * to showdowns or totalisers. The structs can't be changed once made, but the events, lists and
 * dictionaries in them are shared references. A listener that keeps one may see later changes, and
 * one that edits it affects other holders.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>
/// Sent after the handler's setup, so a showdown already has its starting tickets and a segment
/// index of -1.
/// </summary>
public readonly record struct EventStartedEvent(IBaseLiveOpsEvent Event);
/// <summary>
/// Sent when the record has already left the active events, so listeners should read from Event
/// instead of looking it up again.
/// </summary>
public readonly record struct EventEndedEvent(IBaseLiveOpsEvent Event);

// Showdowns

public readonly record struct ShowdownJoinedEvent(
    LiveOpsLeaderboardEventTemplate LeaderboardEvent, int EventSegmentIndex, BeatmapTemplate? Beatmap,
    LiveOpsLeaderboardEventMatchMakingBucket MatchMakingBucket, float SkillRating, string RoomId);
/// <summary>
/// Score is the absolute score just stored as the player's best. A play that doesn't beat the
/// earlier best sends nothing.
/// </summary>
public readonly record struct ShowdownUserScoreChangedEvent(
    LiveOpsLeaderboardEvent Game, string ShowdownId, BeatmapTemplate? Beatmap, int Score);
public readonly record struct ShowdownStateChanged(LiveOpsLeaderboardEvent Event);
/// <summary>Raised when the players in a showdown's room have been ranked. The room contains their final scores.</summary>
public readonly record struct ShowdownEndedResultsEvent(ShowdownTO ShowdownInstance);
public readonly record struct ShowdownEndedEvent(
    LiveOpsLeaderboardEventTemplate LeaderboardEvent, int EventSegmentIndex, int Rank, string RoomId,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
/// <summary>
/// For a watched ad, BalanceChanges is null because nothing is paid. The attempt has already been
/// added by then, even if the ad turns out to be over its limit.
/// </summary>
public readonly record struct BuyAttemptForLeaderboardEvent(
    string? EventTemplateIdLabel, LiveOpsLeaderboardEventTemplate? EventTemplate, bool WasForVideoAd,
    Dictionary<CurrencyDefinition, BalanceChange>? BalanceChanges);
public readonly record struct TicketForLeaderboardEventBoughtEvent(
    LiveOpsLeaderboardEventTemplate LeaderboardEvent, CurrencyDefinition? PurchaseCurrency, int PurchaseCost,
    CurrencyDefinition? TicketCurrency, int NumTicketsBought, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
public readonly record struct LeaderboardEventRewardsClaimedEvent(
    LiveOpsLeaderboardEventTemplate LeaderboardEvent, TieredGachas_PullResult PullResult,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
public readonly record struct LeaderboardEventSongBoughtEvent(
    LiveOpsLeaderboardEventTemplate LeaderboardEvent, BeatmapTemplate Beatmap, CurrencyDefinition? PurchaseCurrency, int PurchaseCost,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);

// Totalisers

public readonly record struct TotaliserEventStartedEvent(LiveOpsTotaliserEventTemplate Event);
/// <summary>
/// Both numbers are copied into the message, so they stay the same whatever happens to the event's
/// data later.
/// </summary>
public readonly record struct TotaliserEventEndedEvent(LiveOpsTotaliserEventTemplate Event, int FinalPoints, int RewardsClaimed);
/// <summary>
/// The parameter names become public property names, so changing their case breaks the code that
/// reads them.
/// </summary>
public readonly record struct TotaliserEventRefreshBeatmapsEvent(
    LiveOpsTotaliserEventTemplate totaliserEvent, Dictionary<CurrencyDefinition, BalanceChange> balanceChanges,
    List<BeatmapTemplate> previousPlayableBeatmaps, List<BeatmapTemplate> newPlayableBeatmaps);
public readonly record struct TotaliserEventSongSwapEvent(
    BeatmapTemplate? previousSong, int previousSongId, BeatmapTemplate? newSong, int newSongId,
    LiveOpsTotaliserEventTemplate totaliserEvent, Dictionary<CurrencyDefinition, BalanceChange> balanceChanges);
public readonly record struct TotaliserEventExtraPointsEvent(
    bool FromAd, LiveOpsTotaliserEventTemplate Event, Transaction Transaction, int NumPoints,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
/// <summary>
/// Reward can be null here, unlike ReceivedReward in the claimed message, so listeners must check
/// it.
/// </summary>
public readonly record struct TotaliserEventRewardUnlockedEvent(
    LiveOpsTotaliserEventTemplate Event, int RewardIndex, BaseRewardTemplate? Reward);
public readonly record struct TotaliserEventRewardClaimedEvent(
    LiveOpsTotaliserEventTemplate Event, Transaction Transaction, BaseRewardTemplate ReceivedReward,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges, int RewardIndex);
