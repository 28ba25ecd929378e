/*
 * Runs a shuffle event from its first draw to its last attempt. A starting song is checked against
 * the offer and noted as unfinished; when it ends, it moves to the completed songs, its points are
 * paid, and new songs are drawn or the offer is emptied. A watched video ad adds an attempt and
 * also draws again. The handler writes the event data, and the event object derives the attempts
 * from it, so the order of writes and reads matters in these methods.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.LiveOps;

/// <summary>Draws the songs of a shuffle event, counts its attempts, and gives the rewards.</summary>
public sealed class LiveOpsSongShuffleEventHandler(
    ShuffleLiveOpsEventSettings settings, UserBeatmaps beatmaps, DeluxeBeatmaps deluxeBeatmaps, LiveOpsEventHandlers liveOpsEventHandlers,
    UserRandoms randoms, UserSeasons userSeasons, Season_SeasonCmds seasonCmds, UserRoosters userRoosters)
    : BaseLiveOpsEventTypeHandler<LiveOpsSongShuffleEventTemplate, LiveOpsSongShuffleEventTO, LiveOpsSongShuffleEvent>
{
    /// <summary>Recently offered songs are excluded from a draw only if more than this many songs would be left over after it.</summary>
    const int SongsToChooseFrom = 3;

    /// <summary>
    /// Numbers a play by the songs recorded so far. A song that moves from the unfinished to the
    /// completed list keeps the sum, so a play noted as the third when it starts is still the third
    /// when it ends.
    /// </summary>
    int SlotId => EventData.incompleteBeatmaps.Count + EventData.completedBeatmaps.Count;

    public override void EventStarted() => RerollSongs();
    public override void EventEnded() { }

    public override MorvicResult OnSongForEventStarted(SongStartedData data)
    {
        // Both checks come before any change, so a refused play leaves no trace in the data.
        if (!Event.CanPlayMore())
            return MorvicResult.CreateFail(ErrorCodes.SongShuffleEvent_CanNotPlaySong,
                $"No attempts left to play LiveOpsSongShuffleEvent. {Event.NumAttemptsDone} of {Event.NumAttemptsGiven}");
        if (!Event.SongChoices.Contains(data.BeatmapTemplate))
            return MorvicResult.CreateFail(ErrorCodes.SongShuffleEvent_CanNotPlaySong,
                $"'{data.BeatmapTemplate.idLabel}' isn't on offer in LiveOpsSongShuffleEvent");
        // Must be read before the song is added below, as that can raise the number of attempts
        // done.
        var isExtra = Event.WillThisBeExtraVideoAdTry;
        // A negative limit turns off the tracking of unfinished songs, and NumAttemptsDone then
        // ignores them too.
        if (settings.maxIncompleteSongsAllowed >= 0) EventData.incompleteBeatmaps = [.. EventData.incompleteBeatmaps, data.BeatmapTemplate];
        data.BeatmapStartAnalyticEvent.Add(live_event_slot_id, SlotId);
        if (isExtra) data.BeatmapStartAnalyticEvent.Add(live_event_rewarded_type, ShuffleTypeVideoAd);
        return MorvicResult.SuccessfulResult;
    }

    public override MorvicResult OnSongForEventEnded(SongCompletedData data)
    {
        var beatmap = data.BeatmapTemplate;
        List<BeatmapTemplate> incomplete = [.. EventData.incompleteBeatmaps];
        // Takes out one entry only, so an earlier unfinished play of the same song still counts.
        // Nothing happens if the song isn't listed.
        incomplete.Remove(beatmap);
        EventData.incompleteBeatmaps = incomplete;
        // Read between the two list changes, to learn whether this play uses the last attempt.
        // With 3 attempts given and 2 done it is true here and CanPlayMore is false afterwards, so
        // the rooster is added once, and not again for a play that ends later.
        var couldPlay = Event.CanPlayMore();
        EventData.completedBeatmaps = [.. EventData.completedBeatmaps, beatmap];
        data.BeatmapEndAnalyticEvent.Add(live_event_slot_id, SlotId);

        data.Transaction.SetCustomAnalyticSourceForType(typeof(CurrencyTransactionStep), "DailyShuffle");
        var multiplier = Event.GetPointsMultiplierForSong(beatmap);
        // Below 1, the event pays nothing itself and leaves the usual season points on.
        if (multiplier >= 1)
        {
            // These points replace the season points that every play gives.
            data.CanRewardSeasonPoints = false;
            // A multiplier of 1.5 and a payout of 10 give 15 points.
            var points = MorvicMath.RoundToInt(multiplier * userSeasons.GetPointsPayoutForSongDifficultyAndGrade(beatmap.GetDifficulty(),
                data.GradeAchieved));
            EventData.pointsEarned += points;
            seasonCmds.RewardPoints(points, data.Transaction);
        }

        if (Event.CanPlayMore()) RerollSongs();
        else
        {
            // With no songs on offer, OnSongForEventStarted has nothing to accept until an ad
            // brings a new draw.
            EventData.pickedBeatmaps = [];
            if (couldPlay) userRoosters.Cmd_Add(LiveOpsEventUtils.GetEventCompleteNotSeenRoosterQueryFor(Event));
        }
        return MorvicResult.SuccessfulResult;
    }

    public bool Cmd_CanWatchVideoAd(VideoAdsSongChoiceEventSettings? adSettings) => Event.CanWatchVideoAd(adSettings);

    /// <summary>Gives one more attempt, and draws new songs. Does nothing if the player hasn't used an attempt yet.</summary>
    public override Transaction? Cmd_VideoAdWatched(VideoAdInProgressTO ad)
    {
        if (ad.WatchType != VideoAdInProgressType.SongChoiceEvent || SlotId == 0) return null;
        EventData.videoAdsExtraTries++;
        RerollSongs();
        return null;
    }

    /// <summary>
    /// Replaces the whole offer by a weighted draw without repeats. The offer is shorter than
    /// NumSongChoices if the player has too few suitable songs.
    /// </summary>
    void RerollSongs()
    {
        var recent = liveOpsEventHandlers.RecentBeatmapRolls;
        var candidates = beatmaps.Songs.Select(owned => owned.template).OfType<BeatmapTemplate>().ToList();
        // With 3 choices and 5 recent songs, the player needs at least 12 songs (more than 3 + 5 +
        // 3) for the recent ones to be left out.
        if (recent.Count > 0 && candidates.Count > Event.NumSongChoices + recent.Count + SongsToChooseFrom)
            candidates.RemoveAll(recent.Contains);
        // If the player owns a song's deluxe chart, only that one is offered.
        candidates.RemoveAll(beatmap => deluxeBeatmaps.GetDeluxeVersion(beatmap) is { } deluxe && beatmaps.IsOwned(deluxe));

        List<BeatmapTemplate> picked = [];
        // The number of draws is fixed before the loop removes candidates. A draw that finds
        // nothing is skipped and not repeated.
        for (var i = Math.Min(Event.NumSongChoices, candidates.Count); i > 0; i--)
        {
            MorvicRandom random = new(randoms.GetNextRandomSongSeed());
            if (SongSelectionWeightingUtils.ChooseWeightedTemplate(
                candidates, SongSelectionWeightingUtils.WeightedSelectionType.dailyShuffle, random) is not { } beatmap) continue;
            // Keeps the same song from being drawn twice in one offer.
            candidates.Remove(beatmap);
            picked.Add(beatmap);
            liveOpsEventHandlers.AddSongToRecentReroll(beatmap);
        }
        EventData.pickedBeatmaps = picked;
    }
}
