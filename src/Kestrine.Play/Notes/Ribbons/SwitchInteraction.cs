using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes.Ribbons;

/// <summary>The properties of a switch hold that its visuals use.</summary>
public interface ISwitchHoldInteraction
{
    Interaction Interaction { get; }
    bool IsTouching { get; }
    double TouchSplineTime { get; }
    SwitchHoldSpline InteractionSpline { get; }
}

/// <summary>
/// A hold whose body leads from lane to lane. Its start and its beats are judged by the distance between finger and path, not by time. If
/// the finger leaves the path, the player loses points, but the hold goes on.
/// </summary>
public abstract class SwitchInteraction : HeldInteraction, ISwitchHoldInteraction
{
    /// <summary>
    /// Describes where the lanes light up: with a light of a fixed width, or with one that is stretched from the path to the finger.
    /// Positions are in world units, and the scale is in lane widths.
    /// </summary>
    public readonly record struct FeedbackLaneOffsetData(float FixedWidthPosition, float StretchyPosition, float StretchyScale);

    [Inject] readonly DiInjector injector = null!;

    Vector2 lastTouchScreenPos;
    double lastInputSongTime;
    ScoreType lastScoreType;
    /// <summary>Whether the finger has been on the path. From then on, the body follows the song instead of the finger.</summary>
    bool perfectLockAchieved;

    public Interaction Interaction => this;
    public SwitchHoldSpline InteractionSpline { get; private set; } = null!;
    public RhythmGameSpline Spline => InteractionSpline.Spline!;
    public RhythmGameSpline ReferenceSpline => InteractionSpline.ReferenceSpline!;
    /// <summary>The spline time up to which the finger has followed the path. There, the note's body is bent to the finger.</summary>
    public double TouchSplineTime { get; private set; } = SwitchHoldSpline.NoTouch;
    public double AutoEndTime => Info.EndExecuteTime;
    public override ScoreType ScoreType => lastScoreType;
    public int RawIntermediateBeatsScore => IntermediateBeatsScore;
    public bool SplineIsStatic => gameInteractionData.UseBasicSwitchHoldVisuals;

    /// <summary>The judgement of the finger's distance from the path, when it was last measured.</summary>
    public ScoreType LastScoreType
    {
        get => lastScoreType;
        private set
        {
            lastScoreType = value;
            perfectLockAchieved |= value is ScoreType.A or ScoreType.APLUS;
        }
    }

    /// <summary>
    /// Whether the touch always counts as being on the path. This applies to automatic play, whose fingers have no position on the screen,
    /// and to keys, whose position is always that of their own lane.
    /// </summary>
    bool FollowsByItself => IsCheating || LaneKeys.IsKey(TouchFingerId);

    public int CalculateMaxPossibleIntermediateBeatsScore(int intermediateHoldScore) =>
        intermediateHoldScore * Info.IntermediateBeatTimes.Count;

    public override void Setup(InteractionInfo info)
    {
        base.Setup(info);
        InteractionSpline = injector.CreateInstance<SwitchHoldSpline>();
        InteractionSpline.Setup(this);
    }

    public override void Dispose()
    {
        InteractionSpline?.Cleanup();
        base.Dispose();
    }

    public override void Reset()
    {
        base.Reset();
        TouchSplineTime = SwitchHoldSpline.NoTouch;
        perfectLockAchieved = false;
        InteractionSpline?.ResetActiveSpine();
    }

    /// <summary>Starts the hold as if the touch were exactly in time. Only the distance from the path is judged.</summary>
    public override void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        TouchFingerId = touch.FingerId;
        KeepInput(touch, songTime);
        var scoreType = GetProximity(songTime);
        FollowFinger(touch, songTime);
        LastScoreType = scoreType;
        base.TakeTouch(touch, songTime, songTime);
    }

    public override void OnDragUpdate(TouchInput touch, double songTime)
    {
        if (IsHeldBy(touch.FingerId) || !HasFlick)
        {
            KeepInput(touch, songTime);
            FollowFinger(touch, songTime);
        }
        base.OnDragUpdate(touch, songTime);
    }

    public override void TickVisual(double songTime)
    {
        if (perfectLockAchieved) TouchSplineTime = InteractionSpline.CalculateSplineTimeFromSongTime(songTime);
        if (IsTouching) BendToFinger();
        base.TickVisual(songTime);
    }

    public override int GetLastLaneIndex() => Info.InteractionPoints[^1].Lane - 1;

    /// <summary>
    /// Returns where the lanes light up. The area is one lane wide and centred on the path. If the finger is outside, the area is extended
    /// to the finger.
    /// </summary>
    public FeedbackLaneOffsetData CalculateLaneOffsetAtTime(double songTime)
    {
        float centre = trackSplineBeatmapData.GetLaneCenterOffset(Info.FirstLaneIndex), width = trackSplineBeatmapData.LaneWidth;
        // If the path has no point at this time, x is 0, the middle of the note's lane.
        var x = ReferenceSpline.CreatePositionAtTime(InteractionSpline.CalculateSplineTimeFromSongTime(songTime)).Position.Point.pos.X;
        var path = centre + x;
        var finger = centre
            + (FollowsByItself ? x : InteractionSpline.CalculateSplinePositionFromCameraPosition(new(lastTouchScreenPos, 0), songTime).X);
        float low = Math.Min(finger, path - width / 2), high = Math.Max(finger, path + width / 2);
        return new(path + (finger - path) * 0.25f, (low + high) / 2, (high - low) / width);
    }

    protected void JudgeFinger(double songTime)
    {
        if (IsTouching) LastScoreType = GetProximity(songTime);
    }

    protected override void MissStart(double time)
    {
        base.MissStart(time);
        UpdateIntermediateBeats(time, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateHapticBeats(time);
    }

    protected override void Complete(double songTime)
    {
        base.Complete(songTime);
        BendToFinger();
    }

    protected override void Fail(double time)
    {
        base.Fail(time);
        BendToFinger();
    }

    void BendToFinger()
    {
        if (!SplineIsStatic) InteractionSpline.GenerateActiveSpline(TouchSplineTime);
    }

    protected override void JudgeBeat(double songTime)
    {
        LastScoreType = GetProximity(songTime);
        if (InteractionUtils.VerboseInputLogging)
            Logger.Log(Logger.Start.Write("Score calculated at song time ").Write((float)songTime, 4, 4)
                .Write(" but touch was recorded at song time ").Write((float)lastInputSongTime, 4, 4), "PellamTest");
    }

    ScoreType GetProximity(double songTime) => FollowsByItself ? ScoreType.APLUS
        : InteractionSpline.CalculateProximityscoreFromScreenPosition(songTime, lastTouchScreenPos);

    void KeepInput(TouchInput touch, double songTime)
    {
        lastTouchScreenPos = new(touch.LastPosition.X, touch.LastPosition.Y);
        lastInputSongTime = songTime;
    }

    void FollowFinger(TouchInput touch, double songTime)
    {
        perfectLockAchieved |= FollowsByItself;
        var time = ReferenceSpline.CalculateSplineTimeFromSplinePosition(
            InteractionSpline.CalculateSplinePositionFromCameraPosition(touch.LastPosition, songTime));
        var songSplineTime = InteractionSpline.CalculateSplineTimeFromSongTime(songTime);
        TouchSplineTime = perfectLockAchieved && songSplineTime > 0 ? songSplineTime : time;
    }
}
