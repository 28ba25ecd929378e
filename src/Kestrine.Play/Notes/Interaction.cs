namespace Kestrine.Play.Notes;

/// <summary>A moment at which a note scores.</summary>
public readonly record struct ScorePoint(double Time, int Score, int MaxScore, bool IncrementsStreak, bool HasStar);

/// <summary>
/// Notified of everything that happens to notes. The note's visual is only updated afterwards. During a play, the listener calculates the
/// scores and stores them in the notes. Times are song times.
/// </summary>
public interface IInteractionListener
{
    /// <summary>Called when a touch has started the note. Taps are complete at once, so they only call <see cref="Completed"/>.</summary>
    void Started(Interaction note, double time) { }
    /// <summary>Called when the note wasn't touched in time. A note that is only a swipe calls this if it wasn't swiped in time.</summary>
    void StartMissed(Interaction note, double time) { }
    /// <summary>Called repeatedly while a finger follows the note's path from lane to lane.</summary>
    void Held(SwitchInteraction hold, double time) { }
    void BeatHit(HeldInteraction hold, int beatIndex, double time) { }
    void BeatMissed(HeldInteraction hold, int beatIndex, double time) { }
    void HapticBeat(HeldInteraction hold, int beatIndex, double time) { }
    void Completed(Interaction note, double time) { }
    /// <summary>Called when the note was touched, but the swipe that it requires was missing.</summary>
    void Failed(Interaction note, double time) { }

    void CollectableCollected(CollectableCollectionData data) { }
    void CollectableMissed(CollectableCollectionData data) { }
}

/// <summary>
/// A note, which the player has to tap, hold or swipe in time with the music. It judges touches, reports the results to the <see
/// cref="IInteractionListener"/>, and borrows a visual while it is on the screen. Times are song times in seconds.
/// </summary>
public abstract partial class Interaction : IDisposable, IRhythmGameTweakablesChangeListener
{
    /// <summary>The first finger id that is used by automatic play. There is one finger for each lane.</summary>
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
    /// <summary>Whether the result is final.</summary>
    public bool LogicComplete { get; protected set; }
    /// <summary>Whether a touch has started the note.</summary>
    public bool IsBeingHandled { get; protected set; }
    /// <summary>Whether the touch was exact enough to count as exactly in time.</summary>
    public bool SnapStartToPerfect { get; set; }
    public CollectableType CollectableType { get; private set; }
    /// <summary>The index of the note's checkpoint star among the chart's stars.</summary>
    public int StarIndex { get; private set; }
    public double UnmodifiedHitZoneStartTime { get; private set; }
    /// <summary>The song time at which the larger hit zone starts. This zone also accepts taps just below the note's tile.</summary>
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

    /// <summary>The score for the note's start. Taps and swipes have no other score.</summary>
    public int StartScore { get; private set; }
    public ScoreType StartScoreType { get; private set; }
    /// <summary>The score for the note's start before multipliers.</summary>
    public int RawStartScore { get; private set; }
    public virtual ScoreType ScoreType => StartScoreType;
    public virtual int Score => StartScore;
    public virtual double TimeForStar => Info.StartExecuteTime;

    /// <summary>If the note hasn't been touched by this song time, it is missed.</summary>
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

    /// <summary>Restores the state before the note was played.</summary>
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

    /// <summary>Whether the note is played automatically.</summary>
    public bool IsCheating => TouchFingerId == GetCheatFingerId();

    /// <summary>Plays the note automatically, as a perfect player would have done up to this time.</summary>
    public void PlayAutomatically(double songTime)
    {
        if (LogicComplete) return;
        if (!IsBeingHandled && songTime >= Info.StartExecuteTime)
            OnTouchStart(new(GetCheatFingerId()), Info.StartExecuteTime, Info.StartExecuteTime);
        if (!LogicComplete && HasFlick && IsCheating && songTime >= Info.EndExecuteTime) Complete(Info.EndExecuteTime);
    }

    /// <summary>Completes the note without a judgement, since the song begins after it.</summary>
    public void LeaveOut() => LogicComplete = true;

    /// <param name="touchOffset">
    /// The touched point's distance from the perfect line, in seconds of a note's movement. Negative above the line.
    /// </param>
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

    /// <summary>
    /// Whether a touch that hasn't started the note may still start it later, for example with a swipe. <paramref
    /// name="songTimeOfTouchPoint"/> is the song time at which a note at the touched point will reach the perfect line.
    /// </summary>
    public virtual bool IsInterestedInTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint) => false;
    public virtual void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint) { }
    /// <summary>Starts the note with this touch. Returns false if the note doesn't accept the touch.</summary>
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

    /// <summary>Returns the song time to which the song is rewound after a miss.</summary>
    public virtual double TimeToRewindToWhenMissed() => missTime + -0.2f * SplineProgressPerSecond;

    /// <summary>
    /// Returns the song time at which the note's hit zone starts. As soon as the zone has reached the perfect bar, it starts earlier, so
    /// that taps just below the tile also hit this note.
    /// </summary>
    public double GetHitZoneStartTime(double perfectBarStartTime) =>
        gameInteractionData.EnableTapBelowFix && perfectBarStartTime >= UnmodifiedHitZoneStartTime
            ? LenientHitZoneStartTime : UnmodifiedHitZoneStartTime;

    /// <summary>
    /// Returns the position at <paramref name="songTime"/> of a note that is due at <paramref name="time"/>, as a progress along the track.
    /// </summary>
    public float GetSplineProgressForTime(double songTime, double time) =>
        (float)((songTime - time) * SplineProgressPerSecond + trackSplineData.SplineProgressOfPerfect);

    public float GetFractionBetweenStartAndPerfectOfSplineProgress(float splineProgress)
    {
        float start = trackSplineData.SplineProgressOfVisibleStart, perfect = trackSplineData.SplineProgressOfPerfect;
        if (splineProgress >= perfect) return 1;
        return splineProgress > start ? (splineProgress - start) / (perfect - start) : 0;
    }
}
