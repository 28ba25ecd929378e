namespace Kestrine.Rules.LiveOps;

/// <summary>Counts a showdown's attempts, keeps the best score, and sets the number of tickets when the event begins and ends.</summary>
public sealed class LiveOpsLeaderboardEventHandler
    : BaseLiveOpsEventTypeHandler<LiveOpsLeaderboardEventTemplate, LiveOpsLeaderboardEventTO, LiveOpsLeaderboardEvent>
{
    /// <summary>
    /// A play may start up to this many seconds after the room stopped taking plays, for players who were just about to begin.
    /// </summary>
    const int LateStartSeconds = 10;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly UserBeatmaps beatmaps = null!;
    [Inject] readonly UserCurrencies currencies = null!;
    [Inject] readonly UserFtueFlags ftueFlags = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly CounterIntervalSystem counters = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly ShowdownResults results = null!;
    [Inject] readonly IShowdownMultiplayerProvider multiplayer = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    // The event begins, continues and ends

    public override void SessionStarted()
    {
        CreateMissingRecords();
        counters.Cmd_SessionStarted(EventData.extraTurnVideoAdCounterState);
        counters.Cmd_SessionStarted(EventData.videoAdForTokenCounterState);
        if (time.Timestamp < Event.LeaderboardEndTime) ClearPlayingStatus();
    }

    public override void EventStarted()
    {
        EventData.leaderboardSegmentIndex = -1;
        EventData.songsAtStart = Template.songsAtStart;
        CreateMissingRecords();
        if (Event.TicketCurrency is not { } tickets || tickets == currencies.HardCurrencyDefinition) return;
        var count = Template.initialTickets;
        if (settings.ftureFirstFreeSpinGivenFlag is { } flag && !ftueFlags.IsFlagSet(flag))
        {
            ftueFlags.SetFlag(flag);
            count = Math.Max(count, Event.TicketsRequiredPerPull);
        }
        // If another event with the same tickets is still there, the player keeps the tickets.
        SetTickets(tickets, FindOthersWithSameTickets().Any() ? Math.Max(count, currencies.GetActualValue(tickets)) : count);
    }

    /// <summary>Ranks the player if that hasn't been done yet, and removes the tickets that are left.</summary>
    public override void EventEnded()
    {
        if (Event.InAnActiveLeaderboard)
        {
            var room = Event.BestScoreInt > 0 ? Event.CreateRoom() : null;
            results.Cmd_EndRoom(Event, room, room == null ? 0 : results.RankRoom(Event, room));
        }
        if (Event.TicketCurrency is not { } tickets || tickets == currencies.HardCurrencyDefinition
            || FindOthersWithSameTickets().Any(other => !other.CanEndEventNow())) return;
        SetTickets(tickets, 0);
    }

    // Plays

    public override MorvicResult OnSongForEventStarted(SongStartedData data)
    {
        var beatmap = data.BeatmapTemplate;
        if (!Event.CanPlayMoreWithTimeLenientTest(LateStartSeconds))
            return Fail($"Can not play more LiveOpsLeaderboardEvent. attempts: {Event.NumAttemptsLeft} of {Event.NumAttemptsGiven}, " +
                $"timeNow:{time.Timestamp}, wrapUpStartTime: {Event.LeaderboardWrapUpStartTime}");
        if (beatmap != Event.LeaderboardBeatmap)
            return Fail($"Invalid beatmap, expecting {Event.LeaderboardBeatmap?.idLabel} but it was {beatmap.idLabel}");
        if (!beatmaps.IsOwned(beatmap)) return Fail("Beatmap not owned yet to play LiveOpsLeaderboardEvent, " + beatmap.idLabel);

        EventData.incompleteAttempts++;
        EventData.attemptsLeft--;
        SetPlayingSince(time.TimestampWithoutCheatTime);
        return MorvicResult.SuccessfulResult;

        static MorvicResult Fail(string message) => MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_CanNotPlaySong, message);
    }

    public override MorvicResult OnSongForEventEnded(SongCompletedData data)
    {
        EventData.incompleteAttempts = Math.Max(0, EventData.incompleteAttempts - 1);
        ClearPlayingStatus();
        if (time.Timestamp < Event.LeaderboardEndTime && Event.BestScore?.IsLessThan(data.BeatmapScore) != false)
            SetBestScore(data.BeatmapScore);
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>Ends the play without using up an attempt.</summary>
    public override void OnSongForEventTimedOut(BeatmapTemplate? beatmap) => ClearPlayingStatus();

    public void Cmd_IncreaseAttemptAllowance() => EventData.attemptsLeft++;

    /// <summary>Never lowers the score, and goes no higher than a perfect play.</summary>
    public void Cmd_CheatSetScore(int score)
    {
        if (score < Event.BestScoreInt || Event.LeaderboardBeatmap is not { } beatmap) return;
        var most = GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, beatmap.GetDifficulty());
        SetBestScore(BeatmapScoreExtensions.CreateFromAbsoluteScore(Math.Clamp(score, 0, Math.Max(0, most)), beatmap, gameConfig));
    }

    // Video ads

    public override Transaction? Cmd_VideoAdWatched(VideoAdInProgressTO ad)
    {
        if (ad.WatchType == VideoAdInProgressType.SongLeaderboardEventAttempt) Cmd_VideoAdWatchedForExtraTurn();
        if (ad.WatchType != VideoAdInProgressType.SongLeaderboardEventBuyPrizeTokens || !Cmd_VideoAdWatchedToBuyExtraToken()) return null;
        if (userVideoAds.ActiveVideoAdsProfile?.liveOpsLeaderboardBuyPrizeTokenSettings is not { prizeTokenCount: > 0 and var count }
            || Event.TicketCurrency is not { } tickets) return null;
        var transaction = rewardSystem.CreateTransaction(RewardSource.SongLeaderboardEventAdRewardTicket);
        currencies.Increase(tickets, count, transaction);
        transaction.Complete();
        return transaction;
    }

    /// <summary>Gives another attempt for a watched ad, even if the limit for ads has been reached by now.</summary>
    /// <returns>Whether the ad was within the limit.</returns>
    public bool Cmd_VideoAdWatchedForExtraTurn()
    {
        if (Event.NumAttemptsLeft >= 1 || !Event.InAnActiveLeaderboard) return false;
        Cmd_IncreaseAttemptAllowance();
        events.Dispatch(new BuyAttemptForLeaderboardEvent(Template.idLabel, Template, WasForVideoAd: true, null));
        return CountAd(EventData.extraTurnVideoAdCounterState,
            userVideoAds.ActiveVideoAdsProfile?.liveOpsLeaderboardExtraTurnSettings?.cooldownSettings);
    }

    public bool Cmd_VideoAdWatchedToBuyExtraToken() => CountAd(EventData.videoAdForTokenCounterState,
        userVideoAds.ActiveVideoAdsProfile?.liveOpsLeaderboardBuyPrizeTokenSettings?.cooldownSettings);

    bool CountAd(CounterIntervalStateTO? state, CounterIntervalTemplate? limits) =>
        state != null && limits != null && counters.Cmd_IncreaseCount(state, limits, time.Timestamp);

    void CreateMissingRecords()
    {
        var root = EventData.Root;
        EventData.extraTurnVideoAdCounterState ??= new(root);
        EventData.videoAdForTokenCounterState ??= new(root);
        EventData.gachaData ??= new(root);
        EventData.playerStatus ??= new(root);
    }

    IEnumerable<LiveOpsLeaderboardEvent> FindOthersWithSameTickets() =>
        userLiveOpsEvents.ActiveEvents.OfType<LiveOpsLeaderboardEvent>()
            .Where(other => other != Event && other.TicketCurrency == Event.TicketCurrency);

    /// <summary>Sets the number of tickets without announcing it, since the event's own screens show them.</summary>
    void SetTickets(CurrencyDefinition tickets, int count)
    {
        if (count == currencies.GetActualValue(tickets)) return;
        // Tickets that the player hasn't seen yet are marked as seen. Otherwise, they would still fly to the wheel of the next event.
        if (count < currencies.GetActualValue(tickets))
            foreach (var won in userTransactions.GetUnseenSteps<CurrencyTransactionStep>().Where(step => step.Currency == tickets).ToList())
                userTransactions.MarkTransactionStepSeen(won);
        var transaction = rewardSystem.CreateTransaction(RewardSource.SongLeaderboardEvent);
        currencies.Set(tickets, count, transaction);
        transaction.Complete();
        userTransactions.MarkAllTransactionStepsSeen(transaction);
    }

    void SetBestScore(BeatmapScore score)
    {
        EventData.bestScore = new(EventData.Root) { normalizedScore = score.normalizedScore, absoluteScore = score.absoluteScore };
        events.Dispatch(new ShowdownUserScoreChangedEvent(Event, Event.LeaderboardId, Event.LeaderboardBeatmap, score.absoluteScore));
    }

    void ClearPlayingStatus()
    {
        if (EventData.playerStatus is { } status && status.gameStartedTime != DateTime.UnixEpoch && Event.InAnActiveLeaderboard)
            SetPlayingSince(DateTime.UnixEpoch);
    }

    /// <summary>Tells the other players in the room since when the player has been playing; the Unix epoch means not at all.</summary>
    void SetPlayingSince(DateTime since)
    {
        var status = EventData.playerStatus ??= new(EventData.Root);
        status.gameStartedTime = since;
        multiplayer.SetStatus(Event.LeaderboardId, status);
    }
}
