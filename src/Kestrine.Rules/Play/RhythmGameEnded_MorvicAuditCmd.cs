/*
 * Checks the audit first and changes the profile afterwards. Execute compares the audit with the
 * active play and validates the note counts, then closes the play, limits the score and opens a
 * transaction that collects the rewards. SongCompletedData carries the audit, the owned record,
 * the transaction and the end event through RecordPlay, PlayAnalytics, the event handlers and the
 * season, which read it or add to it. Only then is the end event sent, the result announced and
 * the transaction completed, so new steps that add data belong before these.
 */
namespace Kestrine.Rules.Play;

/// <summary>
/// Ends a play. It gives the rewards for the reached checkpoints, records the result on the song, and updates everything that depends on
/// plays: grades, events, the season, deluxe songs, the star road.
/// </summary>
sealed partial class RhythmGameEnded_MorvicAuditCmd : AuditCommand<RhythmGameEnded_MorvicAudit>
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserActiveRhythmGame activeGame = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly FrontendStateData frontendState = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly LiveOpsEventHandlers liveOpsEventHandlers = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly Season_SeasonCmds seasonCmds = null!;
    [Inject] readonly AdTotaliserSystem adTotaliserSystem = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly PlayAnalytics analytics = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public override MorvicResult Execute(RhythmGameEnded_MorvicAudit audit)
    {
        // CheckEnd changes nothing. It also proves that audit.song isn't null, since a null id
        // never equals the active one.
        var check = activeGame.CheckEnd(audit);
        if (!check.IsSuccessful) return check;
        var beatmap = audit.song!;
        // The id and the event are read now, because closing the play removes the active game that
        // holds them.
        var playId = activeGame.ActiveGameUniqueId!;
        var eventTemplate = activeGame.AssociatedEvent;
        var liveOpsEvent = eventTemplate == null ? null : userLiveOpsEvents.Find(eventTemplate);
        var eventHandler = liveOpsEventHandlers.GetHandler(liveOpsEvent);
        if (audit.score == null)
        {
            // The player left at once, or the game was closed: there is nothing to record.
            activeGame.OnRhythamGameEnded(audit);
            eventHandler?.OnSongForEventTimedOut(beatmap);
            return MorvicResult.SuccessfulResult;
        }
        // A refused audit returns before the play is closed, so the play stays active.
        check = Validate(audit);
        if (!check.IsSuccessful) return check;
        // This comes after the branch for plays without a score, so such a play can still be
        // closed when its event is over.
        if (eventTemplate != null && liveOpsEvent == null)
            return MorvicResult.CreateFail(ErrorCodes.LiveOpsEvent_SongEnd_GameNotActive,
                $"Event game {eventTemplate.idLabel} is not active to end song {beatmap.idLabel}");

        activeGame.OnRhythamGameEnded(audit);
        // The limited score replaces the client's in the audit itself, since the record, grades,
        // analytics and announcement all read it from there.
        audit.score = Limit(audit.score, beatmap);
        var transaction = rewardSystem.CreateTransaction(RewardSource.SongEnd);
        transaction.Analytics_PlayId = playId;
        if (userLiveOpsEvents.CanReceiveCheckpointRewards(eventTemplate, beatmap))
            AddCheckpointRewards(audit.checkpointReached, transaction);
        // A smaller rank is better, so moving from 5 to 3 counts and staying at 3 doesn't.
        if (audit.currentBeatmapLeaderboardRank < audit.previousBeatmapLeaderboardRank)
        {
            userRoosters.Cmd_Add(new(UserRoosters.NewRankHomepage, false));
            userRoosters.Cmd_Add(new(UserRoosters.NewRankLeaderboard, false));
        }
        userBeatmaps.Data.totalPlayedCount++;

        SongCompletedData data = new(
            playId, audit, userBeatmaps.GetOwnedBeatmap(beatmap), transaction, analytics.CreateEndEvent(audit, playId));
        // For a song that the player doesn't own, the grade is only calculated from the score and
        // nothing is stored.
        data.GradeAchieved = data.Beatmap is { } owned
            ? RecordPlay(data, owned)
            : gradingSystem.GetGradeData(audit.score, beatmap).CurrentGrade;
        analytics.AddResult(data);

        liveOpsEventHandlers.ForEachActiveEvent(handler => handler.OnAnySongEnded(data));
        // A play outside of an event, or one without a handler, counts as accepted.
        var accepted = eventHandler?.OnSongForEventEnded(data) ?? MorvicResult.SuccessfulResult;
        if (!accepted.IsSuccessful) return accepted;
        liveOpsEvent?.AddAnalytics(data.BeatmapEndAnalyticEvent);
        if (data.Beatmap != null && userSeasons.HasActiveSeason) seasonCmds.SongEnded(data);
        adTotaliserSystem.Cmd_SongEnded();
        userVideoAds.Cmd_SongEnded(audit.videoAdSystemActive);
        // The end event is sent only after the handlers and the season had their turn, so that
        // their data is part of it.
        analytics.Track(data.BeatmapEndAnalyticEvent);

        // The announcement lists the currencies found in the transaction, so every reward step
        // must have been added by now.
        Announce(audit, data, eventTemplate, isBoosted: liveOpsEvent?.IsBoosted == true);
        userStarMilestones.Cmd_EnsureMilestoneGachaBoxesAreGenerated();
        if (transaction.HasTransactionSteps()) transaction.Complete();
        frontendState.Data.showLeaderboard = true;
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>Checks that a finished play has hit or missed every note exactly once.</summary>
    MorvicResult Validate(RhythmGameEnded_MorvicAudit audit)
    {
        // A play that was quit leaves notes unjudged, so its count can't match the chart and isn't
        // checked.
        if (!gameConfig.Gameplay.validationEnabled || audit.resultType != SongResultType.TotallyComplete)
            return MorvicResult.SuccessfulResult;
        if (audit.song.GetInteractionsReference() is not { } chart)
            return MorvicResult.CreateFail(ErrorCodes.Validation_MissingInteractionsReference, "No interactionsReference");
        // Misses count as well: a chart of 200 notes needs, for example, 180 hits and 20 misses.
        return CountNotes(audit) == chart.InteractionData.Length
            ? MorvicResult.SuccessfulResult
            : MorvicResult.CreateFail(ErrorCodes.Validation_HitsDoesNotMatch, "Tile hit counts does not match.");
    }

    /// <summary>
    /// Counts the notes that were judged. Uses the counts for each kind of note if the client sent them, since the overall counts include a
    /// hold twice if it ends in a swipe.
    /// </summary>
    static int CountNotes(RhythmGameEnded_MorvicAudit audit)
    {
        // In a chart of 10 notes, 2 of them holds that end in a swipe, the overall counts add up
        // to 12 but the counts for each kind to 10.
        var kinds = audit.interactionTypeAndCountPerStreakMultiplier;
        return (kinds.Length > 0 ? kinds.SelectMany(kind => kind.ScoreTypeCounts) : audit.scoreTypeCounts).Sum(entry => entry.count);
    }

    /// <summary>
    /// Limits the score to possible values. The client sends it, and one impossible value would spoil the player's totals for ever.
    /// </summary>
    BeatmapScore Limit(BeatmapScore score, BeatmapTemplate beatmap)
    {
        // A maximum of 0 or less is treated as no limit. Clamping to 0 would erase every score,
        // and Math.Clamp throws if the maximum is below the minimum.
        var most = GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, beatmap.GetDifficulty());
        // NaN is handled separately because Math.Clamp would return it unchanged, and it would
        // then stay in the lifetime sum. A value of 1.2 becomes 1.
        return new(gameConfig.Root)
        {
            normalizedScore = double.IsNaN(score.normalizedScore) ? 0 : Math.Clamp(score.normalizedScore, 0, 1),
            absoluteScore = Math.Clamp(score.absoluteScore, 0, most > 0 ? most : int.MaxValue),
        };
    }

    /// <summary>Gives the rewards of all checkpoints up to the one that was reached. New players may get other rewards instead.</summary>
    void AddCheckpointRewards(int checkpointReached, Transaction transaction)
    {
        // The first override whose requirement is met replaces the checkpoint rewards entirely,
        // whatever checkpoint was reached.
        var overrides = gameConfig.FtueConfig.checkpointRewardsOverride;
        if (Array.Find(overrides, entry => requirements.IsRequirementsMet(entry.requirement)) is { } instead)
        {
            rewardSystem.AddRewardsFromTemplate(instead.reward, transaction, null);
            return;
        }
        // The list starts with the reward for checkpoint 0, hence the + 1: reaching checkpoint 2
        // gives the first three entries, and -1 gives none. Take stops at the end of a shorter
        // list. Entries that aren't a positive currency amount are skipped.
        foreach (var reward in gameConfig.TopOfFunnelConfig.RewardForCheckPointReached.Take(checkpointReached + 1))
            if (reward is CurrencyRewardTemplate { Amount: > 0 }) rewardSystem.AddRewardFromTemplate(reward, transaction, null);
    }

    void Announce(RhythmGameEnded_MorvicAudit audit, SongCompletedData data, BaseLiveOpsEventTemplate? eventTemplate, bool isBoosted)
    {
        // Steps without a currency are left out of the event's list of amounts.
        var currencySteps = data.Transaction.FindAllStepsOfType<CurrencyTransactionStep>();
        RhythmGameEndedEvent ended = new(data, audit.song!, audit.score!.absoluteScore,
            [.. currencySteps.Where(step => step.Currency != null)
                .Select(step => CurrencyAmounts.Create(step.Currency!, step.AmountGained))],
            eventTemplate, GetSeasonPoints(currencySteps), audit.resultType == SongResultType.TotallyComplete, isBoosted);
        events.Dispatch(ended);
        deluxeBeatmaps.Cmd_HandleRhythmGameEnded(ended);
    }

    /// <summary>
    /// Adds up the steps in the season's own currency, matched by id. Without an active season or
    /// such a currency, the result is 0.
    /// </summary>
    int GetSeasonPoints(List<CurrencyTransactionStep> steps) =>
        userSeasons.HasActiveSeason && userSeasons.SeasonPointsCurrency is { } points
        ? steps.Where(step => step.Currency?.id == points.id).Sum(step => step.AmountGained) : 0;
}
