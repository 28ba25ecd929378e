using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes.Ribbons;

/// <summary>What both kinds of switch holds show of themselves.</summary>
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

    readonly ListenerList<iHoldInteractionHoldStartListener> OnHoldStart = new();
    readonly ListenerList<iHoldInteractionHoldUpdateListener> OnHoldUpdate = new();
    readonly ListenerList<iHoldInteractionHoldIntermediateBeatHitListener> OnHoldIntermediateBeatHit = new();
    readonly ListenerList<iHoldInteractionHoldMissListener> OnHoldMiss = new();
    Vector2 lastTouchScreenPos;
    double lastInputSongTime;
    ScoreType lastScoreType;
    /// <summary>The finger was on the path once; from then on the body follows the song, not the finger.</summary>
    bool perfectLockAchieved;
    int startScore;

    public Interaction Interaction => this;
    public SwitchHoldSpline InteractionSpline { get; private set; } = null!;
    public RhythmGameSpline Spline => InteractionSpline.Spline!;
    public RhythmGameSpline ReferenceSpline => InteractionSpline.ReferenceSpline!;
    /// <summary>The body is bent to here.</summary>
    public double TouchSplineTime { get; private set; } = SwitchHoldSpline.NoTouch;
    public double AutoEndTime => Info.EndExecuteTime;
    public ScoreType HoldStartScoreType { get; private set; }
    public override ScoreType ScoreType => lastScoreType;
    public override int Score => startScore + IntermediateBeatsScore;
    /// <summary>Before multipliers.</summary>
    public int RawStartScore { get; private set; }
    public int RawIntermediateBeatsScore => IntermediateBeatsScore;
    public bool SplineIsStatic => gameInteractionData.UseBasicSwitchHoldVisuals;

    public ScoreType LastScoreType
    {
        get => lastScoreType;
        private set
        {
            lastScoreType = value;
            perfectLockAchieved |= value is ScoreType.A or ScoreType.APLUS;
        }
    }

    protected abstract void StartComplete(double songTime, ScoreType scoreType);
    protected abstract void StartFailed(double timeOfFail);
    protected abstract void ScoringBeatComplete(int beatIndex, double timeOfComplete, ScoreType scoreType);
    protected virtual void TouchStarted(TouchInput touch) { }

    public void AddOnHoldStartListener(iHoldInteractionHoldStartListener? listener) => OnHoldStart.Add(listener);
    public void RemoveOnHoldStartListener(iHoldInteractionHoldStartListener? listener) => OnHoldStart.Remove(listener);
    public void AddOnHoldUpdateListener(iHoldInteractionHoldUpdateListener? listener) => OnHoldUpdate.Add(listener);
    public void RemoveOnHoldUpdateListener(iHoldInteractionHoldUpdateListener? listener) => OnHoldUpdate.Remove(listener);
    public void AddOnHoldIntermediateBeatHitListener(iHoldInteractionHoldIntermediateBeatHitListener? listener) =>
        OnHoldIntermediateBeatHit.Add(listener);
    public void RemoveOnHoldIntermediateBeatHitListener(iHoldInteractionHoldIntermediateBeatHitListener? listener) =>
        OnHoldIntermediateBeatHit.Remove(listener);
    public void AddOnHoldMissListener(iHoldInteractionHoldMissListener? listener) => OnHoldMiss.Add(listener);
    public void RemoveOnHoldMissListener(iHoldInteractionHoldMissListener? listener) => OnHoldMiss.Remove(listener);

    public int CalculateMaxPossibleIntermediateBeatsScore(int intermediateHoldScore) =>
        intermediateHoldScore * Info.IntermediateBeatTimes.Count;

    protected void SetStartScore(int score, ScoreType scoreType, int rawScore) =>
        (startScore, HoldStartScoreType, RawStartScore) = (score, scoreType, rawScore);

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
        startScore = 0;
        InteractionSpline?.ResetActiveSpine();
    }

    public override void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        IsBeingHandled = IsTouching = true;
        TouchFingerId = touch.FingerId;
        KeepInput(touch, songTime);
        var scoreType = GetProximity(songTime);
        FollowFinger(touch, songTime);
        TouchStarted(touch);
        StartComplete(songTime, scoreType);
        HoldStartScoreType = LastScoreType = scoreType;
        foreach (var listener in OnHoldStart) listener.OnHoldStart(songTime, songTime - songTimeOfTouchPoint, scoreType);
        SkipExpiredIntermediateBeats(songTime);
    }

    public override void OnDragUpdate(TouchInput touch, double songTime)
    {
        KeepInput(touch, songTime);
        FollowFinger(touch, songTime);
        foreach (var listener in OnHoldUpdate) listener.OnHoldUpdate(songTime, touch);
    }

    public override void TickVisual(double songTime)
    {
        if (perfectLockAchieved) TouchSplineTime = InteractionSpline.CalculateSplineTimeFromSongTime(songTime);
        if (IsTouching) BendToFinger();
        base.TickVisual(songTime);
    }

    public override int GetLastLaneIndex() => Info.InteractionPoints[^1].Lane - 1;

    public override ScorePoint[] GetScorePoints() => [.. GetStartAndBeatPoints(startScore)];

    /// <summary>A lane's width around the path, stretched to the finger.</summary>
    public FeedbackLaneOffsetData CalculateLaneOffsetAtTime(double songTime)
    {
        float centre = trackSplineBeatmapData.GetLaneCenterOffset(Info.FirstLaneIndex), width = trackSplineBeatmapData.LaneWidth;
        // Without a position the path counts as the middle of its lane.
        var x = ReferenceSpline.CreatePositionAtTime(InteractionSpline.CalculateSplineTimeFromSongTime(songTime)).Position.Point.pos.X;
        var path = centre + x;
        var finger = centre
            + (IsCheating ? x : InteractionSpline.CalculateSplinePositionFromCameraPosition(new(lastTouchScreenPos, 0), songTime).X);
        float low = Math.Min(finger, path - width / 2), high = Math.Max(finger, path + width / 2);
        return new(path + (finger - path) * 0.25f, (low + high) / 2, (high - low) / width);
    }

    protected void JudgeFinger(double songTime)
    {
        if (IsTouching) LastScoreType = GetProximity(songTime);
    }

    protected override void MissStart()
    {
        StartFailed(MissTime);
        UpdateIntermediateBeats(MissTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateHapticBeats(MissTime);
        foreach (var listener in OnHoldMiss) listener.OnHoldMiss(MissTime);
    }

    protected void BendToFinger()
    {
        if (!SplineIsStatic) InteractionSpline.GenerateActiveSpline(TouchSplineTime);
    }

    protected override void IntermediateBeatComplete(int beatIndex, double timeOfComplete, double songTime)
    {
        LastScoreType = GetProximity(songTime);
        if (InteractionUtils.VerboseInputLogging)
            Logger.Log(Logger.Start.Write("Score calculated at song time ").Write((float)songTime, 4, 4)
                .Write(" but touch was recorded at song time ").Write((float)lastInputSongTime, 4, 4), "PellamTest");
        ScoringBeatComplete(beatIndex, timeOfComplete, LastScoreType);
        foreach (var listener in OnHoldIntermediateBeatHit) listener.OnHoldIntermediateBeatHit(timeOfComplete);
    }

    ScoreType GetProximity(double songTime) =>
        IsCheating ? ScoreType.APLUS : InteractionSpline.CalculateProximityscoreFromScreenPosition(songTime, lastTouchScreenPos);

    void KeepInput(TouchInput touch, double songTime)
    {
        lastTouchScreenPos = new(touch.LastPosition.X, touch.LastPosition.Y);
        lastInputSongTime = songTime;
    }

    void FollowFinger(TouchInput touch, double songTime)
    {
        // Nothing can be read from where an automatic finger is.
        perfectLockAchieved |= IsCheating;
        var time = ReferenceSpline.CalculateSplineTimeFromSplinePosition(
            InteractionSpline.CalculateSplinePositionFromCameraPosition(touch.LastPosition, songTime));
        var songSplineTime = InteractionSpline.CalculateSplineTimeFromSongTime(songTime);
        TouchSplineTime = perfectLockAchieved && songSplineTime > 0 ? songSplineTime : time;
    }
}
