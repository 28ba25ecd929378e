using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes.Ribbons;

/// <summary>A switch hold that ends in a swipe. Lifting the finger without one fails it.</summary>
public sealed class SwitchHoldFlickInteraction : SwitchInteraction
{
    readonly ListenerList<iHoldFlickInteractionHoldFlickFlickHitListener> OnHoldFlickFlickHit = new();
    readonly ListenerList<iHoldFlickInteractionHoldFlickFlickMissListener> OnHoldFlickFlickMiss = new();
    EndFlick flick = null!;
    int flickScore;

    public override int Score => base.Score + flickScore;
    /// <summary>Before multipliers.</summary>
    public int RawFlickScore { get; private set; }
    public FlickDirection FlickDirection => flick.FlickDirection;
    public float FlickAngleInDegrees => flick.FlickAngleInDegrees;
    public double TimeForFlickPerfect => flick.TimeForFlickPerfect;

    public void AddOnHoldFlickFlickHitListener(iHoldFlickInteractionHoldFlickFlickHitListener? listener) =>
        OnHoldFlickFlickHit.Add(listener);
    public void RemoveOnHoldFlickFlickHitListener(iHoldFlickInteractionHoldFlickFlickHitListener? listener) =>
        OnHoldFlickFlickHit.Remove(listener);
    public void AddOnHoldFlickFlickMissListener(iHoldFlickInteractionHoldFlickFlickMissListener? listener) =>
        OnHoldFlickFlickMiss.Add(listener);
    public void RemoveOnHoldFlickFlickMissListener(iHoldFlickInteractionHoldFlickFlickMissListener? listener) =>
        OnHoldFlickFlickMiss.Remove(listener);

    public void SetSwitchHoldFlickStartScore(int score, ScoreType scoreType, int rawScore) => SetStartScore(score, scoreType, rawScore);
    public void SetSwitchHoldFlickFlickScore(int score, int rawScore) => (flickScore, RawFlickScore) = (score, rawScore);

    public bool IsSwipe(Vector3 start, Vector3 end) => flick.IsSwipe(start, end);

    public override void Setup(InteractionInfo info)
    {
        flick = new("SwitchHoldFlick", gameConfig, gameInteractionData, deviceProfile);
        flick.Setup(info, featureFlags);
        base.Setup(info);
    }

    public override void Reset()
    {
        base.Reset();
        flick.InFlickZone = false;
        flickScore = 0;
    }

    public override void CreateVisual()
    {
        base.CreateVisual();
        var visual = BorrowVisual<SwitchHoldFlickInteractionVisual>();
        if (!visual) return;
        if (!visual.IsSetupForInteraction(this)) visual.SetupForSwitchHoldFlickInteraction(this);
        visual.ActivateForHoldInteraction(this);
    }

    public override void TickLogic(double songTime)
    {
        if (LogicComplete) return;
        JudgeFinger(songTime);
        if (HasMissedStart(songTime)) return;
        if (IsTouching || !gameInteractionData.HoldScoreOnlyTickWhenTouchingFix)
            UpdateIntermediateBeats(songTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateHapticBeats(songTime);
        if (!IsTouching) return;

        if (!flick.InFlickZone)
        {
            flick.InFlickZone = songTime >= flick.TimeForFlickHitZoneStart;
            if (!flick.InFlickZone) interactionListener.SwitchHoldFlickTouchingPreFlickUpdate(this, songTime);
            if (!IsTouching) return;
        }
        if (songTime < flick.TimeForFlickHitZoneEnd) return;
        flick.Log(" Failed because passed timeForFlickHitZoneEnd");
        FailFlick(flick.TimeForFlickHitZoneEnd);
    }

    public override void OnTouchEnd(TouchInput touch, double songTime)
    {
        if (!LogicComplete) flick.Log(" OnTouchEnd but we don't actually handle this");
    }

    public override void OnDragUpdate(TouchInput touch, double songTime)
    {
        if (!IsHeldBy(touch.FingerId))
        {
            flick.LogOtherFinger("OnDragUpdate", touch, TouchFingerId);
            return;
        }
        base.OnDragUpdate(touch, songTime);
        if (!LogicComplete && flick.DragUpdated(touch)) CompleteFlick(songTime);
    }

    public override void OnDragEnd(TouchInput touch, double songTime)
    {
        flick.Log(" OnDragEnd");
        if (LogicComplete || !IsHeldBy(touch.FingerId))
        {
            flick.LogOtherFinger("OnDragEnd", touch, TouchFingerId);
            return;
        }
        IsTouching = false;
        if (flick.DragEnded(touch)) CompleteFlick(songTime);
        else FailFlick(songTime);
    }

    public override ScorePoint[] GetScorePoints() =>
        [.. base.GetScorePoints(), new(TimeForFlickPerfect, flickScore, 0, IncrementsStreak: true, HasStar: false)];

    protected override void TouchStarted(TouchInput touch) => flick.TouchStarted(touch);
    protected override void StartComplete(double songTime, ScoreType scoreType) =>
        interactionListener.SwitchHoldFlickStartComplete(this, songTime, scoreType);
    protected override void StartFailed(double timeOfFail) => interactionListener.SwitchHoldFlickStartFailed(this, timeOfFail);
    protected override void ScoringBeatComplete(int beatIndex, double timeOfComplete, ScoreType scoreType) =>
        interactionListener.SwitchHoldFlickIntermediateScoringBeatComplete(this, beatIndex, timeOfComplete, scoreType);
    protected override void IntermediateBeatFailed(int beatIndex, double timeOfFail) =>
        interactionListener.SwitchHoldFlickIntermediateScoringBeatFailed(this, beatIndex, timeOfFail);
    protected override void HapticBeatComplete(int beatIndex, double timeOfComplete) =>
        interactionListener.SwitchHoldFlickHapticBeatComplete(this, beatIndex, timeOfComplete);

    protected override void SwipeItself(double songTime) => CompleteFlick(songTime);

    void CompleteFlick(double songTime)
    {
        interactionListener.SwitchHoldFlickEndFlickComplete(this, songTime);
        foreach (var listener in OnHoldFlickFlickHit) listener.OnHoldFlickFlickHit(songTime);
        LogicComplete = true;
        CollectCollectable(songTime, success: true);
        BendToFinger();
    }

    void FailFlick(double songTime)
    {
        IsTouching = false;
        UpdateIntermediateBeats(songTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateHapticBeats(songTime);
        interactionListener.SwitchHoldFlickEndFlickFailed(this, songTime);
        foreach (var listener in OnHoldFlickFlickMiss) listener.OnHoldFlickFlickMiss(songTime);
        LogicComplete = true;
        BendToFinger();
    }
}
