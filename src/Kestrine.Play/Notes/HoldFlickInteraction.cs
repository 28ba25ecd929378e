using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes;

/// <summary>A hold that ends in a swipe.</summary>
public sealed class HoldFlickInteraction : HeldInteraction
{
    readonly ListenerList<iHoldFlickInteractionHoldFlickStartListener> OnHoldFlickStart = new();
    readonly ListenerList<iHoldFlickInteractionHoldFlickStartMissListener> OnHoldFlickStartMiss = new();
    readonly ListenerList<iHoldFlickInteractionHoldFlickIntermediateBeatHitListener> OnHoldFlickIntermediateBeatHit = new();
    readonly ListenerList<iHoldFlickInteractionHoldFlickFlickAreaStartListener> OnHoldFlickFlickAreaStart = new();
    readonly ListenerList<iHoldFlickInteractionHoldFlickFlickHitListener> OnHoldFlickFlickHit = new();
    readonly ListenerList<iHoldFlickInteractionHoldFlickFlickMissListener> OnHoldFlickFlickMiss = new();
    EndFlick flick = null!;
    int holdFlickStartScore, holdFlickFlickScore;
    ScoreType holdFlickStartScoreType;

    public override int Score => holdFlickStartScore + holdFlickFlickScore + IntermediateBeatsScore;
    public override ScoreType ScoreType => holdFlickStartScoreType;
    public FlickDirection FlickDirection => flick.FlickDirection;
    public float FlickAngleInDegrees => flick.FlickAngleInDegrees;
    public double TimeForFlickPerfect => flick.TimeForFlickPerfect;

    public void AddOnHoldFlickStartListener(iHoldFlickInteractionHoldFlickStartListener? listener) => OnHoldFlickStart.Add(listener);
    public void RemoveOnHoldFlickStartListener(iHoldFlickInteractionHoldFlickStartListener? listener) => OnHoldFlickStart.Remove(listener);
    public void AddOnHoldFlickStartMissListener(iHoldFlickInteractionHoldFlickStartMissListener? listener) =>
        OnHoldFlickStartMiss.Add(listener);
    public void RemoveOnHoldFlickStartMissListener(iHoldFlickInteractionHoldFlickStartMissListener? listener) =>
        OnHoldFlickStartMiss.Remove(listener);
    public void AddOnHoldFlickIntermediateBeatHitListener(iHoldFlickInteractionHoldFlickIntermediateBeatHitListener? listener) =>
        OnHoldFlickIntermediateBeatHit.Add(listener);
    public void RemoveOnHoldFlickIntermediateBeatHitListener(iHoldFlickInteractionHoldFlickIntermediateBeatHitListener? listener) =>
        OnHoldFlickIntermediateBeatHit.Remove(listener);
    public void AddOnHoldFlickFlickAreaStartListener(iHoldFlickInteractionHoldFlickFlickAreaStartListener? listener) =>
        OnHoldFlickFlickAreaStart.Add(listener);
    public void RemoveOnHoldFlickFlickAreaStartListener(iHoldFlickInteractionHoldFlickFlickAreaStartListener? listener) =>
        OnHoldFlickFlickAreaStart.Remove(listener);
    public void AddOnHoldFlickFlickHitListener(iHoldFlickInteractionHoldFlickFlickHitListener? listener) =>
        OnHoldFlickFlickHit.Add(listener);
    public void RemoveOnHoldFlickFlickHitListener(iHoldFlickInteractionHoldFlickFlickHitListener? listener) =>
        OnHoldFlickFlickHit.Remove(listener);
    public void AddOnHoldFlickFlickMissListener(iHoldFlickInteractionHoldFlickFlickMissListener? listener) =>
        OnHoldFlickFlickMiss.Add(listener);
    public void RemoveOnHoldFlickFlickMissListener(iHoldFlickInteractionHoldFlickFlickMissListener? listener) =>
        OnHoldFlickFlickMiss.Remove(listener);

    public void SetHoldFlickStartScore(int score, ScoreType scoreType) =>
        (holdFlickStartScore, holdFlickStartScoreType) = (score, scoreType);
    public void SetHoldFlickFlickScore(int score) => holdFlickFlickScore = score;

    public bool IsSwipe(Vector3 start, Vector3 end) => flick.IsSwipe(start, end);

    public override void Setup(InteractionInfo info)
    {
        flick = new("HoldFlick", gameConfig, gameInteractionData, deviceProfile);
        flick.Setup(info, featureFlags);
        base.Setup(info);
    }

    public override void Reset()
    {
        base.Reset();
        flick.InFlickZone = false;
        holdFlickStartScore = holdFlickFlickScore = 0;
    }

