using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes;

/// <summary>
/// The base of all notes that are held. Handles the beats inside them: those that score, and those that the player feels.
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

    /// <summary>How late the touch came, if it still counted as exact. The beats inside the note are then judged as late as that.</summary>
    protected double HoldStartOffsetFromPerfect { get; private set; }

    /// <summary>Called before a held beat is scored.</summary>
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
        nextIntermediateBeatIndex = nextHapticBeatIndex = 0;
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
        IsBeingHandled = IsTouching = true;
        TouchFingerId = touch.FingerId;
        flick?.TouchStarted(touch, offset);
        Start(songTime, offset);
        HoldStartOffsetFromPerfect = SnapStartToPerfect ? offset : 0;
        SkipExpiredIntermediateBeats(songTime);
    }

    public void SetIntermediateBeatScore(int beatIndex, int score) => intermediateBeatScores[beatIndex] = score;

    /// <summary>Completes the note as missed if it wasn't touched in time. Returns false otherwise.</summary>
    protected bool TryMissStart(double songTime)
    {
        if (IsTouching || songTime <= MissTime) return false;
        MissStart(MissTime);
        return true;
    }

    /// <summary>Counts the beats that the note has passed. Returns false if the note is over, or has just been missed.</summary>
    protected bool TryCountBeats(double songTime)
    {
        if (LogicComplete || TryMissStart(songTime)) return false;
        if (IsTouching || !gameInteractionData.HoldScoreOnlyTickWhenTouchingFix)
            UpdateIntermediateBeats(songTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        return true;
    }

    protected bool IsHeldBy(int fingerId) => IsTouching && fingerId == TouchFingerId;

    /// <summary>A late touch skips the beats that have already passed: they neither score nor count as missed.</summary>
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

    /// <summary>Which beats still count when the finger lifts, or when the note ends under it.</summary>
    protected IntermediateBeatScoringMethodType GetMethodForEnd(bool isForced) =>
        isForced && gameInteractionData.HoldScoreGiveAllAtEndFix ? IntermediateBeatScoringMethodType.GiveAll
        : gameInteractionData.HoldScoreLenientEndFix ? IntermediateBeatScoringMethodType.IfSongTimeIsWithinPerfectThresholdOrAfter
        : IntermediateBeatScoringMethodType.IfSongTimeIsAfter;

    /// <summary>The start, then each beat, then the swipe.</summary>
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
