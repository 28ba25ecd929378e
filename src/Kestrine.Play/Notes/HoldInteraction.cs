using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes;

/// <summary>Touched at its start and held to its end. It ends when the finger lifts.</summary>
public sealed class HoldInteraction : HeldInteraction
{
    const int CollectBeatCount = 8;

    readonly ListenerList<iHoldInteractionHoldStartListener> OnHoldStart = new();
    readonly ListenerList<iHoldInteractionHoldStopListener> OnHoldStop = new();
    readonly ListenerList<iHoldInteractionHoldIntermediateBeatHitListener> OnHoldIntermediateBeatHit = new();
    readonly ListenerList<iHoldInteractionHoldMissListener> OnHoldMiss = new();
    readonly double[] collectBeatTimes = new double[CollectBeatCount];
    int nextCollectBeatIndex, holdStartScore;
    ScoreType holdStartScoreType;

    public override int Score => holdStartScore + IntermediateBeatsScore;
    public override ScoreType ScoreType => holdStartScoreType;
    /// <summary>A late touch ends late by as much.</summary>
    public double AutoEndTime { get; private set; }
    public IReadOnlyList<double> CollectBeatTimes => collectBeatTimes;

    public void AddOnHoldStartListener(iHoldInteractionHoldStartListener? listener) => OnHoldStart.Add(listener);
    public void RemoveOnHoldStartListener(iHoldInteractionHoldStartListener? listener) => OnHoldStart.Remove(listener);
    public void AddOnHoldStopListener(iHoldInteractionHoldStopListener? listener) => OnHoldStop.Add(listener);
    public void RemoveOnHoldStopListener(iHoldInteractionHoldStopListener? listener) => OnHoldStop.Remove(listener);
    public void AddOnHoldIntermediateBeatHitListener(iHoldInteractionHoldIntermediateBeatHitListener? listener) =>
        OnHoldIntermediateBeatHit.Add(listener);
    public void RemoveOnHoldIntermediateBeatHitListener(iHoldInteractionHoldIntermediateBeatHitListener? listener) =>
        OnHoldIntermediateBeatHit.Remove(listener);
    public void AddOnHoldMissListener(iHoldInteractionHoldMissListener? listener) => OnHoldMiss.Add(listener);
    public void RemoveOnHoldMissListener(iHoldInteractionHoldMissListener? listener) => OnHoldMiss.Remove(listener);

    public void SetHoldStartScore(int score, ScoreType scoreType) => (holdStartScore, holdStartScoreType) = (score, scoreType);

    public override void Setup(InteractionInfo info)
    {
        base.Setup(info);
        double start = info.StartBeatIndex * info.TimePerBeat, length = info.HapticBeatsEndIndex * info.TimePerBeat - start;
        for (var i = 0; i < CollectBeatCount; i++) collectBeatTimes[i] = start + length / (CollectBeatCount - 1) * i;
    }

    public override void Reset()
    {
        base.Reset();
        nextCollectBeatIndex = holdStartScore = 0;
    }

    public override void CreateVisual()
    {
        base.CreateVisual();
        var visual = BorrowVisual<HoldInteractionVisual>();
        if (!visual) return;
        if (!visual.IsSetupForInteraction(this)) visual.SetupForHoldInteraction(this);
        visual.ActivateForHoldInteraction(this);
    }

    public override void TickLogic(double songTime)
    {
        if (!IsStillOpen(songTime)) return;
        UpdateGrids(songTime);
        if (IsTouching && songTime >= AutoEndTime) Release(songTime, TouchFingerId, isForced: true);
    }

    public override void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        var offset = songTime - songTimeOfTouchPoint;
        AutoEndTime = offset + Info.EndExecuteTime;
        IsBeingHandled = IsTouching = true;
        TouchFingerId = touch.FingerId;
        interactionListener.HoldStartComplete(this, songTime);
        foreach (var listener in OnHoldStart) listener.OnHoldStart(songTime, offset, holdStartScoreType);
        HoldStartOffsetFromPerfect = SnapStartToPerfect ? offset : 0;
        SkipExpiredIntermediateBeats(songTime);
    }

    public override void OnTouchEnd(TouchInput touch, double songTime)
    {
        if (!LogicComplete) Release(songTime, touch.FingerId, isForced: false);
    }

    public override ScorePoint[] GetScorePoints() => [.. GetStartAndBeatPoints(holdStartScore)];

    /// <summary>An event's tile pays out in steps.</summary>
    protected override CollectableCollectionData CreateCollectableCollectionData() =>
        base.CreateCollectableCollectionData() with { BeatNum = nextCollectBeatIndex, NumTotalBeats = CollectBeatCount };

    protected override void IntermediateBeatComplete(int beatIndex, double timeOfComplete, double songTime)
    {
        interactionListener.HoldIntermediateScoringBeatComplete(this, beatIndex, timeOfComplete);
        foreach (var listener in OnHoldIntermediateBeatHit) listener.OnHoldIntermediateBeatHit(timeOfComplete);
    }

    protected override void IntermediateBeatFailed(int beatIndex, double timeOfFail) =>
        interactionListener.HoldIntermediateScoringBeatFailed(this, beatIndex, timeOfFail);

    protected override void HapticBeatComplete(int beatIndex, double timeOfComplete) =>
        interactionListener.HoldHapticBeatComplete(this, beatIndex, timeOfComplete);

    void UpdateGrids(double songTime)
    {
        UpdateHapticBeats(songTime);
        for (; nextCollectBeatIndex < CollectBeatCount
            && TimeIsAheadOrTheSame(songTime, collectBeatTimes[nextCollectBeatIndex]); nextCollectBeatIndex++)
            if (!IsCheckpoint && nextCollectBeatIndex > 0) CollectCollectable(collectBeatTimes[nextCollectBeatIndex], success: true);
    }

    void Release(double songTime, int fingerId, bool isForced)
    {
        if (!IsHeldBy(fingerId)) return;
        UpdateIntermediateBeats(songTime, GetMethodForEnd(isForced));
        UpdateGrids(songTime);
        IsTouching = false;
        interactionListener.HoldEndComplete(this, songTime);
        CollectCollectable(songTime, success: true);
        LogicComplete = true;
        foreach (var listener in OnHoldStop) listener.OnHoldStop(songTime);
    }

    protected override void MissStart()
    {
        interactionListener.HoldStartFailed(this, MissTime);
        UpdateIntermediateBeats(Info.EndExecuteTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateGrids(Info.EndExecuteTime);
        foreach (var listener in OnHoldMiss) listener.OnHoldMiss(MissTime);
    }
}
