/*
 * Lets a bot play a beatmap to check touches all the way from the input to the score. One class
 * turns on touch logging and reads the recorder's report once the play has a result. The other
 * selects the VantorUI input through a preference before the game is used, and checks that a
 * button keeps its touches from the game. Both do their own cleanup first and then call the base
 * class's Dispose.
 */
namespace Kestrine.Play.Tests;

public sealed class TouchMeasuringTests : PlayedGame, IDisposable
{
    static Model.App.FeatureFlagsConfig Flags => Config.GameConfig.FeatureFlags;

    /// <summary>
    /// Implementing the interface again makes a call through IDisposable arrive here. The inner
    /// Dispose() reaches the inherited method, because an explicit implementation can't be called
    /// by its simple name, so there is no recursion. The flags belong to the shared config and must
    /// be cleared for later tests.
    /// </summary>
    void IDisposable.Dispose()
    {
        Flags.EnableTouchBugDataLogging = Flags.LogTouchTimestampOffsets = null;
        Dispose();
    }

    [Fact]
    public void A_play_measures_the_delay_of_touches_if_a_feature_flag_is_on()
    {
        Flags.EnableTouchBugDataLogging = Flags.LogTouchTimestampOffsets = Flags.ApplyTouchTimestampOffsets;
        Open(Config.SongConfig.Beatmaps[0]);
        Run(new Bot(Play), () => Flow.Result != null);
        var report = Play.Resolve<TouchBugDataRecorder>()!.GenerateAnalyticsData();
        // The bot's touches happen between two frames.
        Assert.InRange(report.average_touch_start_timestamp_offset, 0.001, 1 / 60.0);
        // The largest offset can't be below the average. The small extra allows for rounding at
        // the length of one frame, about 16.7 ms.
        Assert.InRange(report.max_touch_start_timestamp_offset, report.average_touch_start_timestamp_offset, 1 / 60.0 + 1e-6);
        Assert.True(report.touch_offset_delta_from_perfect > 0, "Time stamps bring taps closer to perfect.");
    }
}

public sealed class TouchesThroughTheUITests() : PlayedGame(() =>
{
    DeveloperRun.Begin(typeof(PlayedGame).Assembly);
    Prefs.SetString("OverrideInputImplementationName", "VantorUI");
}), IDisposable
{
    void IDisposable.Dispose()
    {
        DeveloperRun.End();
        Dispose();
    }

    [Fact]
    public void A_play_does_not_receive_touches_on_buttons()
    {
        Open(Config.SongConfig.Beatmaps[0]);
        Bot bot = new(Play);
        // While the interface is locked, it ignores touches.
        Run(null, () => !Session.Resolve<InteractionLocker>()!.Locked);
        Run(bot, () => Controller.SongTime > 10);
        Assert.Equal((0, true), (Scoring.ScoreTypeCounts[ScoreType.Miss], Scoring.ScoreTypeCounts[ScoreType.APLUS] > 5));

        var starts = 0;
        Listener listener = new(() => starts++);
        // Registered after the bot has played, so that the count holds just the touches injected
        // below.
        Session.Resolve<InputController>()!.AddInputListener(listener);
        var pause = SceneObject.FindAll<UIButton>().Single(button => button.Object.Name == "Pause");
        // The first place is on the button and must not reach the listener, while the second is
        // away from it and must, which gives one start. Cancelling each touch frees finger 5 for
        // the next.
        foreach (var place in new[] { pause.Rect.ScreenArea.Center, new(10, 10) })
        {
            Input.Inject(5, TouchPhase.Began, place);
            Input.Inject(5, TouchPhase.Canceled, place);
        }
        Engine.Frame();
        Assert.Equal(1, starts);
    }

    sealed class Listener(Action onStart) : InputListener
    {
        public void OnTouchStart(TouchInput touch) => onStart();
        public void OnDragStart(TouchInput touch) { }
        public void OnDragUpdate(TouchInput touch) { }
        public void OnDragEnd(TouchInput touch) { }
        public void OnTouchEnd(TouchInput touch) { }
    }
}
