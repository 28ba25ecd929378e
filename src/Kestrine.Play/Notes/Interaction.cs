namespace Kestrine.Play.Notes;

/// <summary>One of the moments at which a note scores.</summary>
public readonly record struct ScorePoint(double Time, int Score, int MaxScore, bool IncrementsStreak, bool HasStar);

/// <summary>
/// Notified of what happens to every note, before the note's visual is. During a play, the listener scores the note and writes the score
/// into it. Times are song times. All methods are optional.
/// </summary>
public interface IInteractionListener
{
    /// <summary>A touch has taken the note. Not called for taps, which are completed by it at once.</summary>
    void Started(Interaction note, double time) { }
    /// <summary>The note wasn't touched in time or, if it is only a swipe, wasn't swiped.</summary>
    void StartMissed(Interaction note, double time) { }
    /// <summary>Called repeatedly while a finger follows the note from lane to lane.</summary>
    void Held(SwitchInteraction hold, double time) { }
    void BeatHit(HeldInteraction hold, int beatIndex, double time) { }
    void BeatMissed(HeldInteraction hold, int beatIndex, double time) { }
    void HapticBeat(HeldInteraction hold, int beatIndex, double time) { }
    void Completed(Interaction note, double time) { }
    /// <summary>The note was begun, but the swipe that it asks for didn't come.</summary>
    void Failed(Interaction note, double time) { }

    void CollectableCollected(CollectableCollectionData data) { }
    void CollectableMissed(CollectableCollectionData data) { }
}

/// <summary>
/// A note: something that the player does to the music. It judges touches, tells the <see cref="IInteractionListener"/> what came of
/// them, and borrows a visual while it is on the screen. Times are song times in seconds.
/// </summary>
public abstract partial class Interaction : IDisposable, IRhythmGameTweakablesChangeListener
{
    /// <summary>The first finger id of automatic play, which has one finger for each lane.</summary>
    public const int CHEAT_FINGER_ID = int.MinValue;
    const int NoFinger = -1;

    [Inject] protected readonly GameConfig gameConfig = null!;
    [Inject] protected readonly GameInteractionData gameInteractionData = null!;
    [Inject] protected readonly GameSetup gameSetup = null!;
    [Inject] protected readonly DeviceProfile deviceProfile = null!;
    [Inject] protected readonly TrackSplineData trackSplineData = null!;
    [Inject] protected readonly TrackSplineBeatmapData trackSplineBeatmapData = null!;
    [Inject] protected readonly FeatureFlags featureFlags = null!;
    [Inject] readonly RhythmGameTweakables rhythmGameTweakables = null!;
    [Inject] readonly IInteractionVisualFactory visualFactory = null!;
    [Inject] readonly IVisibleInteractionHandler visibleInteractionHandler = null!;
    [Inject] protected IInteractionListener interactionListener = null!;

    double missTime;
    bool processingEnabled = true, isOnScreen;

    public InteractionInfo Info { get; private set; } = null!;
    public InteractionVisual? Visual { get; private set; }
    public bool HasVisual => Visual;
    /// <summary>The outcome is final.</summary>
    public bool LogicComplete { get; protected set; }
    /// <summary>A touch has taken it.</summary>
    public bool IsBeingHandled { get; protected set; }
    /// <summary>The start was good enough to count as exact.</summary>
    public bool SnapStartToPerfect { get; set; }
    public CollectableType CollectableType { get; private set; }
    /// <summary>The checkpoint star's place among the chart's stars.</summary>
    public int StarIndex { get; private set; }
    public double UnmodifiedHitZoneStartTime { get; private set; }
    /// <summary>Earlier than the hit zone, for taps below a tile.</summary>
    public double LenientHitZoneStartTime { get; private set; }
    public double HitZoneEndTime { get; private set; }

