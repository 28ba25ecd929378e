namespace Kestrine.Play.Score;

// What a note reports is judged, its points are written into the note, and then they are counted. Only the writing differs from kind to
// kind.
public sealed partial class GameScoring
{
    /// <summary>A judgement whose points are still to be written into the note.</summary>
    readonly record struct Judgement(
        Interaction Interaction, ScoreType ScoreType, float TimeFromPerfect, bool IsEnd, float Multiplier, bool WasRecorded,
        int BasePoints, int Points,
        ReduceStreakResult ReduceStreakResult);

    public ScoreInteractionResult ScoreTap(TapInteraction tap, double timeOfComplete)
    {
        var judgement = JudgeStart(tap, timeOfComplete, GameInteractionType.Tap, "ScoreTap");
        tap.SetTapScore(judgement.Points, judgement.ScoreType);
        return Count(judgement);
    }

    public ScoreInteractionResult ScoreHoldStart(HoldInteraction hold, double timeOfStart)
    {
        var judgement = JudgeStart(hold, timeOfStart, null, "ScoreHoldStart");
        hold.SetHoldStartScore(judgement.Points, judgement.ScoreType);
        return Count(judgement);
    }

    public ScoreInteractionResult ScoreHoldFlickStart(HoldFlickInteraction holdFlick, double timeOfStart)
    {
        var judgement = JudgeStart(holdFlick, timeOfStart, null, "ScoreHoldFlickStart");
        holdFlick.SetHoldFlickStartScore(judgement.Points, judgement.ScoreType);
        return Count(judgement);
    }

    public ScoreInteractionResult ScoreFlickComplete(FlickInteraction flick, double timeOfComplete)
    {
        (var time, var offset) = GetOffset(flick, timeOfComplete, flick.Info.StartExecuteTime);
        var judgement = Judge(flick, GetScoreTypeForFlickPerfectOffset(MathF.Abs(offset)), time, offset, false, timeOfComplete,
            GameInteractionType.Flick, "ScoreFlickComplete");
        flick.SetFlickScore(judgement.Points, judgement.ScoreType, judgement.BasePoints);
        // A flick's own windows are wider. Whether it counts as exact is judged as for a tap.
        Snap(flick, GetScoreTypeForPerfectOffset(MathF.Abs(offset)));
        return Count(judgement);
    }

    /// <summary>Judged by how near the finger is to the note's path.</summary>
    public ScoreInteractionResult ScoreSwitchHoldStart(SwitchHoldInteraction switchHold, double timeOfStart, ScoreType scoreType)
    {
        var judgement = JudgeStart(switchHold, timeOfStart, null, "ScoreHoldStart", scoreType);
        switchHold.SetHoldStartScore(judgement.Points, scoreType, judgement.BasePoints);
        return Count(judgement);
    }

    public ScoreInteractionResult ScoreSwitchHoldFlickStart(
        SwitchHoldFlickInteraction switchHoldFlick, double timeOfStart, ScoreType scoreType)
    {
        var judgement = JudgeStart(switchHoldFlick, timeOfStart, null, "ScoreHoldStart", scoreType);
        switchHoldFlick.SetSwitchHoldFlickStartScore(judgement.Points, scoreType, judgement.BasePoints);
        return Count(judgement);
    }

    public ScoreInteractionResult ScoreHoldFlickFlickComplete(HoldFlickInteraction holdFlick, double timeOfComplete)
    {
        var judgement = JudgeEnd(holdFlick, timeOfComplete);
        holdFlick.SetHoldFlickFlickScore(judgement.Points);
        return Count(judgement);
    }

