namespace Kestrine.Play.Score;

/// <summary>
/// Judges what the player did, and keeps the play's score. A note that is played again after a rewind replaces what it gave before.
/// During a play it allocates nothing.
/// </summary>
public sealed class GameScoring(
    ScoringData scoringData, DeviceSettings deviceSettings, GameConfig gameConfig, DiInjector injector, GameScoringUtils gameScoringUtils,
    EventBus eventBus, BeatmapInstance beatmapInstance, FeatureFlags featureFlags, [Inject(Optional = true)] GradingSystem? gradingSystem)
{
    /// <summary>What one judgement has added to the counts.</summary>
    readonly record struct CountedJudgement(ScoreType Type, float TimeFromPerfect, GameInteractionType? Kind, float Multiplier);

    /// <summary>A note's score so far, the multipliers that it was scored with, and the judgements that were counted for it.</summary>
    struct InteractionScoringData
    {
        public int Score;
        public float? StartMultiplier, EndMultiplier;
        public CountedJudgement? Start, End;
    }

    internal static readonly ScoreType[] AllScoreTypes = Enum.GetValues<ScoreType>();

    Dictionary<Interaction, InteractionScoringData> scoreDataForInteractions = [];

    public int InteractionScore { get; private set; }
    /// <summary>The checkpoints' bonuses.</summary>
    public int StageScore { get; private set; }
    public int TotalScore { get; private set; }
    /// <summary>How many checkpoints the song has passed.</summary>
    public int StageCount { get; private set; }
    /// <summary>
    /// How many of the passed checkpoints give a bonus: none before the player has hit a note, or a song left alone would earn coins and a
    /// score.
    /// </summary>
    public int EarnedStageCount { get; private set; }
    public int AbsoluteMaxScoreForStages { get; private set; }
    public int NumOfLateScores { get; set; }
    public int NumOfTooEarlyScores { get; set; }
    /// <summary>Touches that met no note.</summary>
    public int NumOfMissTaps { get; set; }
    public ScoreTypeDictionary<int> ScoreTypeCounts { get; } = new();
    public GameInteractionTypeDictionary<TrackedInteractionData> InteractionTypeCounts { get; } = new();
    /// <summary>The streak that sets the multiplier. A break lowers it step by step.</summary>
    public StreakTracker ScoringStreakTracker { get; private set; } = null!;
    /// <summary>The streak that any break resets to 0.</summary>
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

    /// <summary>Resets all scores, streaks and counts for another attempt.</summary>
    public void ResetScore()
    {
        ScoringStreakTracker.ResetStreak();
        ScoringStreakTracker.ResetMaximum();
        UnblemishedStreakTracker.ResetStreak();
        UnblemishedStreakTracker.ResetMaximum();
        StageCount = EarnedStageCount = TotalScore = StageScore = InteractionScore = 0;
        NumOfTooEarlyScores = NumOfMissTaps = NumOfLateScores = 0;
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

    // What a note reports is judged, its points are written into the note, and then they are counted.

    /// <summary>Scores the touch that begins a hold, or the whole of a tap or swipe.</summary>
    public ScoreInteractionResult ScoreStart(Interaction note, double songTime)
    {
        (var time, var offset) = GetOffset(note, songTime, note.TimeForPerfect);
        var typeByTime = GetScoreTypeForPerfectOffset(MathF.Abs(offset));
        var type = note switch
        {
            // By how near the finger is to the note's path.
            SwitchInteraction ribbon => ribbon.LastScoreType,
            FlickInteraction => GetScoreTypeForFlickPerfectOffset(MathF.Abs(offset)),
            _ => typeByTime,
        };
        // Holds are counted when they end.
        GameInteractionType? kind = note is HeldInteraction ? null : note.Info.InteractionType;
        // A flick's own windows are wider. Whether it counts as exact is judged as for a tap.
        note.SnapStartToPerfect = scoringData.ScoreTypesForSnapping.Contains(note is FlickInteraction ? typeByTime : type);
        return Judge(note, type, time, offset, false, songTime, kind, GetNameOfStart(note));
    }

    /// <summary>Scores the end of a hold. Only a swipe gives points; other ends are just counted.</summary>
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
        // Reports have one count for the swipes of all holds, also of switch holds.
        return Judge(
            hold, GetScoreTypeForPerfectOffset(MathF.Abs(offset)), time, offset, true, songTime, GameInteractionType.HoldFlick,
            "ScoreHoldFlickFlickComplete");
    }

    /// <summary>
    /// Scores a beat inside a hold. A straight hold's beats always give the same; a switch hold's give more, the nearer the finger is to
    /// the path.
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

    /// <summary>Scores a note that was missed in a play that goes on.</summary>
    public ScoreInteractionResult InteractionMissed(Interaction interaction, double timeOfComplete)
    {
        var time = (float)(timeOfComplete - interaction.Info.StartExecuteTime);
        // A hold that was begun keeps what its start gave.
        var isEnd = interaction is HeldInteraction { IsBeingHandled: true };
        // Reports count all missed notes among the taps.
        return Judge(interaction, ScoreType.Miss, time, null, isEnd, timeOfComplete, GameInteractionType.Tap, "InteractionMissed");
    }

    /// <summary>Scores a touch that hit no note.</summary>
    public ScoreInteractionResult IncorrectLaneHit(double songTime)
    {
        var reduced = CheckForStreakCancel(ScoreType.Miss, songTime);
        return CreateResult(null, ScoreType.Miss, 0, UpdateStreak(ScoreType.Miss), reduced);
    }

    /// <summary>Writes the points into the note, and counts them. A miss has no offset, and doesn't change the note's points.</summary>
    ScoreInteractionResult Judge(
        Interaction note, ScoreType type, float time, float? offset, bool isEnd, double songTime, GameInteractionType? kind, string name)
    {
        Record(note, new(type, time, kind, CurrentStreakMultiplier), isEnd);
        if (VerboseScoreLogging) LogJudgement(name, type, time, offset);
        var reduced = CheckForStreakCancel(type, songTime);

        scoreDataForInteractions.TryGetValue(note, out var data);
        // A note that is played again keeps its first multiplier. Otherwise failing on purpose would pay.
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

    /// <summary>Seconds from perfect, and the same as a part of the half window.</summary>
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
    /// Returns the judgement for an offset, a fraction of the half scoring window. Checkpoints may widen or narrow the windows up to the
    /// next one.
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
        // Just after a break, another one doesn't lower the multiplier, but it still ends the unblemished streak.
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

    /// <summary>Replaces the note's previous score by its current one in the totals.</summary>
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
