/*
 * Classifies notes, chooses the beat types of holds, judges the beats of a hold against the song
 * time, and works out when and how large a note's tile is on the track. The methods here keep no
 * state and work from their arguments. For tiles, the default size comes from the lane width and
 * the travel time, and GetInteractionVisualSizeInformation then cuts it at the borders with the
 * neighbouring notes. Both set the times through SetSpan, which keeps start, end, length and
 * visibility consistent.
 */
namespace Kestrine.Play.Notes;

/// <summary>Functions for all notes: their kinds, the beats during holds, and the size of tiles.</summary>
public static partial class InteractionUtils
{
    /// <summary>
    /// The rules by which TestSongTimeAgainstIntermediateBeat accepts a beat. A value outside the
    /// enum accepts none.
    /// </summary>
    public enum IntermediateBeatScoringMethodType
    {
        IfSongTimeIsAfter, IfSongTimeIsWithinPerfectThreshold, IfSongTimeIsWithinPerfectThresholdOrAfter, GiveAll,
    }

    /// <summary>Returns the kind of a note. Switch holds become normal holds if their feature flag is off.</summary>
    public static GameInteractionType GetInteractionType(InteractionData record, FeatureFlags? featureFlags)
    {
        var hasFlick = record.HasFlick();
        if (record.IsTap()) return hasFlick ? GameInteractionType.Flick : GameInteractionType.Tap;
        if (record.IsSwitchHoldSanitised(featureFlags))
            return hasFlick ? GameInteractionType.SwitchHoldFlick : GameInteractionType.SwitchHold;
        return hasFlick ? GameInteractionType.HoldFlick : GameInteractionType.Hold;
    }

    /// <summary>
    /// Notes with a flick and switch holds are excluded, but a switch hold whose feature flag is
    /// off counts as a Hold and is suitable.
    /// </summary>
    public static bool IsInteractionSuitableForStageMarker(Interaction interaction, FeatureFlags? featureFlags) =>
        GetInteractionType(interaction.Info.Data, featureFlags) is GameInteractionType.Tap or GameInteractionType.Hold;

    /// <summary>
    /// The song's override wins unless it's None. Without a song, the config's default applies.
    /// </summary>
    public static BeatTimeFrequencyType GetBeatmapHoldScoringBeatType(SongTemplate? song, GameConfig gameConfig) =>
        song is { HoldScoringBeatTypeOverride: not BeatTimeFrequencyType.None and var type }
            ? type : gameConfig.TopOfFunnelConfig.DefaultHoldScoringBeatType;

    /// <summary>
    /// Has its own override and default, so the haptics of a hold can follow other beats than its
    /// scoring.
    /// </summary>
    public static BeatTimeFrequencyType GetBeatmapHoldHapticBeatType(SongTemplate? song, GameConfig gameConfig) =>
        song is { HoldHapticTypeOverride: not BeatTimeFrequencyType.None and var type }
            ? type : gameConfig.TopOfFunnelConfig.DefaultHoldHapticBeatType;

