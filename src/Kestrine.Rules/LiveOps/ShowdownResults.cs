/*
 * Settles a showdown in two steps. RankRoom completes the room with the player's latest data and
 * the bots, has the event process it, and returns the player's position. Cmd_EndRoom takes a
 * position, marks the showdown as ended, and pays out tickets for it.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Closes a showdown's room: adds the bots, ranks the players, and gives the player their reward.</summary>
public sealed class ShowdownResults(
    GameConfig gameConfig, LiveOpsSeasonConfig seasonConfig, AnimationCurveWeightsCache curveWeights, IMorvicPlayerData playerData,
    UserCurrencies currencies, IRewardSystem rewardSystem, IMorvicAnalytics analytics, IMorvicEventDispatcher events)
{
    /// <returns>The player's position.</returns>
    public int RankRoom(LiveOpsLeaderboardEvent liveOpsEvent, ShowdownTO room)
    {
        liveOpsEvent.EnsureLatestPlayerDataInShowdownTO(room); // Bots imitate all players in the room, including this one.
        AddBots(liveOpsEvent, room);
        // Comes after the bots are added, so that they are processed and ranked like the real
        // players.
        liveOpsEvent.ProcessShowdownTOForUse(room);
        events.Dispatch(new ShowdownEndedResultsEvent(room));
        return liveOpsEvent.CalculatePlayerPosition(room);
    }

    /// <param name="room">Null if the player never scored.</param>
    /// <param name="position">0 when the player has none.</param>
    public void Cmd_EndRoom(LiveOpsLeaderboardEvent liveOpsEvent, ShowdownTO? room, int position)
    {
        var data = liveOpsEvent.Data;
        data.leaderboardEnded = true;
        data.endedPosition = position;
        if (analytics.Enabled && room != null) Track(liveOpsEvent, room, position);

        var transaction = rewardSystem.CreateTransaction(RewardSource.SongLeaderboardEvent);
        transaction.AddLiveOpsLeaderboardData(liveOpsEvent.Template.id, liveOpsEvent.LeaderboardSegmentIndex, liveOpsEvent.LeaderboardId);
        // An event without a ticket currency pays nothing, but still ends normally.
        if (liveOpsEvent.TicketCurrency is { } tickets)
            currencies.Increase(tickets, liveOpsEvent.GetTicketRewardCountForPosition(position), transaction);
        // Dispatched while the transaction is still open, so listeners can't rely on it being
        // complete.
        events.Dispatch(new ShowdownEndedEvent(
            liveOpsEvent.Template, liveOpsEvent.LeaderboardSegmentIndex, position, liveOpsEvent.LeaderboardId,
            AuditHelpers.GetBalanceChanges(transaction)));
        if (transaction.HasTransactionSteps()) transaction.Complete();
        // Comes last, so that listeners find the ended flag and position already set.
        liveOpsEvent.DispatchStateChanged();
    }

    void AddBots(LiveOpsLeaderboardEvent liveOpsEvent, ShowdownTO room)
    {
        // A room that already has bots is left alone, so ranking it again doesn't add a second
        // set.
        if (room.bucket is not { } bucket || room.players.Exists(player => ShowdownBotSimulation.IsBotClide(player.clide))) return;
        ShowdownBotSimulation simulation = new(gameConfig, seasonConfig, curveWeights);
        // The two nulls are the callbacks. Nobody watches this run, and only the finished entries
        // matter.
        simulation.Setup(liveOpsEvent, bucket, null, null);
        // Zero time left runs the simulation from opening to close in one go. The bots are added
        // to the room only afterwards, because the simulation takes everyone in room.players for a
        // real player when it counts free places and matches skill.
        simulation.ProgressTill(TimeSpan.Zero, room);
        room.players.AddRange(simulation.AiPlayerEntries);
    }

    void Track(LiveOpsLeaderboardEvent liveOpsEvent, ShowdownTO room, int position)
    {
        // A player who isn't in the room is tracked with score 0.
        var score = room.players.Find(player => player.clide == playerData.Clide) is { } entry
            ? ShowdownUtils.GetScore(entry.scores, liveOpsEvent.LeaderboardBeatmap) : 0;
        var evt = new MorvicAnalyticEvent(KestrineAnalyticsConstants.liveEventEndedEvent)
            .Add(KestrineAnalyticsConstants.live_event_max_song_score, score)
            .Add(KestrineAnalyticsConstants.live_event_player_rank, position);
        liveOpsEvent.AddAnalytics(evt);
        analytics.Track(evt);
    }
}
