/*
 * Turns the plays of an event's songs into steps on its reward ladder. A started song is checked
 * against the offer and counted as unfinished; when it ends, it leaves the offer, its points go to
 * the ladder, and it is recorded among the played songs. Those records let a later video ad add
 * points to a song. Rewards are claimed through a transaction that the caller creates and
 * completes, and those still open are given when the event ends. The event object and the handler
 * work on the same ladder progress.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Converts plays of an event's songs into points, and applies boosters.</summary>
public sealed class LiveOpsTotaliserEventHandler(
    LiveOpsTotaliserEventSettings settings, UserCurrencies currencies, UserVideoAds userVideoAds, IRewardSystem rewardSystem,
    KestrineTime time, IMorvicEventDispatcher events)
    : BaseLiveOpsEventTypeHandler<LiveOpsTotaliserEventTemplate, LiveOpsTotaliserEventTO, LiveOpsTotaliserEvent>
{
    /// <summary>The points that one play gives.</summary>
    public readonly record struct PointsData(
        int TotalPoints, int PointsForTiles, int DifficultyPoints, int BoosterPoints, bool UsedBooster);

    TotaliserProgress Progress => Event.TotaliserProgress;

    public override void EventStarted()
    {
        // Comes first, because the event builds its ladder from this object on first use and then
        // keeps it.
        EventData.totaliserTO = new(EventData.Root);
        Event.Cmd_Refresh(isEarly: false);
        // Must follow Cmd_Refresh, as it overwrites the refresh time with one counted from the
        // event's start. With a start at 8:00, a refresh every 4 hours and a player who joins at
        // 13:00, the time is first 12:00 and then moves to 16:00.
        Event.Cmd_SetFirstRefreshTime();
        // Clears points left from an earlier event. The hard currency is exempt, since this would
        // wipe out the player's balance.
        if (settings.pointsCurrency is { } points && points != currencies.HardCurrencyDefinition) currencies.Set(points, 0, null);
        events.Dispatch(new TotaliserEventStartedEvent(Template));
    }

    /// <summary>Gives the rewards that the player has reached but not claimed.</summary>
    public override void EventEnded()
    {
        // One transaction collects the rewards, and it is completed only if a claim added
        // something to it.
        var transaction = CreateRewardTransaction();
        foreach (var index in Event.GetClaimableRewards()) Cmd_ClaimReward(index, transaction);
        if (transaction.HasTransactionSteps()) transaction.Complete();
        // Sent after the claims, so that the number of claimed rewards includes them.
        events.Dispatch(new TotaliserEventEndedEvent(Template, Progress.TotalPointsCollected, Progress.FindNumClaimedRewards()));
    }

    public override MorvicResult OnSongForEventStarted(SongStartedData data)
    {
        var beatmap = data.BeatmapTemplate;
        if (!Event.IsBeatmapActive(beatmap))
            return MorvicResult.CreateFail(
                ErrorCodes.TotaliserEvent_NotPlayableBeatmap, $"Beatmap '{beatmap.idLabel}' not in playable list");
        // After an unfinished play, each further song can only be tried once.
        if (EventData.totalUnfinishedBeatmapsCount > 0) Event.Cmd_RemoveFromOffer(beatmap);
        // Raised after the test above, so the first song stays on offer and can be tried again. If
        // it is left unfinished, the count is 1 when the next song starts, and that one is removed
        // at once. Finishing a song lowers the count again.
        EventData.totalUnfinishedBeatmapsCount++;
        // The Unix epoch marks that no song was played yet, so later plays keep the first time.
        if (EventData.firstSongPlayedTime == DateTime.UnixEpoch) EventData.firstSongPlayedTime = time.Timestamp;
        return MorvicResult.SuccessfulResult;
    }

    public override MorvicResult OnSongForEventEnded(SongCompletedData data)
    {
        var beatmap = data.BeatmapTemplate;
        // Kept at 0 or above, even if a song ends without a counted start.
        EventData.totalUnfinishedBeatmapsCount = Math.Max(0, EventData.totalUnfinishedBeatmapsCount - 1);
        // Needed for a song that was kept on offer when it started; for one already removed, it
        // changes nothing.
        Event.Cmd_RemoveFromOffer(beatmap);

        int tilePoints = 0, difficultyPoints = 0;
        // Any other result scores 0, but the song is still recorded as played and leaves the
        // offer.
        if (data.Data.resultType == SongResultType.TotallyComplete)
        {
            // The client sends how many points it collected. More points than the whole ladder needs can't be right.
            tilePoints = Math.Clamp(data.Data.eventPoints, 0, Progress.MaxCollectablePoints);
            difficultyPoints = Event.GetBonusPointsForFinishingSong(beatmap, data.GradeAchieved)?.Value ?? 0;
            if (tilePoints >= 1) ProcessPoints(data, tilePoints, difficultyPoints);
        }

        // The value leaves out booster points, so a later boost by an ad multiplies only the
        // points of the play itself.
        EventData.playedBeatmaps.Add(new(EventData.Root) { beatmap = beatmap, value = tilePoints + difficultyPoints });
        EventData.totalPlayedBeatmapsCount++;
        userVideoAds.Cmd_UpdateTotaliserEventBoosterOffered(Event.NumPointBoostAdsShownSinceSongRefresh);
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// A booster multiplies only the points for tiles. With a multiplier of 2, 30 tile points and
    /// 10 difficulty points, boosted is 60, the booster's share is 30 and the total is 70.
    /// </summary>
    public PointsData CalculatePointsData(int tilePoints, int difficultyPoints, bool usedBooster)
    {
        var boosted = usedBooster ? MorvicMath.RoundToInt(settings.boosterPointsMultiplier * tilePoints) : tilePoints;
        return new(difficultyPoints + boosted, tilePoints, difficultyPoints, boosted - tilePoints, usedBooster);
    }

    /// <summary>Gives the points for a play. Uses a booster if the player has one and the last reward isn't reached without it.</summary>
    public void ProcessPoints(SongCompletedData data, int tilePoints, int difficultyPoints)
    {
        // With 50 points left, a play worth 30 + 10 uses a booster, while one worth 40 + 10
        // reaches the end alone and saves it.
        var usesBooster = settings.boosterPointsMultiplier > 1 && Event.NumberBoostersLeft > 0
            && tilePoints + difficultyPoints < Progress.PointsLeft;
        GivePoints(CalculatePointsData(tilePoints, difficultyPoints, usesBooster), data.Transaction);
    }

    /// <summary>
    /// Gives the total in three steps, so that each share is booked under its own source. The
    /// booster is taken in the same transaction.
    /// </summary>
    public void GivePoints(PointsData points, Transaction transaction)
    {
        Progress.Cmd_GivePoints(points.PointsForTiles, transaction, null, RewardSource.TotaliserProgress);
        Progress.Cmd_GivePoints(points.DifficultyPoints, transaction, null, RewardSource.TotaliserDifficultyBonus);
        Progress.Cmd_GivePoints(points.BoosterPoints, transaction, null, RewardSource.TotaliserBoostBonus);
        if (points.UsedBooster && settings.boostersCurrency is { } boosters) currencies.TryDecrease(boosters, 1, transaction);
    }

    /// <summary>
    /// The points that boosting a played song would add. 0 if it was boosted before, or if the ladder's last reward is reached.
    /// </summary>
    public int GetPointsToAddToPlayedBeatmap(BeatmapTemplate? beatmap, float multiplier) =>
        multiplier <= 1 || Progress.PointsLeft == 0 || FindPlayed(beatmap) is not { } played ? 0
            : MorvicMath.RoundToInt(played.value * multiplier) - played.value;

    /// <summary>
    /// Returns the points added, or 0 if there was nothing to add.
    /// </summary>
    public int AddPointsToPlayedBeatmap(BeatmapTemplate? beatmap, float multiplier, Transaction transaction)
    {
        var extra = GetPointsToAddToPlayedBeatmap(beatmap, multiplier);
        if (extra < 1) return 0;
        // Marks the song as boosted, so this must come after the calculation. A value of 40 and a
        // multiplier of 1.5 give 60 - 40 = 20 extra points, and a second try finds 0 and adds
        // nothing. The song is known to exist, since extra would be 0 otherwise.
        FindPlayed(beatmap)!.value = 0;
        Progress.Cmd_GivePoints(extra, transaction, null, RewardSource.TotaliserEventSongPtsBoost);
        return extra;
    }

    /// <summary>
    /// Tags the transaction with the event's id. The caller has to complete it.
    /// </summary>
    public Transaction CreateRewardTransaction()
    {
        var transaction = rewardSystem.CreateTransaction(RewardSource.TotaliserEventReward);
        transaction.AddLiveOpsTotaliserData(Template.id);
        return transaction;
    }

    /// <summary>Claims the reward with this index, which must be claimable.</summary>
    /// <returns>The reward that was given.</returns>
    public BaseRewardTemplate? Cmd_ClaimReward(int index, Transaction transaction)
    {
        var reward = Progress.FindRewardToGive(Progress.GetRewardAtIndex(index));
        // Done even if there is no reward to give, so that the step doesn't stay claimable.
        Progress.Cmd_MarkRewardIndexClaimed(index);
        if (reward != null) rewardSystem.AddRewardFromTemplate(reward, transaction, null);
        return reward;
    }

    public override Transaction? Cmd_VideoAdWatched(VideoAdInProgressTO ad)
    {
        if (ad.WatchType == VideoAdInProgressType.TotaliserEventSongPtsBoost) return Cmd_VideoAdWatchedForSongPtsBoost(ad.Beatmap);
        if (ad.WatchType != VideoAdInProgressType.TotaliserEventSongReroll) return null;
        // Null if no swap was possible. The ad is counted even so, and the event below then
        // reports 0 as the new song's id.
        var other = Event.RefreshBeatmap(ad.Beatmap, fromVideoAd: true);
        events.Dispatch(new TotaliserEventSongSwapEvent(ad.Beatmap, (int)(ad.Beatmap?.id ?? 0), other, (int)(other?.id ?? 0), Template,
            []));
        return null;
    }

    public Transaction Cmd_VideoAdWatchedForSongPtsBoost(BeatmapTemplate? beatmap)
    {
        // The ad counts towards the limit even if the boost adds no points.
        EventData.bonusPointAdsViewedSinceSongRefresh++;
        var transaction = rewardSystem.CreateTransaction(RewardSource.SongEnd);
        var extra = AddPointsToPlayedBeatmap(beatmap, settings.adsPointsBoostMultiplier, transaction);
        // Completed before the event is sent, so listeners receive a finished transaction.
        transaction.Complete();
        events.Dispatch(new TotaliserEventExtraPointsEvent(FromAd: true, Template, transaction, extra,
            AuditHelpers.GetBalanceChanges(transaction)));
        return transaction;
    }

    /// <summary>
    /// Finds the first record of the song. A refresh clears the list, so only songs played since
    /// then can be boosted.
    /// </summary>
    BeatmapAndInt? FindPlayed(BeatmapTemplate? beatmap) =>
        beatmap == null ? null : EventData.playedBeatmaps.Find(played => played.beatmap == beatmap);
}
