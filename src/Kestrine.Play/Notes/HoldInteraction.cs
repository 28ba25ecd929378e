using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes;

/// <summary>Touched at its start and held to its end. It ends when the finger lifts.</summary>
public sealed class HoldInteraction : HeldInteraction
{
    const int CollectBeatCount = 8;

    readonly double[] collectBeatTimes = new double[CollectBeatCount];
    int nextCollectBeatIndex;

    /// <summary>When the hold ends by itself. Shifted by as much as the touch was late or early.</summary>
    public double AutoEndTime { get; private set; }
    public IReadOnlyList<double> CollectBeatTimes => collectBeatTimes;

    public override void Setup(InteractionInfo info)
    {
        base.Setup(info);
        double start = info.StartBeatIndex * info.TimePerBeat, length = info.HapticBeatsEndIndex * info.TimePerBeat - start;
        for (var i = 0; i < CollectBeatCount; i++) collectBeatTimes[i] = start + length / (CollectBeatCount - 1) * i;
    }

    public override void Reset()
    {
        base.Reset();
        nextCollectBeatIndex = 0;
    }

    public override void TickLogic(double songTime)
    {
        if (!TryCountBeats(songTime)) return;
        UpdateGrids(songTime);
        if (IsTouching && songTime >= AutoEndTime) Release(songTime, TouchFingerId, isForced: true);
    }

    public override void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        AutoEndTime = songTime - songTimeOfTouchPoint + Info.EndExecuteTime;
        base.TakeTouch(touch, songTime, songTimeOfTouchPoint);
    }

    public override void OnTouchEnd(TouchInput touch, double songTime)
    {
        if (!LogicComplete) Release(songTime, touch.FingerId, isForced: false);
    }

    /// <summary>Adds the step that was reached, since an event's tile pays out in steps.</summary>
    protected override CollectableCollectionData CreateCollectableCollectionData() =>
        base.CreateCollectableCollectionData() with { BeatNum = nextCollectBeatIndex, NumTotalBeats = CollectBeatCount };

    void UpdateGrids(double songTime)
    {
        UpdateHapticBeats(songTime);
        CollectSteps(songTime);
    }

    void CollectSteps(double songTime)
    {
        for (; nextCollectBeatIndex < CollectBeatCount
            && TimeIsAheadOrTheSame(songTime, collectBeatTimes[nextCollectBeatIndex]); nextCollectBeatIndex++)
            if (!IsCheckpoint && nextCollectBeatIndex > 0) CollectCollectable(collectBeatTimes[nextCollectBeatIndex], success: true);
    }

    void Release(double songTime, int fingerId, bool isForced)
    {
        if (!IsHeldBy(fingerId)) return;
        UpdateIntermediateBeats(songTime, GetMethodForEnd(isForced));
        UpdateGrids(songTime);
        // A player who touched early and held to the end gets the last steps, too.
        if (songTime >= AutoEndTime) CollectSteps(Info.EndExecuteTime);
        IsTouching = false;
        Complete(songTime);
    }

    protected override void MissStart(double time)
    {
        base.MissStart(time);
        UpdateIntermediateBeats(Info.EndExecuteTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateGrids(Info.EndExecuteTime);
    }
}
