/*
 * Measures the memory that the HUD and the feedback view allocate while points, streaks and
 * judgements keep changing. Play runs the same 600 frames twice, and the thread's counter is read
 * around the second run only.
 */
namespace Kestrine.Screens.Tests.Play;

public sealed class AllocationTests : IDisposable
{
    readonly PlayScreensStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Scores_judgements_and_streaks_allocate_almost_no_memory()
    {
        var hud = stage.Add<RhythmGameHUD>("play/rhythm_game_hud");
        var feedback = stage.Add<RhythmGameAccuracyFeedback>("play/rhythm_game_accuracy_feedback_ui");
        stage.Get<Signal<RhythmGameDataChange_Event>>().Dispatch(
            new(stage.Get<TrackSplineData>(), stage.Get<TrackSplineBeatmapData>(), stage.Get<BeatmapInstance>()));
        hud.Setup();
        hud.Show();
        feedback.Enter();
        feedback.Setup();
        var colours = stage.Get<GameSongStreakColorData>();
        colours.SetupStreakColors(stage.Beatmap);
        var scoring = stage.Get<GameScoring>();
        var streak = 0;

        void Play(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                // Points come every twelfth frame, with APLUS at frames 0, 24, 48 and B at 12, 36,
                // 60. A milestone follows every sixtieth frame.
                if (i % 12 == 0)
                {
                    scoring.AddStageScore(37);
                    hud.MarkScoreDirtyForNextFrame();
                    hud.SetStreakCount(++streak % 10);
                    feedback.ShowFeedback(i % 24 == 0 ? ScoreType.APLUS : ScoreType.B, ScoreTypeTiming.Early);
                }
                if (i % 60 == 0) feedback.ShowStreakMilestone(colours.GetStreakColorData(i % 120 == 0 ? 0 : 1), 10 + streak);
                Engine.Frame();
            }
        }

        // Takes the costs of first use, such as compiling methods, so that they don't count.
        Play(600);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Play(600);
        // The limit of 2 bytes a frame allows less than 1,200 bytes for the whole run.
        var perFrame = (GC.GetAllocatedBytesForCurrentThread() - before) / 600.0;
        // The flash that is shown with each PERFECT+ allocates a few bytes. Nothing else may allocate memory.
        Assert.True(perFrame < 2, $"{perFrame} bytes a frame");
    }
}
