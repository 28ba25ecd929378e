/*
 * Checks what happens within a frame: the order of its phases, time, background work, quitting and
 * input. Tests send platform events or inject input, run frames with the helpers of the base class
 * and then look at the state of the engine or at the words collected in heard. An event that is
 * sent takes effect only when the next frame runs, so the order of sending and running matters.
 */
using System.Numerics;
using Vantor.Animation;
using Vantor.Platforms;

namespace Vantor.Tests.Core;

public sealed class FrameTests : EngineTest
{
    readonly List<string> heard = [];

    sealed class Worker : Component
    {
        /// <summary>
        /// Tests that only need a component to be updated leave this null, and the callbacks then
        /// do nothing.
        /// </summary>
        public Action<string>? Say;
        protected override void OnUpdate() => Say?.Invoke("update");
        protected override void OnLateUpdate() => Say?.Invoke("late");
        protected override void OnDestroyed() => Say?.Invoke("destroyed");
        protected override void OnPaused(bool paused) => Say?.Invoke("paused " + paused);
        protected override void OnQuit() => Say?.Invoke("quit");
    }

    [Fact]
    public void The_phases_of_a_frame_run_in_a_fixed_order()
    {
        var worker = new SceneObject().Add<Worker>(w => w.Say = heard.Add);
        Engine.AfterLateUpdate += () => heard.Add("sound");
        Input.KeyEvent += (_, _, _) => heard.Add("input");
        System.Collections.IEnumerator Steps()
        {
            // A routine runs up to its first yield when it is started. This yield moves "routine"
            // into the tested frame.
            yield return null;
            heard.Add("routine");
            yield return WaitForDrawing.Instance;
            heard.Add("drawn");
        }
        Routine.Start(Steps());
        MainThread.Post(() => heard.Add("posted"));
        // The delay is shorter than a frame of 1/60 s, so it ends within the one frame that is
        // run.
        Tweens.Delay(0.001f, () => heard.Add("tween"));
        // Destruction waits for the end of the frame, so the worker still gets its update and late
        // update before "destroyed".
        worker.Object.Destroy();
        Platform.Send(new(PlatformEventKind.KeyDown, 0, Key: Key.A));
        Frames();
        Assert.Equal(["input", "posted", "update", "routine", "tween", "late", "sound", "destroyed", "drawn"], heard);
    }

    [Fact]
    public async Task The_code_after_an_await_runs_on_the_main_thread()
    {
        var main = Environment.CurrentManagedThreadId;
        var resumed = 0;
        async Task Work()
        {
            await Background.Run(() => Assert.NotEqual(main, Environment.CurrentManagedThreadId));
            resumed = Environment.CurrentManagedThreadId;
        }
        var work = Work();
        // The continuation is run by a frame on the main thread, so blocking on the task here
        // would wait forever.
        FramesUntil(() => work.IsCompleted);
        Assert.Equal(main, resumed);
        await work;
    }