    public ScoreInteractionResult ScoreSwitchHoldFlickFlickComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfComplete)
    {
        var judgement = JudgeEnd(switchHoldFlick, timeOfComplete);
        switchHoldFlick.SetSwitchHoldFlickFlickScore(judgement.Points, judgement.BasePoints);
        return Count(judgement);
    }

    public ScoreInteractionResult ScoreHoldEndComplete(HoldInteraction hold, double timeOfComplete) =>
        RecordEnd(hold, timeOfComplete, GameInteractionType.Hold);

    public ScoreInteractionResult ScoreSwitchHoldEndComplete(SwitchHoldInteraction switchHold, double timeOfComplete) =>
        RecordEnd(switchHold, timeOfComplete, GameInteractionType.SwitchHold);

    // A beat inside a straight hold always gives the same. In one that changes lanes it gives more the nearer the finger is.

    public void ScoreHoldIntermediateBeat(HoldInteraction hold, int beatIndex) => ScoreBeat(hold, beatIndex, BeatScore);
    public void ScoreHoldFlickIntermediateBeat(HoldFlickInteraction holdFlick, int beatIndex) => ScoreBeat(holdFlick, beatIndex, BeatScore);

    public void ScoreSwitchHoldIntermediateBeat(SwitchHoldInteraction switchHold, int beatIndex, ScoreType scoreType) =>
        ScoreBeat(switchHold, beatIndex, GetBeatScore(scoreType));

    public void ScoreSwitchHoldFlickIntermediateBeat(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, ScoreType scoreType) =>
        ScoreBeat(switchHoldFlick, beatIndex, GetBeatScore(scoreType));

    int BeatScore => gameConfig.TopOfFunnelConfig.ScoreForHoldIntermediateBeat;
    int GetBeatScore(ScoreType type) =>
        scoringData.ScoreTypeDataByScoreType.TryGetValue(type, out var data) ? data.IntermediateBeatScore : 0;

    /// <summary>A note that was missed in a play that goes on.</summary>
    public ScoreInteractionResult InteractionMissed(Interaction interaction, double timeOfComplete)
    {
        var time = (float)(timeOfComplete - interaction.Info.StartExecuteTime);
        return Count(Judge(interaction, ScoreType.Miss, time, null, false, timeOfComplete, GameInteractionType.Tap, "InteractionMissed"));
    }

    /// <summary>A touch that met no note.</summary>
    public ScoreInteractionResult IncorrectLaneHit(double songTime)
    {
        var reduced = CheckForStreakCancel(ScoreType.Miss, songTime);
        return CreateResult(null, ScoreType.Miss, 0, UpdateStreak(ScoreType.Miss), reduced);
    }

    /// <summary>By its time, unless the note has judged the touch itself.</summary>
    Judgement JudgeStart(Interaction interaction, double songTime, GameInteractionType? kind, string name, ScoreType? known = null)
    {
        (var time, var offset) = GetOffset(interaction, songTime, interaction.Info.StartExecuteTime);
        var judgement = Judge(
            interaction, known ?? GetScoreTypeForPerfectOffset(MathF.Abs(offset)), time, offset, false, songTime, kind, name);
        Snap(interaction, judgement.ScoreType);
        return judgement;
    }

    // Swipes at the end of any hold are counted together.
    Judgement JudgeEnd(HeldInteraction interaction, double songTime)
    {
        (var time, var offset) = GetOffset(interaction, songTime, interaction.Info.EndExecuteTime);
        return Judge(
            interaction, GetScoreTypeForPerfectOffset(MathF.Abs(offset)), time, offset, true, songTime, GameInteractionType.HoldFlick,
            "ScoreHoldFlickFlickComplete");
    }

    Judgement Judge(
        Interaction interaction, ScoreType type, float time, float? offset, bool isEnd, double songTime, GameInteractionType? kind,
        string name)
    {
        RecordScoreType(type, time);
        if (kind is { } known) RecordInteractionType(known, type, time);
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

    ScoreInteractionResult RecordEnd(HeldInteraction interaction, double timeOfComplete, GameInteractionType kind)
    {
        var time = (float)(timeOfComplete - interaction.Info.EndExecuteTime);
        RecordInteractionType(kind, ScoreType.None, time);
        var present = ScoringStreakTracker.CurrentScoringStreakData;
        return CreateResult(interaction, ScoreType.None, time, new(false, false, present, present), new(0, false, present, present));
    }

    ScoreInteractionResult CreateResult(
        Interaction? interaction, ScoreType type, float time, in UpdateStreakResult updated, in ReduceStreakResult reduced) =>
        new(
            interaction, type, time, updated, reduced, ScoringStreakTracker.StreakForMultipliers,
            UnblemishedStreakTracker.StreakForMultipliers);

    void ScoreBeat(HeldInteraction hold, int beatIndex, int points)
    {
        LogBeat(hold is HoldFlickInteraction ? "ScoreHoldFlickIntermediateBeat" : "ScoreHoldIntermediateBeat", beatIndex);
        hold.SetIntermediateBeatScore(beatIndex, points);
        UpdateScoreForInteraction(hold);
    }

    int GetBasePoints(ScoreType type)
    {
        if (type == ScoreType.Miss) return 0;
        return scoringData.ScoreTypeDataByScoreType.TryGetValue(type, out var data)
            || scoringData.ScoreTypeDataByScoreType.TryGetValue(ScoreType.C, out data) ? data.Score : 0;
    }

    void Snap(Interaction interaction, ScoreType type) => interaction.SnapStartToPerfect = scoringData.ScoreTypesForSnapping.Contains(type);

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

    void LogBeat(string name, int beatIndex)
    {
        if (VerboseScoreLogging) Logger.Log(Logger.Start.Write(name).Write(", intermediateBeatIndex:").Write(beatIndex), "Scoring");
    }
}
