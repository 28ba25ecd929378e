/*
 * Combines a track's shape with a beatmap to work out lane positions, note travel times and the
 * extent of the overlay around the perfect line. PopulateTrackSplineBeatmapData has to run first,
 * and again when the track or beatmap changes, because the other methods read the lane fractions
 * and the track that it stores. Lane offsets are measured sideways from the track's centre,
 * negative to the left, and scale with the track's full width.
 */
using static Kestrine.Play.Lanes.TrackSpline;

namespace Kestrine.Play.Lanes;

/// <summary>The data that depends on both the track and the beatmap: the lanes, and how long a note travels.</summary>
public sealed class TrackSplineBeatmapData
{
    const int MIN_NUM_LANES = 3;
    const float DefaultGradientSize = 1.4f;

    /// <summary>A note's width as a fraction of its lane's width.</summary>
    const float TileWidthFraction = 0.9f;

    [Inject(Optional = true)] readonly GameConfig? gameConfig = null;

    /// <summary>
    /// One entry per lane from left to right, symmetrical about 0.
    /// </summary>
    readonly List<float> laneCenterOffsetWidthMultipliers = [];
    TrackSplineData trackSplineData = null!;

    /// <summary>Seconds from the moment when a note becomes visible until it reaches the perfect line.</summary>
    public float DefaultTimeForBeatBetweenVisibleAndPerfect { get; private set; }
    public float DefaultTimeForBeatBetweenPerfectAndBottomOfScreen { get; private set; }
    public int NumLanes { get; private set; }
    public float LaneWidth { get; private set; }
    public float TileWidth => LaneWidth * TileWidthFraction;
    /// <summary>
    /// The overlay starts on the near side of the perfect line, so its start has a greater progress
    /// than its end.
    /// </summary>
    public float SplineProgressForOverlayStart { get; private set; }
    public float SplineProgressForOverlayEnd { get; private set; }
    public float DefaultTimeBetweenPerfectAndSplineProgressForOverlayStart { get; private set; }
    public float DefaultTimeBetweenPerfectAndSplineProgressForOverlayEnd { get; private set; }

    public void PopulateTrackSplineBeatmapData(TrackSplineData trackSplineData, BeatmapInstance beatmapInstance)
    {
        this.trackSplineData = trackSplineData;
        // A beatmap with fewer lanes is still laid out on three.
        NumLanes = Math.Max(MIN_NUM_LANES, beatmapInstance.NumLanes);

        var creator = trackSplineData.TrackCreator;
        var progressToPerfect = trackSplineData.SplineProgressOfPerfect - trackSplineData.SplineProgressOfVisibleStart;
        // The creator gives the time in seconds, in beats or as a speed. For example, 0.8 of a
        // track 20 units long is 16 units, which takes 2 seconds at speed 8. An unknown type keeps
        // the previous value.
        DefaultTimeForBeatBetweenVisibleAndPerfect = creator.TimingType switch
        {
            TrackGenerationTimingType.TimeForTravel => creator.TimeForInteractionToTravelFromVisibleToPerfect,
            TrackGenerationTimingType.BeatsPerHeight => creator.NumberOfBeatsBetweenVisibleAndPerfect * beatmapInstance.BeatIndexToSeconds,
            TrackGenerationTimingType.SpeedForTravel => progressToPerfect * trackSplineData.Spline.TotalLength / creator.SpeedOfMovement,
            _ => DefaultTimeForBeatBetweenVisibleAndPerfect,
        };
        // Notes keep the same speed after the perfect line. If 0.8 of the progress takes 2
        // seconds, the speed is 0.4 per second, and a remaining 0.1 takes 0.25 seconds.
        var progressPerSecond = progressToPerfect / DefaultTimeForBeatBetweenVisibleAndPerfect;
        DefaultTimeForBeatBetweenPerfectAndBottomOfScreen =
            (trackSplineData.SplineProgressOfVisibleEnd - trackSplineData.SplineProgressOfPerfect) / progressPerSecond;

        laneCenterOffsetWidthMultipliers.Clear();
        // Four lanes give -0.375, -0.125, 0.125 and 0.375. The divisor is a float, since integer
        // division would lose the fractions.
        for (var i = 0; i < NumLanes; i++) laneCenterOffsetWidthMultipliers.Add((2 * i + 1 - NumLanes) / (2f * NumLanes));
        LaneWidth = trackSplineData.fullTrackWidth / NumLanes;

        // Zero means that no tweak is set, so the default size applies, as it does without a
        // config.
        var size = gameConfig?.FtueConfig.gameplayGradientSizeTweak ?? 0;
        // Half the overlay's height, turned from world units into progress. With size 1.4, lane
        // width 2 and ratio 1 it is 1.4 units, or 0.07 on a track 20 units long.
        var half = (size == 0 ? DefaultGradientSize : size) * LaneWidth * creator.InteractionVisualAreaHeightToWidthRatio * 0.5f
            / trackSplineData.Spline.LengthPerSplineProgress;
        SplineProgressForOverlayStart = trackSplineData.SplineProgressOfPerfect + half;
        SplineProgressForOverlayEnd = trackSplineData.SplineProgressOfPerfect - half;
        DefaultTimeBetweenPerfectAndSplineProgressForOverlayStart = half / progressPerSecond;
        DefaultTimeBetweenPerfectAndSplineProgressForOverlayEnd = half / progressPerSecond;
    }

    /// <summary>Returns the distance between a lane's centre and the track's centre, as a fraction of the track's width.</summary>
    public float GetTrackWidthMultiplierForLaneCenter(int laneIndex) => laneCenterOffsetWidthMultipliers[laneIndex];

    /// <summary>
    /// In world units: the first of four lanes on a track 8 wide is at -0.375 * 8 = -3.
    /// </summary>
    public float GetLaneCenterOffset(int laneIndex) => GetTrackWidthMultiplierForLaneCenter(laneIndex) * trackSplineData.fullTrackWidth;

    public Vector3 GetInteractionPointOnLane(TrackSplinePoint point, int laneIndex) =>
        point.position + point.side * GetLaneCenterOffset(laneIndex);

    /// <summary>Returns the nearest lane. If two lanes are equally near, the left one is returned.</summary>
    public int GetLaneIndexFromOffset(float offset)
    {
        // Stays -1 only if no lane is found, as before the data is populated. An offset beyond the
        // track's edge gives the outermost lane.
        var nearest = -1;
        var smallest = float.MaxValue;
        for (var i = 0; i < laneCenterOffsetWidthMultipliers.Count; i++)
        {
            var distance = MathF.Abs(offset - GetLaneCenterOffset(i));
            if (distance < smallest)
            {
                nearest = i;
                smallest = distance;
            }
        }
        return nearest;
    }
}