    [Fact]
    public void Simulated_time_stops_while_a_background_job_runs()
    {
        using var release = new ManualResetEventSlim();
        var job = Background.Run(release.Wait);
        // The job is blocked until release is set, so these ten frames mustn't advance the time.
        Frames(10);
        Assert.Equal(0, Time.Now);
        release.Set();
        FramesUntil(() => !Background.IsBusy);
        var now = Time.Now;
        var utc = Time.UtcNow = new(2030, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        Time.Scale = 0.5f;
        // 60 frames of 1/60 s make 1 s. The scale of 0.5 halves the advance of Time.Now but not
        // that of Time.UtcNow.
        Frames(60);
        Assert.Equal(0.5, Time.Now - now, 1e-4);
        Assert.Equal(1, (Time.UtcNow - utc).TotalSeconds, 1e-4);
    }

    [Fact]
    public void The_game_is_paused_and_its_preferences_are_saved_before_it_quits()
    {
        new SceneObject().Add<Worker>(w => w.Say = heard.Add);
        Prefs.SetInt("a", 1);
        Engine.Quitting += () => heard.Add("quitting");
        Platform.Send(new(PlatformEventKind.QuitRequested, 0));
        Frames();
        // The request doesn't cut the frame short: the update and late update come first, then the
        // pause and the two quit notices.
        Assert.Equal(["update", "late", "paused True", "quitting", "quit"], heard);
        Assert.True(Platform.HasQuit);
        Assert.True(File.Exists(Path.Combine(Platform.DataFolder, "prefs.json")));
    }

    [Fact]
    public void A_frame_without_new_input_allocates_nothing()
    {
        for (var i = 0; i < 50; i++)
        {
            var o = new SceneObject();
            o.Add<Worker>();
            o.Add<Mover>();
        }
        System.Collections.IEnumerator Forever()
        {
            while (true) yield return null;
        }
        Routine.Start(Forever());
        Platform.Send(new(PlatformEventKind.TouchBegan, 0, 0, new(1, 1)));
        // The first frames may allocate while the engine warms up. The touch stays down
        // throughout, so a held finger must cost nothing either.
        Frames(100);
        Assert.Equal(0, AllocatedBytes.Of(() => Frames(100)));
    }

    sealed class Mover : Component
    {
        protected override void OnUpdate()
        {
            // Moving the object in each frame and then reading its matrix includes the work of a
            // changed placement in the measurement.
            Object.LocalPosition += new Vector3(Time.Delta);
            _ = Object.LocalToWorld;
        }
    }

    // Input

    [Fact]
    public void A_touch_that_begins_and_ends_within_a_frame_is_reported()
    {
        Platform.Send(new(PlatformEventKind.TouchMoved, 0, 0, new(5, 5))); // a mouse that only hovers
        Platform.Send(new(PlatformEventKind.TouchBegan, 0, 0, new(10, 10)));
        Platform.Send(new(PlatformEventKind.TouchMoved, 0, 0, new(12, 10)));
        Platform.Send(new(PlatformEventKind.TouchEnded, 0, 0, new(13, 10)));
        Frames();
        // The hover before the touch began isn't reported, so there are three events and not four.
        Assert.Equal([TouchPhase.Began, TouchPhase.Moved, TouchPhase.Ended], Input.TouchEvents.ToArray().Select(t => t.Phase));
        // The delta covers the whole frame, from x = 10 where the touch began to x = 13 where it
        // ended.
        Assert.Equal(new Vector2(3, 0), Assert.Single(Input.Touches.ToArray()).Delta);
        Frames();
        Assert.True(Input.Touches.IsEmpty && Input.TouchEvents.IsEmpty);
    }

    [Theory]
    [InlineData(PlatformEventKind.TouchBegan), InlineData(PlatformEventKind.KeyDown), InlineData(PlatformEventKind.Wheel)]
    [InlineData(PlatformEventKind.FocusGained), InlineData(PlatformEventKind.Restored)]
    public void The_game_is_no_longer_idle_after_any_input_or_a_switch_to_its_window(PlatformEventKind what)
    {
        Platform.Send(new(what, 0, 0, new(1, 1), Key: Key.Down));
        Frames();
        Assert.False(Input.IsIdle);
        Frames();
        // Only a touch lasts: it is still held in the second frame, whereas the other events count
        // for a single frame.
        Assert.Equal(what == PlatformEventKind.TouchBegan, !Input.IsIdle);
        Platform.Send(new(PlatformEventKind.TouchEnded, 0, 0, new(1, 1)));
        Frames(2);
        Assert.True(Input.IsIdle);
    }

    [Fact]
    public void Touches_and_keys_are_released_only_once_if_the_window_loses_the_focus()
    {
        Platform.Send(new(PlatformEventKind.TouchBegan, 0, 3, new(10, 10)));
        Platform.Send(new(PlatformEventKind.KeyDown, 0, Key: Key.Space));
        Frames();
        Assert.True(Input.IsDown(Key.Space) && Input.AnyTouchDown);
        Platform.Send(new(PlatformEventKind.FocusLost, 0));
        // The loss of focus has already cancelled this touch, so its late end mustn't add a second
        // event.
        Platform.Send(new(PlatformEventKind.TouchEnded, 0, 3, new(10, 10)));
        Frames();
        var touch = Assert.Single(Input.TouchEvents.ToArray());
        Assert.Equal((TouchPhase.Canceled, new Vector2(10, 10)), (touch.Phase, touch.Position));
        Assert.True(Input.WentUp(Key.Space) && !Input.AnyTouchDown);
    }

    [Fact]
    public void Later_input_is_still_handled_after_an_exception_in_a_key_listener()
    {
        Input.KeyEvent += (_, _, _) => throw new InvalidOperationException("broken");
        Display.Resized += () => throw new InvalidOperationException("broken too");
        Platform.Send(new(PlatformEventKind.KeyDown, 0, Key: Key.A));
        Platform.Resize(100, 200);
        Platform.Send(new(PlatformEventKind.TouchBegan, 0, 0, new(1, 1)));
        Frames();
        Assert.True(Input.AnyTouchDown);
        // Both listeners failed, one error each. Taking the errors also keeps Dispose from failing
        // the test because of them.
        Assert.Equal(2, TakeErrors().Count);
    }

    [Fact]
    public void A_touch_injected_by_a_key_listener_is_reported_in_the_same_frame()
    {
        // The listener turns the key press into a touch and passes on its time, so 0.25 must
        // arrive unchanged in the touch event.
        Input.KeyEvent += (_, down, time) => Input.Inject(7, down ? TouchPhase.Began : TouchPhase.Ended, new(1, 2), time);
        Input.Inject(Key.F, true, 0.25);
        Frames();
        var touch = Assert.Single(Input.TouchEvents.ToArray());
        Assert.Equal((7, TouchPhase.Began, 0.25), (touch.Id, touch.Phase, touch.Time));
    }
}
