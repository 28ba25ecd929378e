namespace Kestrine.Play.Notes.Ribbons;

/// <summary>
/// A switch hold's path over the lanes, as charted, and once more as it is drawn: bent to where the finger is. It also tells how near
/// a finger is to it.
/// </summary>
public sealed partial class SwitchHoldSpline
{
    /// <summary>Stands for no touch: the whole path lies ahead.</summary>
    public const double NoTouch = -100;

    /// <summary>A path that moves sideways by this much, in world units, counts as changing lanes.</summary>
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
    /// <summary>The path as it is drawn, bent to the finger. Null after the clean-up.</summary>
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
        Spline = ReferenceSpline = null;
    }

    public void ResetActiveSpine() => GenerateActiveSpline(NoTouch);

    public float CalculateSplineTimeFromSongTime(double songTime) => (float)(songTime - Info.StartExecuteTime);

    public double CalculateSplineTimeFromBeat(float beatIndex) => (float)(Info.TimePerBeat * (beatIndex - Info.StartBeatIndex));

    /// <summary>How long the drawn head runs before the note's start.</summary>
    public double GetStartBufferDuration() => Info.StartExecuteTime - Info.VisualSizeInformation.VisualStartTimeInSeconds;

    public float ConvertTimeToDistance(double time) => (float)(time * Info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits);

    public float ConvertDistanceToTime(float distance) => distance / Info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits;

    /// <summary>
    /// Converts a screen position to one on the note's path. A position beside the track counts as the middle of the note's own lane.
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

    /// <summary>1 where the path changes lanes near this position, 0 where it runs straight.</summary>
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

    /// <summary>The distance from the path within which a finger gets this judgement, in half widths of a note's body.</summary>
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