    public static bool TimesAreApproximatelyTheSame(double a, double b)
    {
        // The tolerance grows with the values, as the rounding error of floats does: at 100
        // seconds it is 0.0001. The tiny lower bound is there for two zeros, which would otherwise
        // fail the strict comparison 0 < 0.
        var x = (float)a;
        var y = (float)b;
        return MathF.Abs(y - x) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(x), MathF.Abs(y)), 8 * float.Epsilon);
    }

    /// <summary>
    /// The tolerance also lets a time slightly before the reference pass: 99.99995 counts as having
    /// reached 100.
    /// </summary>
    public static bool TimeIsAheadOrTheSame(double time, double reference) =>
        time > reference || TimesAreApproximatelyTheSame(time, reference);

    /// <summary>Whether a hold's beat at <paramref name="beatTime"/> scores if the hold is judged at <paramref name="time"/>.</summary>
    public static bool TestSongTimeAgainstIntermediateBeat(double time, double beatTime, IntermediateBeatScoringMethodType method,
        BeatmapInstance? beatmapInstance, ScoringData scoringData, GameConfig gameConfig) => method switch
        {
            IntermediateBeatScoringMethodType.IfSongTimeIsAfter => TimeIsAheadOrTheSame(time, beatTime),
            IntermediateBeatScoringMethodType.IfSongTimeIsWithinPerfectThreshold =>
                IsWithinPerfectThreshold(time, beatTime, beatmapInstance, scoringData, gameConfig),
            IntermediateBeatScoringMethodType.IfSongTimeIsWithinPerfectThresholdOrAfter =>
                TimeIsAheadOrTheSame(time, beatTime) || IsWithinPerfectThreshold(time, beatTime, beatmapInstance, scoringData, gameConfig),
            _ => method == IntermediateBeatScoringMethodType.GiveAll,
        };

    /// <summary>
    /// The window extends equally to both sides of the beat. With a fraction of 0.5, a modifier of
    /// 1 and a default time of 0.2, it is 0.1 seconds, so a beat at 10 accepts 9.95 but not 10.15.
    /// Without a beatmap instance the modifier is 1.
    /// </summary>
    static bool IsWithinPerfectThreshold(
        double time, double beatTime, BeatmapInstance? beatmapInstance, ScoringData scoringData, GameConfig gameConfig) =>
        Math.Abs(time - beatTime) <= scoringData.GetMaximumFractionOfTargetAreaForDefaultScoreType(ScoreType.A)
            * (beatmapInstance?.GetTapAreaModifier(time) ?? 1) * gameConfig.TopOfFunnelConfig.HitAreaDefaultTime;

    /// <summary>Returns the size that a note's tile has if there are no other notes on its lane.</summary>
    public static InteractionVisualSizeInformation GetInteractionVisualDefaultSizeInformation(
        InteractionInfo info, TrackSplineData trackSplineData, TrackSplineBeatmapData beatmapData)
    {
        var height = beatmapData.LaneWidth * trackSplineData.TrackCreator.InteractionVisualAreaHeightToWidthRatio;
        var toPerfect = beatmapData.DefaultTimeForBeatBetweenVisibleAndPerfect * info.BeatsInHeightModifier;
        // For example, progress from 0.1 to 0.6 in 2 seconds is 0.25 per second. On a spline of
        // length 40 that makes 10 units per second, so a tile of height 5 takes 0.5 seconds to
        // pass.
        var progressPerSecond = (trackSplineData.SplineProgressOfPerfect - trackSplineData.SplineProgressOfVisibleStart) / toPerfect;
        var distancePerSecond = progressPerSecond * trackSplineData.Spline.TotalLength;
        double heightTime = height / distancePerSecond;
        // The player lifts the finger at the end of a hold, so its tile ends exactly there.
        var endsExactly = info.InteractionType is GameInteractionType.Hold or GameInteractionType.SwitchHold;

        InteractionVisualSizeInformation size = new()
        {
            VisualWidthInWorldUnits = beatmapData.LaneWidth,
            VisualHeightInWorldUnits = height,
            TrackSplineProgressPerSecond = progressPerSecond,
            TrackSplineDistancePerSecondWorldUnits = distancePerSecond,
            TimeToTravelFromVisibleToPerfect = toPerfect,
            TimeToTravelFromPerfectToHidden = info.BeatsInHeightModifier * beatmapData.DefaultTimeForBeatBetweenPerfectAndBottomOfScreen,
            TimeForDefaultHeight = heightTime,
        };

        // The tile is centred on the start time. With a height of 0.5 seconds, a Hold from 10 to
        // 12 spans 9.75 to 12, and a HoldFlick with the same times spans 9.75 to 12.25.
        SetSpan(ref size, info.StartExecuteTime - heightTime / 2, info.EndExecuteTime + (endsExactly ? 0 : heightTime / 2));
        return size;
    }

    /// <summary>Returns the actual size of a note's tile, which can be limited by other tiles on the lane.</summary>
    public static InteractionVisualSizeInformation GetInteractionVisualSizeInformation(
        InteractionInfo info, TrackSplineData trackSplineData, TrackSplineBeatmapData beatmapData)
    {
        var size = GetInteractionVisualDefaultSizeInformation(info, trackSplineData, beatmapData);
        // The borders can only shorten the tile: a span of 9.75 to 10.25 with borders at 9.8 and
        // 10.4 becomes 9.8 to 10.25.
        SetSpan(ref size, Math.Max(size.VisualStartTimeInSeconds, info.SquaredBorderWithPreviousBeatOnLane),
            Math.Min(size.VisualEndTimeInSeconds, info.SquaredBorderWithNextBeatOnLane));
        // The default height comes from the lane width even for a long hold, so it is replaced by
        // one that matches the span: 2.25 seconds at 10 units per second are 22.5 units.
        size.VisualHeightInWorldUnits = (float)(size.VisualLengthInSeconds * size.TrackSplineDistancePerSecondWorldUnits);
        return size;
    }

    /// <summary>
    /// The two travel times must already be set in size, since the times of appearing and hiding
    /// are derived from them.
    /// </summary>
    static void SetSpan(ref InteractionVisualSizeInformation size, double start, double end)
    {
        size.VisualStartTimeInSeconds = start;
        size.VisualEndTimeInSeconds = end;
        size.VisualLengthInSeconds = end - start;
        size.TimeWhenVisible = start - size.TimeToTravelFromVisibleToPerfect;
        size.TimeWhenHidden = end + size.TimeToTravelFromPerfectToHidden;
    }
}
