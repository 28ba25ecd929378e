using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes;

/// <summary>A note that is touched at its start and held until its end. Lifting the finger ends the hold.</summary>
public sealed class HoldInteraction : HeldInteraction
{
    const int CollectBeatCount = 8;

    readonly double[] collectBeatTimes = new double[CollectBeatCount];
    int nextCollectBeatIndex;

    /// <summary>
    /// The song time at which the hold ends by itself. If the touch was above the perfect line, this is a little before the note's end
    /// time. If the touch was below the line, it is a little after that time.
    /// </summary>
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

    /// <summary>Includes the number of the step that was reached, since an event's tile on a hold gives its points in steps.</summary>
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
        // A hold that was touched above the perfect line ends a little early. If it was held until then, the remaining points of its event
        // tile are still collected.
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
