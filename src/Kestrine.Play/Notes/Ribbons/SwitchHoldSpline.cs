namespace Kestrine.Play.Notes.Ribbons;

/// <summary>
/// A switch hold's path over the lanes: one version as it was charted, and one as it is drawn, which is bent to the finger. Also judges how
/// close a finger is to the path.
/// </summary>
public sealed partial class SwitchHoldSpline
{
    /// <summary>The spline time that means "no touch". It lies before the whole path.</summary>
    public const double NoTouch = -100;

    /// <summary>If a path moves sideways by at least this distance, in world units, it counts as changing lanes.</summary>
    const float LaneChangeAmountRequiredForFullLaneChangeMode = 0.075f;

    static ReadOnlySpan<float> LaneChangeLookaheadDistances => [-3, -1, -0.5f, 0.5f, 1, 3];

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly RhythmGameSplineSectionPool splineSectionPool = null!;
    [Inject] readonly BeatmapInstance beatmapInstance = null!;
    [Inject] readonly GameInteractionData gameInteractionData = null!;
    [Inject] readonly TrackSplineData trackSplineData = null!;
    [Inject] readonly TrackSplineBeatmapData trackSplineBeatmapData = null!;
    [Inject] readonly ITrackTouchCaster trackView = null!;

    public Interaction Interaction { get; private set; } = null!;
    public InteractionInfo Info => Interaction.Info;
    /// <summary>The path as it is drawn, bent to the finger. Null after <see cref="Cleanup"/>.</summary>
    public RhythmGameSpline? Spline { get; private set; }
    public RhythmGameSpline? ReferenceSpline { get; private set; }

    public void Setup(Interaction interaction)
    {
        Interaction = interaction;
        Spline = new(interaction);
        ReferenceSpline = new(interaction);
        GenerateReferenceSpline();
        splineSectionPool.Replenish();
    }

    public void Cleanup()
    {
        CleanupSpline(Spline);
        CleanupSpline(ReferenceSpline);
        Spline = null;
        ReferenceSpline = null;
    }

    public void ResetActiveSpine() => GenerateActiveSpline(NoTouch);

    public float CalculateSplineTimeFromSongTime(double songTime) => (float)(songTime - Info.StartExecuteTime);

    public double CalculateSplineTimeFromBeat(float beatIndex) => (float)(Info.TimePerBeat * (beatIndex - Info.StartBeatIndex));

    /// <summary>Returns the number of seconds by which the drawn body begins before the note's start.</summary>
    public double GetStartBufferDuration() => Info.StartExecuteTime - Info.VisualSizeInformation.VisualStartTimeInSeconds;

    public float ConvertTimeToDistance(double time) => (float)(time * Info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits);

    public float ConvertDistanceToTime(float distance) => distance / Info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits;

    /// <summary>
    /// Converts a position on the screen to a position on the note's plane. If it isn't on the track, the start of the note is returned.
    /// </summary>
    public Vector2 CalculateSplinePositionFromCameraPosition(Vector3 screenPosition, double songTime)
    {
        var touch = trackView.GetTouchOnTrack(screenPosition);
        if (!touch.OnTrack) return default;

        var start = trackSplineData.CalculatePositionAndOrientOnSpline(
            Interaction.GetSplineProgressForTime(songTime, Info.StartExecuteTime));
        var world = touch.WorldPosition;
        if (gameInteractionData.SwitchHoldLaneClampType == SwitchHoldLaneClampType.LockedToTrack)
            world.X = Math.Clamp(
                world.X, trackSplineBeatmapData.GetLaneCenterOffset(0),
                trackSplineBeatmapData.GetLaneCenterOffset(trackSplineBeatmapData.NumLanes - 1));

        var offset = world - start.position;
        offset.X -= trackSplineBeatmapData.GetLaneCenterOffset(Info.FirstLaneIndex);
        var rotation = Angles.Look(-start.direction, start.normal);
        return new(
            Vector3.Dot(offset, Vector3.Transform(Vector3.UnitX, rotation)),
            Vector3.Dot(offset, Vector3.Transform(Vector3.UnitZ, rotation)));
    }

    public ScoreType CalculateProximityscoreFromScreenPosition(double songTime, Vector2 screenPosition)
    {
        var finger = CalculateSplinePositionFromCameraPosition(new(screenPosition, 0), songTime).X;
        var perfect = ReferenceSpline!.CreatePositionAtTime(CalculateSplineTimeFromSongTime(songTime));
        if (perfect.IsError) return ScoreType.C;
        return CalculateProximityScoreFromDistance(
            MathF.Abs(finger - perfect.Position.Point.pos.X), CalculateLaneChangeLerp(perfect.Position));
    }

    /// <summary>Returns 1 if the path changes lanes near this position, 0 if it is straight there, or a value in between.</summary>
    public float CalculateLaneChangeLerp(RhythmGameSplinePosition perfectPosition)
    {
        float largest = 0;
        foreach (var distance in LaneChangeLookaheadDistances)
        {
            var moved = ReferenceSpline!.MoveUpOrDownSplineByDistance(perfectPosition, distance).Position;
            largest = Math.Max(largest, MathF.Abs(perfectPosition.Point.pos.X - moved.Point.pos.X));
            if (largest > LaneChangeAmountRequiredForFullLaneChangeMode) return 1;
        }
        return largest / LaneChangeAmountRequiredForFullLaneChangeMode;
    }

    public ScoreType CalculateProximityScoreFromDistance(float distance, float laneChangeLerp) =>
        distance < GetThreshold(ScoreType.APLUS, laneChangeLerp) ? ScoreType.APLUS
        : distance < GetThreshold(ScoreType.A, laneChangeLerp) ? ScoreType.A
        : distance < GetThreshold(ScoreType.B, laneChangeLerp) ? ScoreType.B
        : ScoreType.C;

    float GetThreshold(ScoreType scoreType, float laneChangeLerp) =>
        GetSwitchHoldProximityMultiplierForScoreType(scoreType, laneChangeLerp) * trackSplineBeatmapData.TileWidth * 0.5f;

    /// <summary>
    /// Returns the largest distance between finger and path for this judgement. It is measured in half widths of the note's body.
    /// </summary>
    public float GetSwitchHoldProximityMultiplierForScoreType(ScoreType scoreType, float laneChangeLerp)
    {
        var config = gameConfig.TopOfFunnelConfig;
        var straights = config.SwitchHoldScoreInteractionDistanceMultipliersStraight;
        FloatForScoreType? straight = Find(straights, scoreType), laneChange = Find(
            config.SwitchHoldScoreInteractionDistanceMultipliersLaneChange, scoreType);
        return straight != null && laneChange != null
            ? float.Lerp(straight.Value, laneChange.Value, Math.Clamp(laneChangeLerp, 0, 1))
            : Find(straights, ScoreType.C)?.Value ?? 100;
    }

    static FloatForScoreType? Find(FloatForScoreType[] entries, ScoreType scoreType)
    {
        foreach (var entry in entries)
            if (entry.ScoreType == scoreType) return entry;
        return null;
    }
}
