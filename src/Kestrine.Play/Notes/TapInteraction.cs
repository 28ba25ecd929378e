namespace Kestrine.Play.Notes;

/// <summary>Done as soon as a touch takes it.</summary>
public sealed class TapInteraction : Interaction
{
    readonly ListenerList<iTapInteractionTapHitListener> OnTapHit = new();
    readonly ListenerList<iTapInteractionTapMissListener> OnTapMissed = new();
    int score;
    ScoreType scoreType;

    public override int Score => score;
    public override ScoreType ScoreType => scoreType;
    public double TimeForPerfect => Info.StartExecuteTime;
    /// <summary>How old the touch was when it arrived.</summary>
    public double LastTouchSystemDelta { get; private set; }

    public void AddOnTapHitListener(iTapInteractionTapHitListener? listener) => OnTapHit.Add(listener);
    public void RemoveOnTapHitListener(iTapInteractionTapHitListener? listener) => OnTapHit.Remove(listener);
    public void AddOnTapMissedListener(iTapInteractionTapMissListener? listener) => OnTapMissed.Add(listener);
    public void RemoveOnTapMissedListener(iTapInteractionTapMissListener? listener) => OnTapMissed.Remove(listener);

    public void SetTapScore(int score, ScoreType scoreType) => (this.score, this.scoreType) = (score, scoreType);

    public override void Reset()
    {
        base.Reset();
        score = 0;
    }

    public override void CreateVisual()
    {
        base.CreateVisual();
        var visual = BorrowVisual<TapInteractionVisual>();
        if (!visual) return;
        if (!visual.IsSetupForInteraction(this)) visual.SetupForTapInteraction(this);
        visual.ActivateForTapInteraction(this);
    }

    public override void TickLogic(double songTime)
    {
        if (LogicComplete || songTime <= MissTime) return;
        interactionListener.TapFailed(this, MissTime);
        foreach (var listener in OnTapMissed) listener.OnTapMiss(MissTime);
        LogicComplete = true;
    }

    public override bool OnTouchStart(TouchInput? touch, double songTime, double songTimeOfTouchPoint)
    {
        if (LogicComplete) return false;
        LastTouchSystemDelta = touch?.LastSystemTimeDelta ?? 0;
        TakeTouch(touch, songTime, songTimeOfTouchPoint);
        return true;
    }

    public override void TakeTouch(TouchInput? touch, double songTime, double songTimeOfTouchPoint)
    {
        IsBeingHandled = true;
        interactionListener.TapComplete(this, songTime);
        foreach (var listener in OnTapHit) listener.OnTapHit(songTime, scoreType);
        CollectCollectable(songTime, success: true);
        LogicComplete = true;
    }

    public override ScorePoint[] GetScorePoints() => [new(TimeForPerfect, score, 0, IncrementsStreak: true, IsCheckpoint)];
}
