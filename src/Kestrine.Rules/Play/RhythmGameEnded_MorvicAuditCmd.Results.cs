/*
 * Updates the record of an owned song after Execute has accepted the play and limited its score.
 * RecordPlay leads: it raises the counts and lifetime scores, stores a new high score, and then
 * passes the score from before the play to UpdateBrags and RecordGrade, because the record no
 * longer holds it. Tutorial songs stop after the score, without brag, checkpoint, streak or grade.
 * Steps for the player's rewards are added to the transaction in SongCompletedData, which Execute
 * completes later.
 */
namespace Kestrine.Rules.Play;

// Stores the results of a play in the player's record of the song.
sealed partial class RhythmGameEnded_MorvicAuditCmd
{
    [Inject] readonly UserGrades userGrades = null!;
    [Inject] readonly UserFriendBrags userFriendBrags = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly UnlockSongProcess unlockSongProcess = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    /// <returns>The grade that this play reached.</returns>
    Grade? RecordPlay(SongCompletedData data, BeatmapTO owned)
    {
        var score = data.BeatmapScore;
        // The start command counted this play as unfinished, and here it moves to the played ones.
        // With 2 unfinished plays before the start, the count goes to 3 and back to 2. A play that
        // ends without a score never gets here and stays unfinished.
        owned.UnfinishedPlayCount = Math.Max(0, owned.UnfinishedPlayCount - 1);
        owned.PlayedCount++;
        owned.AbsoluteLifetimeScore += score.absoluteScore;
        owned.NormalizedLifetimeScore += score.normalizedScore;
        // This comes before the return for tutorials, so a tutorial song can also bring its full
        // version.
        UnlockFullVersion(data.BeatmapTemplate, data.Transaction);
        // A new high score replaces the old object instead of changing it, so this variable keeps
        // the earlier values for the comparisons below.
        var previousScore = owned.HighestScore ?? new(userBeatmaps.Data.Root);
        // Stores a copy, since the command's own record is sent to the server.
        if (owned.HighestScore == null || score.IsGreaterThan(previousScore))
        {
            owned.HighestScore = new(userBeatmaps.Data.Root)
            {
                normalizedScore = score.normalizedScore, absoluteScore = score.absoluteScore,
            };
        }
        if (data.BeatmapTemplate.IsTutorial()) return null;

        userBeatmaps.SubCmd_RemoveFTUETempSongs();
        UpdateBrags(data, owned, previousScore);
        // After a finished song, every checkpoint counts as reached, even if the player hit nothing and gets no reward for it.
        var checkpoint = data.Data.resultType == SongResultType.TotallyComplete ? data.BeatmapTemplate.GetNumStars() : 0;
        // Neither value can fall. If the record is 4, quitting at checkpoint 2 leaves it at 4.
        owned.HighestCheckpoint = Math.Max(owned.HighestCheckpoint, Math.Max(checkpoint, data.CheckpointReached));
        owned.HighestStreak = Math.Max(owned.HighestStreak, data.MaxStreak);
        var grade = RecordGrade(data, owned, previousScore);
        if (score.IsGreaterThan(previousScore)) AnnounceHighScore(data.BeatmapTemplate, owned.HighestScore);
        return grade;
    }

    /// <summary>Gives the full version of a song, of which new players first get a short version.</summary>
    void UnlockFullVersion(BeatmapTemplate played, Transaction transaction)
    {
        if (!featureFlags.GiveFullVersionForFTUEBeatmapEnabled) return;
        // The ownership check keeps later plays of the short version from unlocking the full one
        // again.
        foreach (var mapping in gameConfig.CampaignSongsConfig.ftueBeatmapMappings)
            if (mapping.ftueBeatmap_id == played.id && mapping.postFTUERewardedBeatmap is { } full && !userBeatmaps.IsOwned(full))
                unlockSongProcess.Cmd_UnlockSong(full, BeatmapRewardSource.FTUEFullVersion, transaction, null);
    }

