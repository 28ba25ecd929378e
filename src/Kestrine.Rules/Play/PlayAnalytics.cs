/*
 * Builds and sends the analytics events of a play. The start event begins with only its name,
 * travels inside SongStartedData so that event handlers can add to it, and is filled and sent by
 * TrackStart. The end event takes a longer way: CreateEndEvent copies values from the audit,
 * AddResult adds the grade and the totals after the play is recorded, and the caller sends it with
 * Track once the others have added their data. Smaller events, such as those for boxes, touches
 * and new grades, are sent at once and share the play's id. While analytics are disabled, nothing
 * is sent, but both Create methods still return an event.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Play;

/// <summary>Creates the analytics events for plays. Running events and the season add their data to these events.</summary>
sealed class PlayAnalytics
{
    /// <summary>
    /// Pairs a kind of note with the name of its event. AddResult sends the events in this order,
    /// and a kind that isn't listed here gets none.
    /// </summary>
    static readonly (GameInteractionType Type, string Event)[] interactionEvents =
    [
        (GameInteractionType.Tap, BeatmapGameplayTapEvent), (GameInteractionType.Flick, BeatmapGameplaySwipeEvent),
        (GameInteractionType.Hold, BeatmapGameplayHoldEvent), (GameInteractionType.HoldFlick, BeatmapGameplayHoldSwipeEvent),
    ];

    [Inject] readonly IMorvicAnalytics analytics = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserGrades userGrades = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly IGeoIpCountryCodeProvider countryCodeProvider = null!;

    public MorvicAnalyticEvent CreateStartEvent() => new(BeatmapStartEvent);

    public void TrackStart(SongStartedData data, BeatmapTO owned, IBaseLiveOpsEvent? liveOpsEvent)
    {
        if (!analytics.Enabled) return;
        var audit = data.StartAudit;
        var evt = data.BeatmapStartAnalyticEvent;

        // The rank is sent as text together with the number of entries, for example "3:20" for
        // third of 20.
        evt.Add(BeatmapId, audit.song_id).Add(GeoIpCountryCode, countryCodeProvider.CountryCode()).Add(PlayId, audit.uniqueId)
            .Add(AudioOutput, audit.audioOutputType.ToString()).Add(AudioVolume, MathUtils.GetFloatTo2dp(audit.audioVolume))
            .Add(CalibrationOffsetSecs, audit.calibrationOffset).Add(VibrationMode, audit.vibration).Add(FriendsTotal, audit.numFriends)
            .Add(Rank_Beatmap, $"{audit.currentBeatmapLeaderboardRank}:{audit.currentBeatmapLeaderboardNumEntries}");
        AddLeaderboards(evt);
        // The start command raises both counts before it calls this, so they include the current
        // play. A song with 3 finished plays and 1 unfinished one from before sends 3 + 2 = 5.
        evt.Add(play_number_all, userBeatmaps.Data.totalStartedCount)
            .Add(play_number_beatmap, owned.PlayedCount + owned.UnfinishedPlayCount)
            .Add(play_selection_type, audit.songSelectSource.ToString())
            .Add(play_selection_shuffle_forward_count, audit.songSelectShuffleForwardCount)
            .Add(play_selection_shuffle_backward_count, audit.songSelectShuffleBackwardCount);

        // This is null for a play outside of an event, which then adds nothing here.
        liveOpsEvent?.AddAnalytics(evt);
        userCurrencies.AddCommonCurrenciesToAnalyticEvent(evt);
        userGrades.PopulateTotalMedalAnalytics(evt);
        userSeasons.PopulateBasicSeasonAnalytics(evt);
        if (userStarMilestones.GetHighestUnlockedVenueTemplate() is { } venue) evt.Add(Venue_ID, venue.id);
        analytics.Track(evt);
    }

    public MorvicAnalyticEvent CreateEndEvent(RhythmGameEnded_MorvicAudit audit, string playId)
    {
        // Only a totally complete play gets the end event. Every other result type counts as
        // quitting, even if checkpoints were reached.
        MorvicAnalyticEvent evt = new(audit.resultType == SongResultType.TotallyComplete ? BeatmapEndEvent : BeatmapQuitEvent);
        // Callers put the event into SongCompletedData in any case, so a bare one is returned
        // instead of null.
        if (!analytics.Enabled) return evt;
        // When Execute calls this, it has already replaced audit.score with the limited score, so
        // the points sent here are the ones that get recorded.
        evt.Add(MaxStreak, audit.maxStreak).Add(MultiplierMaximum, audit.maxStreakMultiplier).Add(StageIndex, audit.checkpointReached)
            .Add(PlayId, playId).Add(BeatmapId, audit.song_id).Add(PointsScored, audit.score?.absoluteScore)
            .Add(Rank_Beatmap, $"{audit.currentBeatmapLeaderboardRank}:{audit.currentBeatmapLeaderboardNumEntries}")
            .Add(NotesMiss, audit.numOfMissTaps);
        AnalyticsUtils.AddInteractionScoresToEvent(
            evt, audit.scoreTypeCounts, audit.numOfLateOkScoreTypes, audit.numOfTooEarlyScores, audit.deluxeInteractionScores);
        userCurrencies.AddCommonCurrenciesToAnalyticEvent(evt);
        return evt;
    }

    /// <summary>Adds a play's result to its analytics event. For a song that the player doesn't own, this is only the grade.</summary>
    public void AddResult(SongCompletedData data)
    {
        if (!analytics.Enabled) return;
        var evt = data.BeatmapEndAnalyticEvent;
        if (data.Beatmap == null)
        {
            // 0 means that no grade was reached.
            evt.Add(GradeId, data.GradeAchieved?.id ?? 0);
            return;
        }

        TrackTouchBugs(data);
        // The boxes have an event of their own, which the play's id connects with the end event.
        var boxes = new MorvicAnalyticEvent(RecordBox_Progress).Add(PlayId, data.SongUid);
        campaignGachaBoxesSystem.AddBoxIdsIntoAnalytic(boxes);
        analytics.Track(boxes);

        // The totals must be read after RecordPlay has stored a new high score and grade, or they
        // would lack this play.
        AddLeaderboards(evt);
        evt.Add(GradeId, data.GradeAchieved?.id ?? 0);
        userGrades.PopulateTotalMedalAnalytics(evt);
        deluxeBeatmaps.PopulateRhythmGameEndedAnalytics(evt);

        // This requirement only holds back the events for each kind of note. What is added or sent
        // above doesn't depend on it.
        if (!requirements.IsRequirementsMet(gameConfig.FtueConfig.sendFullInteractionTypeAnalyticsRequirement)) return;
        foreach ((var type, var name) in interactionEvents)
        {
            // A kind for which the audit has no counts is skipped, rather than sent with zeros.
            if (Array.Find(data.Data.interactionTypeAndCountPerStreakMultiplier, entry => entry.InteractionType == type) is not { } counts)
                continue;
            var interactions = new MorvicAnalyticEvent(name).Add(PlayId, data.SongUid);
            // The counts of early touches and the deluxe scores aren't split by kind, so 0 and
            // null are passed here. The end event carries them.
            AnalyticsUtils.AddInteractionScoresToEvent(interactions, counts.ScoreTypeCounts, counts.NumOfLateOkScoreTypes, 0, null);
            analytics.Track(interactions);
        }
    }

    /// <summary>
    /// Sends one event for each new grade, so a play that skips a grade reports that one too.
    /// RecordGrade passes a query that is only evaluated in this loop, and not at all while
    /// analytics are disabled.
    /// </summary>
    public void TrackGrades(SongCompletedData data, IEnumerable<Grade> newGrades)
    {
        if (!analytics.Enabled) return;
        foreach (var grade in newGrades)
        {
            // The constant needs its full name, since the alias at the top makes RewardSource mean
            // the enum.
            var evt = new MorvicAnalyticEvent(CollectEvent).Add(KestrineAnalyticsConstants.RewardSource, nameof(RewardSource.SongEnd))
                .Add(Item, grade.idLabel).Add(ItemQuantity, 1).Add(BeatmapId, data.BeatmapTemplate.id).Add(PlayId, data.SongUid);
            deluxeBeatmaps.PopulateCollectAnalytics(evt);
            analytics.Track(evt);
        }
    }

    public void Track(MorvicAnalyticEvent evt)
    {
        if (analytics.Enabled) analytics.Track(evt);
    }

    /// <summary>
    /// Adds the total scores and global leaderboard names for both variants, whichever variant was
    /// played. The start and end events share this.
    /// </summary>
    void AddLeaderboards(MorvicAnalyticEvent evt) => evt
        .Add(LeaderboardRegularScoreTotal, userBeatmaps.CalculateTotalSongsScore(BeatmapVariantType.Regular).absoluteScore)
        .Add(LeaderboardDeluxeScoreTotal, userBeatmaps.CalculateTotalSongsScore(BeatmapVariantType.Promode).absoluteScore)
        .Add(LeaderboardId, leaderboardNaming.GetGlobalLeaderboardName(BeatmapVariantType.Regular))
        .Add(DeluxeLeaderboardId, leaderboardNaming.GetGlobalLeaderboardName(BeatmapVariantType.Promode));

    void TrackTouchBugs(SongCompletedData data)
    {
        // Without touch data from the client there is no event, so that missing data doesn't look
        // like zero bugs.
        if (data.Data.touchBugAnalyticsData is not { } bugs) return;
        analytics.Track(new MorvicAnalyticEvent(TouchBugEvent).Add(BeatmapId, data.BeatmapTemplate.id).Add(PlayId, data.SongUid)
            .Add(TouchBug_TapBelowMissesCount, bugs.tap_below_misses_count)
            .Add(TouchBug_TapBelowMissesThatCausedFailCount, bugs.tap_below_misses_that_caused_fail_count)
            .Add(TouchBug_SingleTapWouldHaveConsumedAdjacentTileCount, bugs.single_tap_would_have_consumed_adjacent_tile_count)
            .Add(TouchBug_AverageTouchStartTimestampOffset, bugs.average_touch_start_timestamp_offset)
            .Add(TouchBug_MaxTouchStartTimestampOffset, bugs.max_touch_start_timestamp_offset)
            .Add(TouchBug_AverageTouchTimestampOffset, bugs.average_touch_timestamp_offset)
            .Add(TouchBug_MaxTouchTimestampOffset, bugs.max_touch_timestamp_offset)
            .Add(TouchBug_TouchOffsetDeltaFromPerfect, bugs.touch_offset_delta_from_perfect));
    }
}
