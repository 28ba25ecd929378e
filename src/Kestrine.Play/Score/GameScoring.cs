namespace Kestrine.Play.Score;

/// <summary>
/// Judges what the player did, and keeps the play's score. A note that is played again after a rewind replaces what it gave before.
/// During a play it allocates nothing.
/// </summary>
public sealed partial class GameScoring(
    ScoringData scoringData, DeviceSettings deviceSettings, GameConfig gameConfig, DiInjector injector, GameScoringUtils gameScoringUtils,
    EventBus eventBus, BeatmapInstance beatmapInstance, FeatureFlags featureFlags, [Inject(Optional = true)] GradingSystem? gradingSystem)
{
    /// <summary>What one judgement has added to the counts.</summary>
    readonly record struct CountedJudgement(ScoreType Type, float TimeFromPerfect, GameInteractionType? Kind, float Multiplier);

    /// <summary>What one note has given, the multipliers with which it did, and what it counts as.</summary>
    struct InteractionScoringData
    {
        public int Score;
        public float? StartMultiplier, EndMultiplier;
        public CountedJudgement? Start, End;
    }

    internal static readonly ScoreType[] AllScoreTypes = Enum.GetValues<ScoreType>();

    Dictionary<Interaction, InteractionScoringData> scoreDataForInteractions = [];
    /// <summary>What had been counted at the last checkpoint.</summary>
    int notesBeforeStage, missesBeforeStage;

    public int InteractionScore { get; private set; }
    /// <summary>The checkpoints' bonuses.</summary>
    public int StageScore { get; private set; }
    public int TotalScore { get; private set; }
    /// <summary>How many checkpoints have been reached.</summary>
    public int StageCount { get; private set; }
    public int AbsoluteMaxScoreForStages { get; private set; }
    public int NumOfLateScores { get; set; }
    public int NumOfTooEarlyScores { get; set; }
    /// <summary>Touches that met no note.</summary>
    public int NumOfMissTaps { get; set; }
    public ScoreTypeDictionary<int> ScoreTypeCounts { get; } = new();
    public GameInteractionTypeDictionary<TrackedInteractionData> InteractionTypeCounts { get; } = new();
    /// <summary>Sets the multiplier; a break lowers it step by step.</summary>
    public StreakTracker ScoringStreakTracker { get; private set; } = null!;
    /// <summary>Any break resets it to 0.</summary>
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

    /// <summary>Makes room for this play's notes.</summary>
    public void InteractionsChanged(IReadOnlyCollection<Interaction> interactions) => scoreDataForInteractions = new(interactions.Count);

    /// <summary>For another attempt: nothing of the last one stays.</summary>
    public void ResetScore()
    {
        ScoringStreakTracker.ResetStreak();
        ScoringStreakTracker.ResetMaximum();
        UnblemishedStreakTracker.ResetStreak();
        UnblemishedStreakTracker.ResetMaximum();
        StageCount = TotalScore = StageScore = InteractionScore = notesBeforeStage = missesBeforeStage = 0;
        NumOfTooEarlyScores = NumOfMissTaps = NumOfLateScores = 0;
        scoreDataForInteractions.Clear();
        foreach (var data in InteractionTypeCounts.Values) data.Clear();
        foreach (var type in AllScoreTypes) ScoreTypeCounts[type] = 0;
    }

    /// <summary>The player has hit at least half of the notes since the last checkpoint.</summary>
    public bool HasPlayedStage
    {
        get
        {
            var (notes, misses) = (CountNotes() - notesBeforeStage, ScoreTypeCounts[ScoreType.Miss] - missesBeforeStage);
            return notes > 0 && misses * 2 <= notes;
        }
    }

    int CountNotes()
    {
        var notes = 0;
        foreach (var type in AllScoreTypes) notes += ScoreTypeCounts[type];
        return notes;
    }

    public void StarCollected(int starIndex)
    {
        StageCount = starIndex + 1;
        (notesBeforeStage, missesBeforeStage) = (CountNotes(), ScoreTypeCounts[ScoreType.Miss]);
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

    /// <summary>By the part of the half window that it was off. Checkpoints may widen or narrow the windows up to the next one.</summary>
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
        (var streak, var before) = (ScoringStreakTracker.StreakForMultipliers, ScoringStreakTracker.CurrentScoringStreakData);
        ScoringStreakTracker.ReduceStreak(songTime);
        UnblemishedStreakTracker.ResetStreak();
        return new(streak, true, before, ScoringStreakTracker.CurrentScoringStreakData);
    }

    ReduceStreakResult CheckForStreakCancel(ScoreType type, double songTime) => ScoringStreakTracker.CanReduceStreak(type, songTime)
        ? ReduceStreak(songTime)
        : new(0, false, ScoringStreakTracker.CurrentScoringStreakData, ScoringStreakTracker.CurrentScoringStreakData);

    UpdateStreakResult UpdateStreak(ScoreType type)
    {
        var before = ScoringStreakTracker.CurrentScoringStreakData;
        var milestone = ScoringStreakTracker.UpdateStreakForScoreType(type);
        var counter = ScoringStreakTracker.UpdateForStreakCounter(type);
        UnblemishedStreakTracker.UpdateStreakForScoreType(type);
        return new(milestone, counter, before, ScoringStreakTracker.CurrentScoringStreakData);
    }

    /// <summary>
    /// A note has one start and at most one end, however often the song goes back to it: another try takes the place of the last one.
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

    /// <summary>Counts what the note is worth by now in place of what it was worth before.</summary>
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
