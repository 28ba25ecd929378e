namespace Kestrine.Play.Score;

/// <summary>
/// Judges the player's touches, and calculates the score of a play. If a note is played again after a rewind, its new score replaces the
/// old one. No memory is allocated during a play.
/// </summary>
public sealed class GameScoring(
    ScoringData scoringData, DeviceSettings deviceSettings, GameConfig gameConfig, DiInjector injector, GameScoringUtils gameScoringUtils,
    EventBus eventBus, BeatmapInstance beatmapInstance, FeatureFlags featureFlags, [Inject(Optional = true)] GradingSystem? gradingSystem)
{
    /// <summary>What a judgement has added to the counts, so that it can be subtracted again.</summary>
    readonly record struct CountedJudgement(ScoreType Type, float TimeFromPerfect, GameInteractionType? Kind, float Multiplier);

    /// <summary>A note's score so far, the multipliers with which it was scored, and the judgements that were counted for it.</summary>
    struct InteractionScoringData
    {
        public int Score;
        public float? StartMultiplier, EndMultiplier;
        public CountedJudgement? Start, End;
    }

    internal static readonly ScoreType[] AllScoreTypes = Enum.GetValues<ScoreType>();

    Dictionary<Interaction, InteractionScoringData> scoreDataForInteractions = [];

    public int InteractionScore { get; private set; }
    /// <summary>The sum of the checkpoints' bonuses.</summary>
    public int StageScore { get; private set; }
    public int TotalScore { get; private set; }
    /// <summary>The number of checkpoints that the song has passed.</summary>
    public int StageCount { get; private set; }
    /// <summary>
    /// The number of passed checkpoints that give a bonus. It stays 0 until the player has hit a note: without playing, nobody should earn
    /// coins or a score.
    /// </summary>
    public int EarnedStageCount { get; private set; }
    public int AbsoluteMaxScoreForStages { get; private set; }
    public int NumOfLateScores { get; set; }
    public int NumOfTooEarlyScores { get; set; }
    /// <summary>The number of touches that hit no note.</summary>
    public int NumOfMissTaps { get; set; }
    public ScoreTypeDictionary<int> ScoreTypeCounts { get; } = new();
    public GameInteractionTypeDictionary<TrackedInteractionData> InteractionTypeCounts { get; } = new();
    /// <summary>The streak that determines the multiplier. When it is broken, it is set back to an earlier milestone.</summary>
    public StreakTracker ScoringStreakTracker { get; private set; } = null!;
    /// <summary>The streak that starts from 0 whenever it is broken.</summary>
    public StreakTracker UnblemishedStreakTracker { get; private set; } = null!;

    public int MaxScoringStreak => ScoringStreakTracker.MaxStreak;
    public int MaxUnblemishedScoringStreak => UnblemishedStreakTracker.MaxStreak;
    public float MaxStreakMultiplier => ScoringStreakTracker.MaxStreakMultiplier;
    public float CurrentStreakMultiplier => ScoringStreakTracker.StreakMultiplier;
    public bool VerboseScoreLogging => deviceSettings.Developer.DebugSettings_VerboseScoreLogging.Value;

    public void Initialise()
    {
        ScoringStreakTracker = injector.CreateInstance<StreakTracker>();
        UnblemishedStreakTracker = injector.CreateInstance<StreakTracker>();
        foreach (var type in AllScoreTypes) ScoreTypeCounts[type] = 0;
        foreach (var kind in Enum.GetValues<GameInteractionType>()) InteractionTypeCounts[kind] = new();
        AbsoluteMaxScoreForStages = gameScoringUtils.CalculateAbsoluteMaxScoreForStages();
    }

    /// <summary>Reserves memory for the notes of this play.</summary>
    public void InteractionsChanged(IReadOnlyCollection<Interaction> interactions) => scoreDataForInteractions = new(interactions.Count);

    /// <summary>Resets all scores, streaks and counts for another attempt.</summary>
    public void ResetScore()
    {
        ScoringStreakTracker.ResetStreak();
        ScoringStreakTracker.ResetMaximum();
        UnblemishedStreakTracker.ResetStreak();
        UnblemishedStreakTracker.ResetMaximum();
        StageCount = 0;
        EarnedStageCount = 0;
        TotalScore = 0;
        StageScore = 0;
        InteractionScore = 0;
        NumOfTooEarlyScores = 0;
        NumOfMissTaps = 0;
        NumOfLateScores = 0;
        scoreDataForInteractions.Clear();
        foreach (var data in InteractionTypeCounts.Values) data.Clear();
        foreach (var type in AllScoreTypes) ScoreTypeCounts[type] = 0;
    }

    public void StarCollected(int starIndex)
    {
        StageCount = starIndex + 1;
        if (InteractionScore == 0) return;
        EarnedStageCount = StageCount;
        if (beatmapInstance.StarMilestoneDataForStarIndex.TryGetValue(starIndex, out var star))
            AddStageScore((int)star.ScoringStarMilestone.Score);
    }

    public void AddStageScore(int points)
    {
        TotalScore += points;
        StageScore += points;
    }

    public static ScoreTypeAndCount[] ConvertToScoreTypeCounts(ScoreTypeDictionary<int> counts) =>
        [.. counts.Select(entry => new ScoreTypeAndCount { scoreType = entry.Key, count = entry.Value })];

    public static bool ScoreTypeConsideredLate(ScoreType type, float timeFromPerfect) => timeFromPerfect > 0 && type != ScoreType.APLUS;

    // Scoring: each result is judged, the score is stored in the note, and then it is added to the totals.

    /// <summary>Scores the start of a hold, or a whole tap or swipe.</summary>
    public ScoreInteractionResult ScoreStart(Interaction note, double songTime)
    {
        (var time, var offset) = GetOffset(note, songTime, note.TimeForPerfect);
        var typeByTime = GetScoreTypeForPerfectOffset(MathF.Abs(offset));
        var type = note switch
        {
            // Ribbons are judged by the distance between the finger and the path.
            SwitchInteraction ribbon => ribbon.LastScoreType,
            FlickInteraction => GetScoreTypeForFlickPerfectOffset(MathF.Abs(offset)),
            _ => typeByTime,
        };
        // Holds are added to the counts of their kind when they end.
        GameInteractionType? kind = note is HeldInteraction ? null : note.Info.InteractionType;
        // Swipes have larger time windows. But to count as exactly in time, they must be as exact as a tap.
        note.SnapStartToPerfect = scoringData.ScoreTypesForSnapping.Contains(note is FlickInteraction ? typeByTime : type);
        return Judge(note, type, time, offset, false, songTime, kind, GetNameOfStart(note));
    }

    /// <summary>Scores the end of a hold. Only a swipe gives points; other ends are only counted.</summary>
    public ScoreInteractionResult ScoreEnd(HeldInteraction hold, double songTime)
    {
        (var time, var offset) = GetOffset(hold, songTime, hold.Info.EndExecuteTime);
        if (!hold.HasFlick)
        {
            InteractionTypeCounts[hold.Info.InteractionType].Record(
                ScoreType.None, CurrentStreakMultiplier, ScoreTypeConsideredLate(ScoreType.None, time));
            var present = ScoringStreakTracker.CurrentScoringStreakData;
            return CreateResult(hold, ScoreType.None, time, new(false, false, present, present), new(0, false, present, present));
        }
        // Reports have a single count for the swipes at the end of holds, including those of switch holds.
        return Judge(
            hold, GetScoreTypeForPerfectOffset(MathF.Abs(offset)), time, offset, true, songTime, GameInteractionType.HoldFlick,
            "ScoreHoldFlickFlickComplete");
    }

    /// <summary>
    /// Scores a beat during a hold. The beats of a straight hold always give the same score. Those of a switch hold give more if the finger
    /// is closer to the path.
    /// </summary>
    public void ScoreBeat(HeldInteraction hold, int beatIndex)
    {
        if (VerboseScoreLogging)
            Logger.Log(
                Logger.Start.Write(hold is HoldFlickInteraction ? "ScoreHoldFlickIntermediateBeat" : "ScoreHoldIntermediateBeat")
                    .Write(", intermediateBeatIndex:").Write(beatIndex), "Scoring");
        hold.SetIntermediateBeatScore(beatIndex, hold is SwitchInteraction ribbon ? GetBeatScore(ribbon.LastScoreType) : BeatScore);
        UpdateScoreForInteraction(hold);
    }

    int BeatScore => gameConfig.TopOfFunnelConfig.ScoreForHoldIntermediateBeat;
    int GetBeatScore(ScoreType type) =>
        scoringData.ScoreTypeDataByScoreType.TryGetValue(type, out var data) ? data.IntermediateBeatScore : 0;

    /// <summary>Scores a missed note. Not called if the miss ends or rewinds the song.</summary>
    public ScoreInteractionResult InteractionMissed(Interaction interaction, double timeOfComplete)
    {
        var time = (float)(timeOfComplete - interaction.Info.StartExecuteTime);
        // If a hold was started, only its end is missed. The score for its start remains.
        var isEnd = interaction is HeldInteraction { IsBeingHandled: true };
        // In reports, all missed notes are counted as taps.
        return Judge(interaction, ScoreType.Miss, time, null, isEnd, timeOfComplete, GameInteractionType.Tap, "InteractionMissed");
    }

    /// <summary>Scores a touch that hit no note.</summary>
    public ScoreInteractionResult IncorrectLaneHit(double songTime)
    {
        var reduced = CheckForStreakCancel(ScoreType.Miss, songTime);
        return CreateResult(null, ScoreType.Miss, 0, UpdateStreak(ScoreType.Miss), reduced);
    }

    /// <summary>
    /// Stores the score in the note, and adds it to the totals. Misses have no offset, and don't change the note's score.
    /// </summary>
    ScoreInteractionResult Judge(
        Interaction note, ScoreType type, float time, float? offset, bool isEnd, double songTime, GameInteractionType? kind, string name)
    {
        Record(note, new(type, time, kind, CurrentStreakMultiplier), isEnd);
        if (VerboseScoreLogging) LogJudgement(name, type, time, offset);
        var reduced = CheckForStreakCancel(type, songTime);

        scoreDataForInteractions.TryGetValue(note, out var data);
        // If a note is played again, its first multiplier still applies. Otherwise, players could get more points by failing on purpose.
        var first = isEnd ? data.EndMultiplier : data.StartMultiplier;
        var countsAsFirstTry = first == null || !featureFlags.StreakFailExploitFixEnabled;
        var multiplier = countsAsFirstTry ? CurrentStreakMultiplier : first!.Value;
        if (offset != null)
        {
            var points = GetBasePoints(type);
            var multiplied = (int)Math.Round((double)(multiplier * points));
            if (isEnd) ((HeldInteraction)note).SetSwipeScore(multiplied, points);
            else note.SetStartScore(multiplied, type, points);
        }

        var present = ScoringStreakTracker.CurrentScoringStreakData;
        UpdateStreakResult updated = new(false, false, present, present);
        if (countsAsFirstTry)
        {
            updated = UpdateStreak(type);
            if (isEnd) data.EndMultiplier = multiplier;
            else data.StartMultiplier = multiplier;
            scoreDataForInteractions[note] = data;
        }
        UpdateScoreForInteraction(note);
        return CreateResult(note, type, time, updated, reduced);
    }

    ScoreInteractionResult CreateResult(
        Interaction? interaction, ScoreType type, float time, in UpdateStreakResult updated, in ReduceStreakResult reduced) =>
        new(
            interaction, type, time, updated, reduced, ScoringStreakTracker.StreakForMultipliers,
            UnblemishedStreakTracker.StreakForMultipliers);

    int GetBasePoints(ScoreType type) =>
        scoringData.ScoreTypeDataByScoreType.TryGetValue(type, out var data)
            || scoringData.ScoreTypeDataByScoreType.TryGetValue(ScoreType.C, out data) ? data.Score : 0;

    /// <summary>Returns the difference from the perfect time, both in seconds and as a fraction of half the scoring window.</summary>
    static (float Time, float Offset) GetOffset(Interaction interaction, double songTime, double perfectTime)
    {
        var time = (float)(songTime - perfectTime);
        return (time, (float)(time / interaction.Info.HalfTimeForScoring));
    }

    static void LogJudgement(string name, ScoreType type, float time, float? offset)
    {
        var line = Logger.Start.Write(name).Write(", timeFromPerfect:").Write(time);
        if (offset is { } part) line.Write(" offsetFromPerfectPercent:").Write(part);
        Logger.Log(line.Write(" scoreType:").Write((int)type), "Scoring");
    }

    static string GetNameOfStart(Interaction note) => note switch
    {
        TapInteraction => "ScoreTap",
        FlickInteraction => "ScoreFlickComplete",
        HoldFlickInteraction => "ScoreHoldFlickStart",
        _ => "ScoreHoldStart",
    };

    /// <summary>
    /// Returns the judgement for an offset, which is a fraction of half the scoring window. The limits of the judgements can change at each
    /// checkpoint.
    /// </summary>
    public ScoreType GetScoreTypeForPerfectOffset(float offset)
    {
        var types = scoringData.ScoreTypeDataItems;
        for (var i = 0; i < types.Count; i++)
            if (types[i].DefaultMaximumFractionOfTargetArea * beatmapInstance.GetTargetOffsetMultiplier(
                types[i].ScoreType, StageCount) >= offset)
                return types[i].ScoreType;
        return types[^1].ScoreType;
    }

    public ScoreType GetScoreTypeForFlickPerfectOffset(float offset)
    {
        var types = scoringData.ScoreTypeDataItems;
        for (var i = 0; i < types.Count; i++)
            if (types[i].FlickMaximumFractionOfTargetArea >= offset) return types[i].ScoreType;
        return types[^1].ScoreType;
    }

    public ReduceStreakResult ReduceStreak(double songTime)
    {
        var streak = ScoringStreakTracker.StreakForMultipliers;
        var before = ScoringStreakTracker.CurrentScoringStreakData;
        ScoringStreakTracker.ReduceStreak(songTime);
        UnblemishedStreakTracker.ResetStreak();
        return new(streak, true, before, ScoringStreakTracker.CurrentScoringStreakData);
    }

    ReduceStreakResult CheckForStreakCancel(ScoreType type, double songTime)
    {
        if (ScoringStreakTracker.CanReduceStreak(type, songTime)) return ReduceStreak(songTime);
        // Shortly after the streak was broken, another miss or inexact hit doesn't lower the multiplier. But it still resets the
        // unblemished streak.
        if (!UnblemishedStreakTracker.DoesScoreTypeAffectStreak(type)) UnblemishedStreakTracker.ResetStreak();
        return new(0, false, ScoringStreakTracker.CurrentScoringStreakData, ScoringStreakTracker.CurrentScoringStreakData);
    }

    UpdateStreakResult UpdateStreak(ScoreType type)
    {
        var before = ScoringStreakTracker.CurrentScoringStreakData;
        var milestone = ScoringStreakTracker.UpdateStreakForScoreType(type);
        var counter = ScoringStreakTracker.UpdateForStreakCounter(type);
        UnblemishedStreakTracker.UpdateStreakForScoreType(type);
        return new(milestone, counter, before, ScoringStreakTracker.CurrentScoringStreakData);
    }

    /// <summary>
    /// Counts the judgement of a note's start or end. If the note was played before, the new judgement replaces the previous one.
    /// </summary>
    void Record(Interaction note, in CountedJudgement judgement, bool isEnd)
    {
        scoreDataForInteractions.TryGetValue(note, out var data);
        TakeBack(data.End);
        if (!isEnd) TakeBack(data.Start);
        data.End = isEnd ? judgement : null;
        if (!isEnd) data.Start = judgement;
        scoreDataForInteractions[note] = data;
        Add(judgement, 1);
        eventBus.Fire(new ScoreRecordedEvent(judgement.Type, judgement.TimeFromPerfect));
    }

    void TakeBack(in CountedJudgement? judgement)
    {
        if (judgement is { } counted) Add(counted, -1);
    }

    void Add(in CountedJudgement judgement, int count)
    {
        var isLate = ScoreTypeConsideredLate(judgement.Type, judgement.TimeFromPerfect);
        ScoreTypeCounts[judgement.Type] += count;
        if (isLate) NumOfLateScores += count;
        else if (judgement.TimeFromPerfect < -gameConfig.TopOfFunnelConfig.timingsSecsForTooEarly) NumOfTooEarlyScores += count;
        if (judgement.Kind is { } kind) InteractionTypeCounts[kind].Record(judgement.Type, judgement.Multiplier, isLate, count);
    }

    /// <summary>Replaces the note's previous score in the totals with its current score.</summary>
    void UpdateScoreForInteraction(Interaction interaction)
    {
        scoreDataForInteractions.TryGetValue(interaction, out var data);
        int score = interaction.Score, added = score - data.Score;
        data.Score = score;
        scoreDataForInteractions[interaction] = data;
        InteractionScore += added;
        TotalScore += added;
        gradingSystem?.SetLastInteractionScore(added, score);
    }
}