    public bool IsCheckpoint => CollectableType == CollectableType.CheckPointStar;
    public bool IsTotaliserEventTile => CollectableType == CollectableType.TotaliserEvent;
    public bool HasFlick =>
        Info.InteractionType is GameInteractionType.Flick or GameInteractionType.HoldFlick or GameInteractionType.SwitchHoldFlick;
    public float SplineProgressPerSecond => Info.VisualSizeInformation.TrackSplineProgressPerSecond;
    public float VisualWidth => Info.VisualSizeInformation.VisualWidthInWorldUnits;
    public float VisualHeight => Info.VisualSizeInformation.VisualHeightInWorldUnits;
    public BeatTimeFrequencyType BeatmapHoldScoringBeatType =>
        InteractionUtils.GetBeatmapHoldScoringBeatType(gameSetup.BeatMap?.Song, gameConfig);
    public BeatTimeFrequencyType BeatmapHoldHapticBeatType =>
        InteractionUtils.GetBeatmapHoldHapticBeatType(gameSetup.BeatMap?.Song, gameConfig);

    public double TimeForPerfect => Info.StartExecuteTime;
    public int TouchFingerId { get; protected set; }

    /// <summary>The score for the note's start. Taps and swipes have no other.</summary>
    public int StartScore { get; private set; }
    public ScoreType StartScoreType { get; private set; }
    /// <summary>Before multipliers.</summary>
    public int RawStartScore { get; private set; }
    public virtual ScoreType ScoreType => StartScoreType;
    public virtual int Score => StartScore;
    public virtual double TimeForStar => Info.StartExecuteTime;

    /// <summary>An untouched note has failed after this.</summary>
    protected double MissTime => missTime;

    [Inject]
    void Listen() => rhythmGameTweakables.AddListener(this, notifyImmediately: false);

    public virtual void Setup(InteractionInfo info)
    {
        Info = info;
        UnmodifiedHitZoneStartTime = info.StartExecuteTime - info.HalfTimeForHit;
        HitZoneEndTime = info.EndExecuteTime + info.HalfTimeForHit;
        var lead = info.StartExecuteTime - info.VisualSizeInformation.VisualStartTimeInSeconds;
        LenientHitZoneStartTime = UnmodifiedHitZoneStartTime - lead * gameInteractionData.TapBelowLenientScoringSizeOffset;
        missTime = info.VisualSizeInformation.TimeWhenHidden;
        Reset();
    }

    /// <summary>Back to before the note was played.</summary>
    public virtual void Reset()
    {
        ReturnVisual();
        LogicComplete = false;
        IsBeingHandled = false;
        SnapStartToPerfect = false;
        SetStartScore(0, ScoreType.None, 0);
        TouchFingerId = NoFinger;
    }

    public virtual void Dispose()
    {
        Reset();
        rhythmGameTweakables.RemoveListener(this);
    }

    public void ReplaceInteractionListener(IInteractionListener listener) => interactionListener = listener;

    public void RhythmGameTweakablesChanged(RhythmGameTweakables? tweakables)
    {
        if (tweakables == null) return;
        if (Visual) Visual.Object.Active = tweakables.IsTweakableVisualsEnabled(RhythmGameTweakables.Tweakable.InteractionVisuals);
        processingEnabled = tweakables.IsTweakableProcessingEnabled(RhythmGameTweakables.Tweakable.InteractionVisuals);
    }

    public virtual void TickLogic(double songTime) { }

    /// <summary>It is played automatically.</summary>
    public bool IsCheating => TouchFingerId == GetCheatFingerId();

    /// <summary>Automatic play: what a perfect player would have done by now, exactly when it was due.</summary>
    public void PlayAutomatically(double songTime)
    {
        if (LogicComplete) return;
        if (!IsBeingHandled && songTime >= Info.StartExecuteTime)
            OnTouchStart(new(GetCheatFingerId()), Info.StartExecuteTime, Info.StartExecuteTime);
        if (!LogicComplete && HasFlick && IsCheating && songTime >= Info.EndExecuteTime) Complete(Info.EndExecuteTime);
    }

