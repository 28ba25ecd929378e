namespace Kestrine.Play.Notes;

/// <summary>A touch takes it, and a swipe in its direction completes it.</summary>
public sealed class FlickInteraction : Interaction
{
    readonly ListenerList<iFlickInteractionFlickTouchDownListener> OnFlickTouchDown = new();
    readonly ListenerList<iFlickInteractionFlickHit> OnFlickHit = new();
    readonly ListenerList<iFlickInteractionFlickMiss> OnFlickMiss = new();
    FlickData flickData;
    int score;
    ScoreType scoreType;

    public override int Score => score;
    public override ScoreType ScoreType => scoreType;
    /// <summary>Before multipliers.</summary>
    public int RawFlickScore { get; private set; }
    public double TimeForPerfect => Info.StartExecuteTime;
    public int TouchFingerId { get; private set; }
    public FlickDirection FlickDirection => flickData.FlickDirection;
    public float FlickAngleInDegrees => flickData.AngleInDegrees;

    public void AddOnFlickTouchDownListener(iFlickInteractionFlickTouchDownListener? listener) => OnFlickTouchDown.Add(listener);
    public void RemoveOnFlickTouchDownListener(iFlickInteractionFlickTouchDownListener? listener) => OnFlickTouchDown.Remove(listener);
    public void AddOnFlickHitListener(iFlickInteractionFlickHit? listener) => OnFlickHit.Add(listener);
    public void RemoveOnFlickHitListener(iFlickInteractionFlickHit? listener) => OnFlickHit.Remove(listener);
    public void AddOnFlickMissListener(iFlickInteractionFlickMiss? listener) => OnFlickMiss.Add(listener);
    public void RemoveOnFlickMissListener(iFlickInteractionFlickMiss? listener) => OnFlickMiss.Remove(listener);

    public void SetFlickScore(int score, ScoreType scoreType, int rawScore) =>
        (this.score, this.scoreType, RawFlickScore) = (score, scoreType, rawScore);

    public bool IsSwipe(Vector3 start, Vector3 end) =>
        InteractionUtils.DidFlickHappen(start, end, flickData, deviceProfile.Dpi, gameConfig);

    public override void Setup(InteractionInfo info)
    {
        base.Setup(info);
        flickData = InteractionUtils.CalculateFlickData(info.Data.GetSanitisedFlickDirection(featureFlags), gameConfig);
    }

    public override void Reset()
    {
        base.Reset();
        score = 0;
    }

    public override void CreateVisual()
    {
        base.CreateVisual();
        var visual = BorrowVisual<FlickInteractionVisual>();
        if (!visual) return;
        if (!visual.IsSetupForInteraction(this)) visual.SetupForFlickInteraction(this);
        visual.ActivateForFlickInteraction(this);
    }

    /// <summary>Also ends a flick that was touched but never swiped.</summary>
    public override void TickLogic(double songTime)
    {
        if (LogicComplete || songTime <= MissTime) return;
        interactionListener.FlickFailedWithoutInteraction(this, TimeOfFailure);
        TellMiss();
    }

    public override bool IsInterestedInTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint) => true;

    public override bool OnTouchStart(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        if (LogicComplete) return false;
        TakeTouch(touch, songTime, songTimeOfTouchPoint);
        return true;
    }

    public override void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        TouchFingerId = touch.FingerId;
        interactionListener.FlickStart(this, songTime);
        IsBeingHandled = true;
        foreach (var listener in OnFlickTouchDown) listener.OnFlickTouchDown(songTime);
    }

    public override void OnDragUpdate(TouchInput touch, double songTime)
    {
        if (IsOwn(touch) && IsSwipe(touch)) Complete(songTime);
    }

    public override void OnDragEnd(TouchInput touch, double songTime)
    {
        if (!IsOwn(touch)) return;
        if (IsSwipe(touch))
        {
            Complete(songTime);
            return;
        }
        interactionListener.FlickFailed(this, TimeOfFailure);
        TellMiss();
    }

    public override bool ShouldClaimTouchOnDragStart(TouchInput touch, double songTime) => IsSwipe(touch);
    public override bool ShouldClaimTouchOnDragUpdate(TouchInput touch, double songTime) => IsSwipe(touch);
    public override bool ShouldClaimTouchOnDragEnd(TouchInput touch, double songTime) => IsSwipe(touch);

    public override ScorePoint[] GetScorePoints() => [new(TimeForPerfect, score, 0, IncrementsStreak: true, IsCheckpoint)];

    public override bool IsCheating => IsBeingHandled && TouchFingerId == GetCheatFingerId();
    protected override void SwipeItself(double songTime) => Complete(songTime);

    double TimeOfFailure => TimeForPerfect + Info.HalfTimeForScoring;

    bool IsOwn(TouchInput touch) => IsBeingHandled && !LogicComplete && touch.FingerId == TouchFingerId;

    bool IsSwipe(TouchInput touch) => IsSwipe(touch.StartPosition, touch.LastPosition);

    void Complete(double songTime)
    {
        interactionListener.FlickComplete(this, songTime);
        foreach (var listener in OnFlickHit) listener.OnFlickHit(songTime, scoreType);
        CollectCollectable(songTime, success: true);
        LogicComplete = true;
    }

    void TellMiss()
    {
        foreach (var listener in OnFlickMiss) listener.OnFlickMiss(TimeOfFailure);
        LogicComplete = true;
    }
}
