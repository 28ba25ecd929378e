namespace Kestrine.Play.Score;

// What a note reports is judged, its points are written into the note, and then they are counted.
public sealed partial class GameScoring
{
    /// <summary>A judgement whose points are still to be written into the note.</summary>
    readonly record struct Judgement(
        Interaction Interaction, ScoreType ScoreType, float TimeFromPerfect, bool IsEnd, float Multiplier, bool WasRecorded,
        int BasePoints, int Points,
        ReduceStreakResult ReduceStreakResult);

    /// <summary>Of a touch that begins a note, or of what completes one that has no end of its own.</summary>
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
        var judgement = Judge(note, type, time, offset, false, songTime, kind, GetNameOfStart(note));
        note.SetStartScore(judgement.Points, type, judgement.BasePoints);
        // A flick's own windows are wider. Whether it counts as exact is judged as for a tap.
        note.SnapStartToPerfect = scoringData.ScoreTypesForSnapping.Contains(note is FlickInteraction ? typeByTime : type);
        return Count(judgement);
    }

    /// <summary>Only a swipe gives points then. All of them are counted together.</summary>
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
        var judgement = Judge(
            hold, GetScoreTypeForPerfectOffset(MathF.Abs(offset)), time, offset, true, songTime, GameInteractionType.HoldFlick,
            "ScoreHoldFlickFlickComplete");
        hold.SetSwipeScore(judgement.Points, judgement.BasePoints);
        return Count(judgement);
    }

    /// <summary>One inside a straight hold always gives the same; one on a path gives more the nearer the finger is.</summary>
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

    /// <summary>A note that was missed in a play that goes on.</summary>
    public ScoreInteractionResult InteractionMissed(Interaction interaction, double timeOfComplete)
    {
        var time = (float)(timeOfComplete - interaction.Info.StartExecuteTime);
        // A hold that was begun keeps what its start gave.
        var isEnd = interaction is HeldInteraction { IsBeingHandled: true };
        return Count(Judge(interaction, ScoreType.Miss, time, null, isEnd, timeOfComplete, GameInteractionType.Tap, "InteractionMissed"));
    }

    /// <summary>A touch that met no note.</summary>
    public ScoreInteractionResult IncorrectLaneHit(double songTime)
    {
        var reduced = CheckForStreakCancel(ScoreType.Miss, songTime);
        return CreateResult(null, ScoreType.Miss, 0, UpdateStreak(ScoreType.Miss), reduced);
    }

    Judgement Judge(
        Interaction interaction, ScoreType type, float time, float? offset, bool isEnd, double songTime, GameInteractionType? kind,
        string name)
    {
        Record(interaction, new(type, time, kind, CurrentStreakMultiplier), isEnd);
        if (VerboseScoreLogging) LogJudgement(name, type, time, offset);
        var reduced = CheckForStreakCancel(type, songTime);

        scoreDataForInteractions.TryGetValue(interaction, out var data);
        // A note that is played again keeps its first multiplier. Otherwise failing on purpose would pay.
        var recorded = featureFlags.StreakFailExploitFixEnabled ? isEnd ? data.EndMultiplier : data.StartMultiplier : null;
        var multiplier = recorded ?? CurrentStreakMultiplier;
        var basePoints = GetBasePoints(type);
        return new(
            interaction, type, time, isEnd, multiplier, recorded != null, basePoints, (int)Math.Round((double)(multiplier * basePoints)),
            reduced);
    }

    ScoreInteractionResult Count(in Judgement judgement)
    {
        var present = ScoringStreakTracker.CurrentScoringStreakData;
        UpdateStreakResult updated = new(false, false, present, present);
        if (!judgement.WasRecorded)
        {
            updated = UpdateStreak(judgement.ScoreType);
            scoreDataForInteractions.TryGetValue(judgement.Interaction, out var data);
            if (judgement.IsEnd) data.EndMultiplier = judgement.Multiplier;
            else data.StartMultiplier = judgement.Multiplier;
            scoreDataForInteractions[judgement.Interaction] = data;
        }
        UpdateScoreForInteraction(judgement.Interaction);
        return CreateResult(judgement.Interaction, judgement.ScoreType, judgement.TimeFromPerfect, updated, judgement.ReduceStreakResult);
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

    /// <summary>A miss has no offset.</summary>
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
}