    /// <summary>Completes the note without judging it, since the song begins after it.</summary>
    public void LeaveOut() => LogicComplete = true;

    /// <param name="touchOffset">How late the touch was.</param>
    protected void Start(double songTime, double touchOffset)
    {
        interactionListener.Started(this, songTime);
        if (Visual) Visual.ShowStart(songTime, touchOffset);
    }

    protected virtual void Complete(double songTime)
    {
        interactionListener.Completed(this, songTime);
        if (Visual) Visual.ShowComplete(songTime);
        CollectCollectable(songTime, success: true);
        LogicComplete = true;
    }

    protected virtual void MissStart(double time)
    {
        interactionListener.StartMissed(this, time);
        LogicComplete = true;
    }

    protected virtual void Fail(double time)
    {
        interactionListener.Failed(this, time);
        LogicComplete = true;
    }

    /// <summary>songTimeOfTouchPoint is the time at which the touched point of the track reaches the perfect line.</summary>
    public virtual bool IsInterestedInTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint) => false;
    public virtual void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint) { }
    /// <summary>Returns whether the note took the touch.</summary>
    public virtual bool OnTouchStart(TouchInput touch, double songTime, double songTimeOfTouchPoint) => false;
    public virtual void OnTouchEnd(TouchInput touch, double songTime) { }
    public virtual void OnDragStart(TouchInput touch, double songTime) { }
    public virtual void OnDragUpdate(TouchInput touch, double songTime) { }
    public virtual void OnDragEnd(TouchInput touch, double songTime) { }
    public virtual bool ShouldClaimTouchOnTouchEnd(TouchInput touch, double songTime) => false;
    public virtual bool ShouldClaimTouchOnDragStart(TouchInput touch, double songTime) => false;
    public virtual bool ShouldClaimTouchOnDragUpdate(TouchInput touch, double songTime) => false;
    public virtual bool ShouldClaimTouchOnDragEnd(TouchInput touch, double songTime) => false;

    public void SetStartScore(int score, ScoreType scoreType, int rawScore)
    {
        StartScore = score;
        StartScoreType = scoreType;
        RawStartScore = rawScore;
    }

    public virtual ScorePoint[] GetScorePoints() => [new(TimeForPerfect, StartScore, 0, IncrementsStreak: true, IsCheckpoint)];

    public virtual int GetLastLaneIndex() => Info.FirstLaneIndex;

    public int GetCheatFingerId() => unchecked(CHEAT_FINGER_ID + Info.FirstLaneIndex);

    public double CalculateMissTime() => Info.StartExecuteTime + Info.VisualSizeInformation.TimeToTravelFromPerfectToHidden;

    /// <summary>Where the song goes back to after a miss.</summary>
    public virtual double TimeToRewindToWhenMissed() => missTime + -0.2f * SplineProgressPerSecond;

    /// <summary>
    /// Returns the earlier, lenient start once the perfect bar has reached the hit zone: a tap below the tile is then meant for this note.
    /// </summary>
    public double GetHitZoneStartTime(double perfectBarStartTime) =>
        gameInteractionData.EnableTapBelowFix && perfectBarStartTime >= UnmodifiedHitZoneStartTime
            ? LenientHitZoneStartTime : UnmodifiedHitZoneStartTime;

    /// <summary>Returns where on the track a point lies that reaches the perfect line at the given time.</summary>
    public float GetSplineProgressForTime(double songTime, double time) =>
        (float)((songTime - time) * SplineProgressPerSecond + trackSplineData.SplineProgressOfPerfect);

    public float GetFractionBetweenStartAndPerfectOfSplineProgress(float splineProgress)
    {
        float start = trackSplineData.SplineProgressOfVisibleStart, perfect = trackSplineData.SplineProgressOfPerfect;
        if (splineProgress >= perfect) return 1;
        return splineProgress > start ? (splineProgress - start) / (perfect - start) : 0;
    }
}