    void UpdateBrags(SongCompletedData data, BeatmapTO owned, BeatmapScore previousScore)
    {
        var brag = owned.BragState ??= new(userBeatmaps.Data.Root);
        // Validity is checked before the expiry time is renewed below. While a brag stays valid,
        // its threshold stays too: after improvements from 100 to 150 and then to 200, it is still
        // 100.
        if (!userFriendBrags.IsBragStillValid(owned)) brag.bragScoreThresholdMin = previousScore.absoluteScore;
        brag.expireTime = userFriendBrags.GenerateBragExpireTime();
        brag.previousRank = data.Data.previousBeatmapLeaderboardRank;
        // A friend's score must be exceeded, not just equalled. A brag without a score counts as
        // 0.
        foreach (var friendsBrag in userFriendBrags.GetForSong(data.BeatmapTemplate))
            friendsBrag.beaten = data.BeatmapScore.absoluteScore > (friendsBrag.scoreToBeat?.absoluteScore ?? 0);
    }

    Grade? RecordGrade(SongCompletedData data, BeatmapTO owned, BeatmapScore previousScore)
    {
        var beatmap = data.BeatmapTemplate;
        var previous = owned.HighestGrade;
        // The grades are in ascending order, so the last one reached is the best. They are judged
        // by this play's score, not by the high score.
        var reached = gradingSystem.GetSortedGradesAscending(beatmap.GetBeatmapType())
            .Where(grade => data.BeatmapScore.ReachedRequiredScore(gradingSystem.GetRequiredScoreForGrade(grade, beatmap.GetDifficulty())))
            .ToList();
        if (reached.LastOrDefault() is not { } best) return null;

        var isHigher = previous == null || previous.rank < best.rank;
        if (!owned.HasAlreadyAchievedGrade(best))
        {
            // This must run before HighestGrade changes. The query asks HasAlreadyAchievedGrade
            // only while TrackGrades loops, and afterwards the new grades would no longer look
            // new.
            analytics.TrackGrades(data, reached.Where(grade => !owned.HasAlreadyAchievedGrade(grade)));
            owned.HighestGrade = best;
            // The stars are read before Recalculate, since the milestones are worked out from the
            // difference between the two totals.
            var starsBefore = userGrades.TotalStarsEarned;
            userGrades.Recalculate(data.Transaction);
            userStarMilestones.Cmd_CalculateMilestoneChanges(data.Transaction, starsBefore, userGrades.TotalStarsEarned);
            userRoosters.Cmd_Add(GradingSystem.GetRoosterQueryForNewGrade(beatmap));
        }

        var isPerfect = data.BeatmapScore.normalizedScore >= 1;
        // A perfect score is shown once even if the grade stays the same: going from 0.97 to 1
        // adds a step, but a second 1 doesn't.
        if ((isHigher || isPerfect && previousScore.normalizedScore < 1) && gradingSystem.IsMedalGrade(best))
            data.Transaction.AddStep(new GradeAchievedTransactionStep(beatmap, previous, best, isPerfect));
        if (isHigher) events.Dispatch(new NewGradeAchievedEvent(beatmap, best));
        return best;
    }

    void AnnounceHighScore(BeatmapTemplate beatmap, BeatmapScore score)
    {
        var type = beatmap.GetBeatmapType();
        var name = leaderboardNaming.GetBeatmapLeaderboardName(beatmap);
        events.Dispatch(new HighScoreChangedEvent(beatmap, name, name, score));
        // The null beatmap marks the total over all songs of this type. The total is calculated
        // after the new high score was stored, so it includes it.
        events.Dispatch(new HighScoreChangedEvent(
            null, leaderboardNaming.GetGlobalLeaderboardName(type), leaderboardNaming.GetGlobalFriendLeaderboardName(type),
            userBeatmaps.CalculateTotalSongsScore(type)));
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }
}
