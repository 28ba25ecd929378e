using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes.Ribbons;

/// <summary>What the visuals need to know of a switch hold.</summary>
public interface ISwitchHoldInteraction
{
    Interaction Interaction { get; }
    bool IsTouching { get; }
    double TouchSplineTime { get; }
    SwitchHoldSpline InteractionSpline { get; }
}

/// <summary>
/// A hold whose body runs from lane to lane. Start and beats are judged by how near the finger is to the path, not by time; straying
/// costs points but doesn't end it.
/// </summary>
public abstract class SwitchInteraction : HeldInteraction, ISwitchHoldInteraction
{
    /// <summary>Where the lanes light up under the finger. Positions in world units, the scale in lane widths.</summary>
    public readonly record struct FeedbackLaneOffsetData(float FixedWidthPosition, float StretchyPosition, float StretchyScale);

    [Inject] readonly DiInjector injector = null!;

    Vector2 lastTouchScreenPos;
    double lastInputSongTime;
    ScoreType lastScoreType;
    /// <summary>The finger was on the path once; from then on the body follows the song, not the finger.</summary>
    bool perfectLockAchieved;

    public Interaction Interaction => this;
    public SwitchHoldSpline InteractionSpline { get; private set; } = null!;
    public RhythmGameSpline Spline => InteractionSpline.Spline!;
    public RhythmGameSpline ReferenceSpline => InteractionSpline.ReferenceSpline!;
    /// <summary>The spline time at which the body is bent to the finger.</summary>
    public double TouchSplineTime { get; private set; } = SwitchHoldSpline.NoTouch;
    public double AutoEndTime => Info.EndExecuteTime;
    public override ScoreType ScoreType => lastScoreType;
    public int RawIntermediateBeatsScore => IntermediateBeatsScore;
    public bool SplineIsStatic => gameInteractionData.UseBasicSwitchHoldVisuals;

    /// <summary>How near to the path the finger was when it was last judged.</summary>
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
    /// Whether the touch follows the path by itself: an automatic finger has no position on the screen, and a key only one on its own lane.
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

    /// <summary>Ignores how late the touch is, since the path runs with the song.</summary>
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

    /// <summary>Returns where the lanes light up: a lane's width around the path, stretched to the finger.</summary>
    public FeedbackLaneOffsetData CalculateLaneOffsetAtTime(double songTime)
    {
        float centre = trackSplineBeatmapData.GetLaneCenterOffset(Info.FirstLaneIndex), width = trackSplineBeatmapData.LaneWidth;
        // Without a position the path counts as the middle of its lane.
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
