using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes.Ribbons;

/// <summary>A switch hold that ends when the finger lifts, or at its end time.</summary>
public sealed class SwitchHoldInteraction : SwitchInteraction
{
    readonly ListenerList<iHoldInteractionHoldStopListener> OnHoldStop = new();

    public void AddOnHoldStopListener(iHoldInteractionHoldStopListener? listener) => OnHoldStop.Add(listener);
    public void RemoveOnHoldStopListener(iHoldInteractionHoldStopListener? listener) => OnHoldStop.Remove(listener);

    public void SetHoldStartScore(int score, ScoreType scoreType, int rawScore) => SetStartScore(score, scoreType, rawScore);

    public override void CreateVisual()
    {
        base.CreateVisual();
        var visual = BorrowVisual<SwitchHoldInteractionVisual>();
        if (!visual) return;
        if (!visual.IsSetupForInteraction(this)) visual.SetupForSwitchHoldInteraction(this);
        visual.ActivateForHoldInteraction(this);
    }

    public override void TickLogic(double songTime)
    {
        if (LogicComplete) return;
        JudgeFinger(songTime);
        if (HasMissedStart(songTime)) return;
        UpdateIntermediateBeats(songTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateHapticBeats(songTime);
        if (!IsTouching) return;
        interactionListener.SwitchHoldUpdate(this, songTime);
        if (songTime >= AutoEndTime) HandleTouchEnd(songTime, forceEnd: true);
    }

    public override void OnTouchEnd(TouchInput touch, double songTime)
    {
        if (!LogicComplete) HandleTouchEnd(songTime, forceEnd: false);
    }

    protected override void StartComplete(double songTime, ScoreType scoreType) =>
        interactionListener.SwitchHoldStartComplete(this, songTime, scoreType);
    protected override void StartFailed(double timeOfFail) => interactionListener.SwitchHoldStartFailed(this, timeOfFail);
    protected override void ScoringBeatComplete(int beatIndex, double timeOfComplete, ScoreType scoreType) =>
        interactionListener.SwitchHoldIntermediateScoringBeatComplete(this, beatIndex, timeOfComplete, scoreType);
    protected override void IntermediateBeatFailed(int beatIndex, double timeOfFail) =>
        interactionListener.SwitchHoldIntermediateScoringBeatFailed(this, beatIndex, timeOfFail);
    protected override void HapticBeatComplete(int beatIndex, double timeOfComplete) =>
        interactionListener.SwitchHoldHapticBeatComplete(this, beatIndex, timeOfComplete);

    void HandleTouchEnd(double songTime, bool forceEnd)
    {
        if (!IsTouching) return;
        Logger.LogCh("Input", "Triggering Touch End");
        UpdateIntermediateBeats(songTime, GetMethodForEnd(forceEnd));
        UpdateHapticBeats(songTime);
        IsTouching = false;
        interactionListener.SwitchHoldEndComplete(this, songTime);
        CollectCollectable(songTime, success: true);
        LogicComplete = true;
        foreach (var listener in OnHoldStop) listener.OnHoldStop(songTime);
        BendToFinger();
    }
}
