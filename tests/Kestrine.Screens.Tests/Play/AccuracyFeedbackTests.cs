/*
 * Asks the feedback view for judgements, streak changes and bonuses and reads back the words a
 * player would see. The constructor loads the texts, adds the view, and calls Enter and Setup
 * before the first request. Judgements appear some frames after they were asked for, so the tests
 * count frames exactly.
 */
namespace Kestrine.Screens.Tests.Play;

public sealed class AccuracyFeedbackTests : IDisposable
{
    readonly PlayScreensStage stage = new();
    readonly RhythmGameAccuracyFeedback feedback;

    public AccuracyFeedbackTests()
    {
        TamberLang.Init(new LangConfigHandle(stage.Config.Root, new()).Data, new MemoryPrefsStorage(), static () => "en");
        feedback = stage.Add<RhythmGameAccuracyFeedback>("play/rhythm_game_accuracy_feedback_ui");
        feedback.Enter();
        feedback.Setup();
        stage.Frames(2);
    }

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// A word counts as visible if its canvas is enabled and it isn't fully transparent. Two
    /// visible words would both be in the result, so a comparison with one word also rules out a
    /// second.
    /// </summary>
    string ShownWords() => string.Join(" ", feedback.GetAllInChildren<AccuracyFeedbackText>()
        .Where(word => word.Get<Canvas>()!.Enabled && word.Alpha > 0).Select(word => word.GetInChildren<TamberText>()!.Text));

    [Fact]
    public void Only_the_last_judgement_is_shown_if_several_notes_are_hit_together()
    {
        feedback.ShowFeedback(ScoreType.A, ScoreTypeTiming.Early);
        feedback.ShowFeedback(ScoreType.APLUS, ScoreTypeTiming.Early);
        feedback.ShowFeedback(ScoreType.B, ScoreTypeTiming.Late);
        stage.Frames();
        // Nothing is visible after one frame, which leaves time for later judgements to replace
        // earlier ones. Three frames on, B alone appears, as GREAT.
        Assert.Equal("", ShownWords());
        stage.Frames(3);
        Assert.Equal("GREAT", ShownWords());
        stage.Frames(90);
        Assert.Equal("", ShownWords());
    }

    [Fact]
    public void A_hit_is_shown_before_a_miss_if_both_fall_into_the_same_frame()
    {
        feedback.ShowMissedFeedback();
        feedback.ShowFeedback(ScoreType.C, ScoreTypeTiming.Early);
        stage.Frames(2);
        // Looks at the canvas alone, not at the transparency, and Single fails if the miss is
        // already on.
        var first = feedback.GetAllInChildren<AccuracyFeedbackText>().Single(word => word.Get<Canvas>()!.Enabled);
        Assert.Equal("GOOD", first.GetInChildren<TamberText>()!.Text);
        stage.Frames(3);
        Assert.Equal("MISS", ShownWords());
    }

    [Fact]
    public void A_lost_streak_shows_the_multiplier_that_is_left()
    {
        var colours = stage.Get<GameSongStreakColorData>();
        colours.SetupStreakColors(stage.Beatmap);
        var milestones = stage.Get<GameScoring>().ScoringStreakTracker.StreakMilestonesData;
        feedback.ShowStreakMilestone(colours.GetStreakColorData(milestones.Length - 1), 50);
        var left = colours.GetStreakColorData(milestones.Length - 2);
        // If both steps had the same multiplier, the text below couldn't show which of them is
        // meant.
        Assert.NotEqual(milestones[^1].ScoreMultiplier, left.ScoreMultiplier);
        feedback.ShowStreakReduction(left);
        stage.Frames(2);
        var texts = feedback.GetAllInChildren<TamberText>().Where(text => text.IsActiveAndEnabled).Select(text => text.Text).ToArray();
        Assert.Contains("STREAK LOST", texts);
        Assert.Contains("×" + left.ScoreMultiplier, texts);
    }

    [Fact]
    public void A_completed_stage_shows_its_bonus_unless_the_bonus_is_zero()
    {
        var bonus = feedback.Object.Find("Visuals/View/Stage/Bonus")!.Get<TamberText>()!;
        feedback.ShowStageComplete(0, 2000);
        Assert.Equal("+2,000", bonus.Text);
        // A bonus of zero must also clear the "+2,000" that the call before has left.
        feedback.ShowStageComplete(1, 0);
        Assert.Equal("", bonus.Text);
    }
}
