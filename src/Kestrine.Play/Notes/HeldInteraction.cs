using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes;

/// <summary>
/// The base of all notes that are held. Handles the beats during the hold: those that score, and those at which the device vibrates.
/// </summary>
public abstract partial class HeldInteraction : Interaction
{
    [Inject] readonly ScoringData scoringData = null!;
    [Inject] readonly BeatmapInstance beatmapInstance = null!;

    double[] hapticBeatTimes = [];
    int[] intermediateBeatScores = [];
    int nextIntermediateBeatIndex, nextHapticBeatIndex;

    public bool IsTouching { get; protected set; }
    public override int Score => StartScore + IntermediateBeatsScore + SwipeScore;
    public int IntermediateBeatsScore => intermediateBeatScores.Sum();

    /// <summary>
    /// The hold's beats are scored this many seconds later, or earlier if negative. This makes up for a touch that was a little below or
    /// above the perfect line, but counts as exactly in time. It is 0 for all other touches.
    /// </summary>
    protected double HoldStartOffsetFromPerfect { get; private set; }

    /// <summary>Called for each beat during which the note was held, before the beat is scored.</summary>
    protected virtual void JudgeBeat(double songTime) { }

    public override void Setup(InteractionInfo info)
    {
        base.Setup(info);
        flick = HasFlick
            ? new(
                info, CalculateFlickData(info.Data.GetSanitisedFlickDirection(featureFlags), gameConfig), gameConfig, gameInteractionData,
                deviceProfile)
            : null;
        intermediateBeatScores = new int[info.IntermediateBeatTimes.Count];
        hapticBeatTimes = HoldBeats.GenerateHapticBeatTimes(
            info.StartBeatIndex, info.HapticBeatsEndIndex, info.TimePerBeat, BeatmapHoldHapticBeatType,
            gameInteractionData.TriggerHapticOnHoldStart);
    }

    public override void Reset()
    {
        base.Reset();
        IsTouching = false;
        flick?.InFlickZone = false;
        SwipeScore = 0;
        nextIntermediateBeatIndex = 0;
        nextHapticBeatIndex = 0;
        Array.Clear(intermediateBeatScores);
    }

    public override bool OnTouchStart(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        if (LogicComplete || IsTouching) return false;
        TakeTouch(touch, songTime, songTimeOfTouchPoint);
        return true;
    }

    public override void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        var offset = songTime - songTimeOfTouchPoint;
        IsBeingHandled = true;
        IsTouching = true;
        TouchFingerId = touch.FingerId;
        flick?.TouchStarted(touch, offset);
        Start(songTime, offset);
        HoldStartOffsetFromPerfect = SnapStartToPerfect ? offset : 0;
        SkipExpiredIntermediateBeats(songTime);
    }

    public void SetIntermediateBeatScore(int beatIndex, int score) => intermediateBeatScores[beatIndex] = score;

    /// <summary>If the note wasn't touched in time, completes it as missed and returns true.</summary>
    protected bool TryMissStart(double songTime)
    {
        if (IsTouching || songTime <= MissTime) return false;
        MissStart(MissTime);
        return true;
    }

    /// <summary>Scores the beats that have passed during the hold. Returns false if the note is complete or has just been missed.</summary>
    protected bool TryCountBeats(double songTime)
    {
        if (LogicComplete || TryMissStart(songTime)) return false;
        if (IsTouching || !gameInteractionData.HoldScoreOnlyTickWhenTouchingFix)
            UpdateIntermediateBeats(songTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        return true;
    }

    protected bool IsHeldBy(int fingerId) => IsTouching && fingerId == TouchFingerId;

    /// <summary>
    /// Skips the beats that had already passed when the note was touched too late. They neither score nor count as missed.
    /// </summary>
    void SkipExpiredIntermediateBeats(double songTime)
    {
        var beats = Info.IntermediateBeatTimes;
        if (!gameInteractionData.HoldScoreDisregardExpiredPointsOnTouch || nextIntermediateBeatIndex >= beats.Count) return;
        var time = ToScoringTime(songTime);
        var last = beats.Count - 1;
        while (last >= 0 && !(Counts(last, time, IntermediateBeatScoringMethodType.IfSongTimeIsAfter)
            && !Counts(last, time, IntermediateBeatScoringMethodType.IfSongTimeIsWithinPerfectThreshold))) last--;
        nextIntermediateBeatIndex = last + 1;
    }

    protected void UpdateIntermediateBeats(double songTime, IntermediateBeatScoringMethodType method)
    {
        var time = ToScoringTime(songTime);
        while (nextIntermediateBeatIndex < Info.IntermediateBeatTimes.Count && Counts(nextIntermediateBeatIndex, time, method))
        {
            var beat = nextIntermediateBeatIndex++;
            var end = Info.IntermediateBeatTimes[beat] + Info.TimePerBeat;
            if (!IsTouching)
            {
                interactionListener.BeatMissed(this, beat, end);
                continue;
            }
            JudgeBeat(time);
            interactionListener.BeatHit(this, beat, Math.Max(time, end));
        }
    }

    protected void UpdateHapticBeats(double songTime)
    {
        while (nextHapticBeatIndex < hapticBeatTimes.Length && TimeIsAheadOrTheSame(songTime, hapticBeatTimes[nextHapticBeatIndex]))
        {
            var beat = nextHapticBeatIndex++;
            if (IsTouching) interactionListener.HapticBeat(this, beat, Math.Max(songTime, hapticBeatTimes[beat] + Info.TimePerBeat));
        }
    }

    /// <summary>
    /// Returns which beats still score when the hold ends. <paramref name="isForced"/> is true if its time is up, and false if the player
    /// has lifted the finger.
    /// </summary>
    protected IntermediateBeatScoringMethodType GetMethodForEnd(bool isForced) =>
        isForced && gameInteractionData.HoldScoreGiveAllAtEndFix ? IntermediateBeatScoringMethodType.GiveAll
        : gameInteractionData.HoldScoreLenientEndFix ? IntermediateBeatScoringMethodType.IfSongTimeIsWithinPerfectThresholdOrAfter
        : IntermediateBeatScoringMethodType.IfSongTimeIsAfter;

    /// <summary>Returns the moments at which the note scores: its start, each beat, and the swipe.</summary>
    public override ScorePoint[] GetScorePoints()
    {
        List<ScorePoint> points = [.. base.GetScorePoints()];
        for (var i = 0; i < intermediateBeatScores.Length; i++)
            points.Add(new(Info.IntermediateBeatTimes[i], intermediateBeatScores[i], 0, IncrementsStreak: false, HasStar: false));
        if (HasFlick) points.Add(new(Info.EndExecuteTime, SwipeScore, 0, IncrementsStreak: true, HasStar: false));
        return [.. points];
    }

    double ToScoringTime(double songTime) => gameInteractionData.HoldScoreFix ? songTime - HoldStartOffsetFromPerfect : songTime;

    bool Counts(int beat, double time, IntermediateBeatScoringMethodType method) =>
        TestSongTimeAgainstIntermediateBeat(time, Info.IntermediateBeatTimes[beat], method, beatmapInstance, scoringData, gameConfig);
}