    public override void CreateVisual()
    {
        base.CreateVisual();
        var visual = BorrowVisual<HoldFlickInteractionVisual>();
        if (!visual) return;
        if (!visual.IsSetupForInteraction(this)) visual.SetupForHoldFlickInteraction(this);
        visual.ActivateForHoldFlickInteraction(this);
    }

    public override void TickLogic(double songTime)
    {
        if (!IsStillOpen(songTime)) return;
        UpdateHapticBeats(songTime - HoldStartOffsetFromPerfect);
        if (!IsTouching) return;

        if (!flick.InFlickZone && songTime >= flick.TimeForFlickHitZoneStart)
        {
            flick.InFlickZone = true;
            foreach (var listener in OnHoldFlickFlickAreaStart) listener.OnHoldFlickFlickAreaStart(songTime);
            if (!IsTouching) return;
        }
        if (songTime < flick.TimeForFlickHitZoneEnd) return;
        flick.Log(" Failed because passed timeForFlickHitZoneEnd");
        FailFlick(flick.TimeForFlickHitZoneEnd);
    }

    public override void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        var offset = songTime - songTimeOfTouchPoint;
        if (!gameInteractionData.HoldSwipeBugFix) flick.MoveWindow(Info, offset);
        IsBeingHandled = IsTouching = true;
        TouchFingerId = touch.FingerId;
        flick.TouchStarted(touch);
        interactionListener.HoldFlickStartComplete(this, songTime);
        foreach (var listener in OnHoldFlickStart) listener.OnHoldFlickStart(songTime, offset, holdFlickStartScoreType);
        HoldStartOffsetFromPerfect = SnapStartToPerfect ? offset : 0;
        SkipExpiredIntermediateBeats(songTime);
    }

    /// <summary>The end of the drag decides.</summary>
    public override void OnTouchEnd(TouchInput touch, double songTime) => flick.Log(" OnTouchEnd but we don't actually handle this");

    public override void OnDragUpdate(TouchInput touch, double songTime)
    {
        if (LogicComplete) return;
        if (!IsHeldBy(touch.FingerId)) flick.LogOtherFinger("OnDragUpdate", touch, TouchFingerId);
        else if (flick.DragUpdated(touch)) CompleteFlick(songTime);
    }

    public override void OnDragEnd(TouchInput touch, double songTime)
    {
        flick.Log(" OnDragEnd");
        if (LogicComplete || !IsHeldBy(touch.FingerId)) flick.LogOtherFinger("OnDragEnd", touch, TouchFingerId);
        else if (flick.DragEnded(touch)) CompleteFlick(songTime);
        else FailFlick(songTime);
    }

    public override ScorePoint[] GetScorePoints() =>
        [.. GetStartAndBeatPoints(holdFlickStartScore),
            new(TimeForFlickPerfect, holdFlickFlickScore, 0, IncrementsStreak: true, HasStar: false)];

    protected override void IntermediateBeatComplete(int beatIndex, double timeOfComplete, double songTime)
    {
        interactionListener.HoldFlickIntermediateScoringBeatComplete(this, beatIndex, timeOfComplete);
        foreach (var listener in OnHoldFlickIntermediateBeatHit) listener.OnHoldFlickIntermediateBeatHit(timeOfComplete);
    }

    protected override void IntermediateBeatFailed(int beatIndex, double timeOfFail) =>
        interactionListener.HoldFlickIntermediateScoringBeatFailed(this, beatIndex, timeOfFail);

    protected override void HapticBeatComplete(int beatIndex, double timeOfComplete) =>
        interactionListener.HoldFlickHapticBeatComplete(this, beatIndex, timeOfComplete);

    protected override void SwipeItself(double songTime) => CompleteFlick(songTime);

    void CompleteFlick(double songTime)
    {
        interactionListener.HoldFlickEndFlickComplete(this, songTime);
        foreach (var listener in OnHoldFlickFlickHit) listener.OnHoldFlickFlickHit(songTime);
        LogicComplete = true;
        CollectCollectable(songTime, success: true);
    }

    void FailFlick(double songTime)
    {
        IsTouching = false;
        UpdateIntermediateBeats(songTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateHapticBeats(songTime - HoldStartOffsetFromPerfect);
        interactionListener.HoldFlickEndFlickFailed(this, songTime);
        foreach (var listener in OnHoldFlickFlickMiss) listener.OnHoldFlickFlickMiss(songTime);
        LogicComplete = true;
    }

    protected override void MissStart()
    {
        foreach (var listener in OnHoldFlickStartMiss) listener.OnHoldFlickStartMiss(MissTime);
        interactionListener.HoldFlickFailedWithoutInteraction(this, flick.TimeForFlickHitZoneEnd);
    }
}
