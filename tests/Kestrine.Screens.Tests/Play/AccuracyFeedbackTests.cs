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

    string ShownWords() => string.Join(" ", feedback.GetAllInChildren<AccuracyFeedbackText>()
        .Where(word => word.Get<Canvas>()!.Enabled && word.Alpha > 0).Select(word => word.GetInChildren<TamberText>()!.Text));

    [Fact]
    public void Of_notes_that_were_hit_together_the_last_is_named_two_frames_later()
    {
        feedback.ShowFeedback(ScoreType.A, ScoreTypeTiming.Early);
        feedback.ShowFeedback(ScoreType.APLUS, ScoreTypeTiming.Early);
        feedback.ShowFeedback(ScoreType.B, ScoreTypeTiming.Late);
        stage.Frames();
        Assert.Equal("", ShownWords());
        stage.Frames(3);
        Assert.Equal("GREAT", ShownWords());
        stage.Frames(90);
        Assert.Equal("", ShownWords());
    }

    [Fact]
    public void A_miss_in_the_same_burst_waits_its_turn()
    {
        feedback.ShowMissedFeedback();
        feedback.ShowFeedback(ScoreType.C, ScoreTypeTiming.Early);
        stage.Frames(2);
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
        Assert.NotEqual(milestones[^1].ScoreMultiplier, left.ScoreMultiplier);
        feedback.ShowStreakReduction(left);
        stage.Frames(2);
        var texts = feedback.GetAllInChildren<TamberText>().Where(text => text.IsActiveAndEnabled).Select(text => text.Text).ToArray();
        Assert.Contains("STREAK LOST", texts);
        Assert.Contains("×" + left.ScoreMultiplier, texts);
    }

    [Fact]
    public void A_stage_says_what_it_paid_and_none_when_the_song_runs_alone()
    {
        var bonus = feedback.Object.Find("Visuals/View/Stage/Bonus")!.Get<TamberText>()!;
        feedback.ShowStageComplete(0, 2000);
        Assert.Equal("+2,000", bonus.Text);
        feedback.ShowStageComplete(1, 0);
        Assert.Equal("", bonus.Text);
    }
}
