/*
 * Answers questions about a running shuffle event and doesn't change its data. The limits come
 * from the template, the player's state from the stored data, and the multipliers from the
 * settings, while the handler draws songs and records plays. The attempt count is derived from the
 * completed and unfinished songs, and it decides whether the player can go on and whether the next
 * play needs a video ad. The nested type map decides when an event may run, and cuts a long
 * authored run into shorter periods.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>A daily event that offers a few of the player's songs. A limited number of plays gives more season points than usual.</summary>
public sealed class LiveOpsSongShuffleEvent(GameConfig gameConfig, ShuffleLiveOpsEventSettings settings)
    : BaseLiveOpsEvent<LiveOpsSongShuffleEventTemplate, LiveOpsSongShuffleEventTO>
{
    public int NumSongChoices => Template.numSongs;
    public int NumAttemptsGiven => Template.numPlays + Data.videoAdsExtraTries;
    /// <summary>The attempts that are used up. A few unfinished plays don't count.</summary>
    public int NumAttemptsDone => Math.Min(NumAttemptsGiven, CompletedBeatmaps.Count
        + (settings.maxIncompleteSongsAllowed < 0 ? 0 : Math.Max(0, IncompletedBeatmaps.Count - settings.maxIncompleteSongsAllowed)));
    /// <summary>
    /// True once the template's own plays are used up. With numPlays 3 and one extra try, this
    /// becomes true at 3 attempts done, while CanPlayMore stays true until 4.
    /// </summary>
    public bool WillThisBeExtraVideoAdTry => NumAttemptsDone >= Template.numPlays;
    public IReadOnlyList<BeatmapTemplate> SongChoices => Data.pickedBeatmaps;
    public IReadOnlyList<BeatmapTemplate> CompletedBeatmaps => Data.completedBeatmaps;
    public IReadOnlyList<BeatmapTemplate> IncompletedBeatmaps => Data.incompleteBeatmaps;
    public int PointsEarned => Data.pointsEarned;
    /// <summary>
    /// False without ad settings, because a comparison with null is false.
    /// </summary>
    public bool CanWatchVideoAd(VideoAdsSongChoiceEventSettings? adSettings) => Data.videoAdsExtraTries < adSettings?.maxExtraTriesPerEvent;

    public override VantorAsset? ListElementAsset => settings.listElement;
    public override VantorAsset? SongIntroOverlayAsset => settings.songIntroOverlay;
    public override VantorAsset? PlaySongScreenWidgetAsset => null;
    public override int DisplaySortOrder => 0;

    /// <summary>
    /// Falls back to 1 if the song has no difficulty or the settings have no row for it.
    /// </summary>
    public float GetPointsMultiplierForSong(BeatmapTemplate? beatmap) => FindMultiplier(beatmap.GetDifficulty()) ?? 1;
    /// <summary>Whether the multiplier differs from that for normal difficulty, and so is worth showing.</summary>
    public bool MultiplierDifferentToNormalDifficulty(float multiplier) =>
        FindMultiplier(gameConfig.CommonDefines.NormalDifficulty) != multiplier;

    /// <summary>
    /// With 3 attempts given, 1 completed song, 4 unfinished ones and 2 of those allowed, min(3, 1
    /// + 2) = 3 attempts are done, so none is left.
    /// </summary>
    public override bool CanPlayMore() => NumAttemptsDone < NumAttemptsGiven;
    public override EventsTabRoosterType GetEventTabRoosterType() =>
        settings.showNewRoosterIfPlaysLeft && CanPlayMore() ? EventsTabRoosterType.Daily : EventsTabRoosterType.None;
    public override void AddAnalytics(MorvicAnalyticEvent evt) =>
        evt.Add(KestrineAnalyticsConstants.live_event_id, Template.id).Add(KestrineAnalyticsConstants.live_event_type, "Shuffle");

    /// <summary>
    /// Returns null for a missing difficulty or row, so that the caller picks the fallback. The
    /// first row wins if a difficulty is listed twice.
    /// </summary>
    float? FindMultiplier(SongDifficulty? difficulty) =>
        difficulty == null ? null : settings.pointMultiplierByDifficulties.FirstOrDefault(row => row.Difficulty_id == difficulty.id)?.Value;

    public sealed class TypeMap(ShuffleLiveOpsEventSettings settings)
        : LiveOpsEventTypesMapping.TypeMap<
            LiveOpsSongShuffleEventTemplate, LiveOpsSongShuffleEventTO, LiveOpsSongShuffleEvent, LiveOpsSongShuffleEventHandler>
    {
        /// <summary>An event that would repeat after this time or less runs only once.</summary>
        static readonly TimeSpan shortestRun = TimeSpan.FromMinutes(1);

        public override bool FeatureFlagEnabled => featureFlags.LiveOpsTotaliserEvent;
        public override BaseLiveOpsEventTO CreateBlankDataTO(BaseLiveOpsEventTemplate template) =>
            new LiveOpsSongShuffleEventTO(template.Root);
        /// <summary>
        /// The handler pays in season points, so a season must be running.
        /// </summary>
        public override bool RequiresSeasonActive(BaseLiveOpsEventTemplate template) => true;
        public override TimeSpan GetMinTimeRequiredToStartEvent(BaseLiveOpsEventTemplate template) =>
            settings.preventStartingNearEndDuration;
        protected override bool IsRequirementsMet(LiveOpsSongShuffleEventTemplate template) =>
            requirements.IsRequirementsMet(settings.requirement);

        /// <summary>Finds the run that is on now. The last run may end later than the event.</summary>
        public override bool TryGetUtcStartEndTime(BaseLiveOpsEventTemplate template, DateTime utcOrLocalTimeNow, out DateTime start,
            out DateTime end)
        {
            // This sets start and end to the whole authored run, which is narrowed below.
            if (!base.TryGetUtcStartEndTime(template, utcOrLocalTimeNow, out start, out end)) return false;
            var period = ((LiveOpsSongShuffleEventTemplate)template).repeatDuration;
            // Zero ends here too, which keeps it out of the division below.
            if (period <= shortestRun) return true;
            // Moves the start on by the whole periods that have passed. With a start on Monday at
            // 0:00, a period of one day and a time of Wednesday 15:00, 2.625 is floored to 2, so
            // the run lasts from Wednesday 0:00 to Thursday 0:00.
            start += Math.Floor((utcOrLocalTimeNow - start) / period) * period;
            end = start + period;
            return true;
        }
    }
}
