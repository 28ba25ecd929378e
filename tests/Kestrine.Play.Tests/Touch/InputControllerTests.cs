/*
 * Checks how an InputController turns raw touches into listener events, and which implementation a
 * name selects. A test calls Create, which binds an implementation and resolves the controller,
 * and then registers the Recorder. Touches go in through Input.Inject or the static
 * IOSNativeTouch.OnTouch and come out as events when a frame runs. The recorded lines are then
 * compared in order.
 */
using Kestrine.Game.Tests.Sound;

namespace Kestrine.Play.Tests.Touch;

public sealed class InputControllerTests : SoundTest
{
    /// <summary>Records the events that a listener receives, in their order.</summary>
    sealed class Recorder : InputListener
    {
        public readonly List<string> Events = [];
        /// <summary>
        /// Runs inside the start callback, so a test can read the touch at that moment and not only
        /// after the frame.
        /// </summary>
        public Action<TouchInput> OnStart = static _ => { };

        public void OnTouchStart(TouchInput touch)
        {
            Note("start", touch);
            OnStart(touch);
        }

        public void OnDragStart(TouchInput touch) => Note("drag start", touch);
        public void OnDragUpdate(TouchInput touch) => Note("drag", touch);
        public void OnDragEnd(TouchInput touch) => Note("drag end", touch);
        public void OnTouchEnd(TouchInput touch) => Note("end", touch);

        /// <summary>
        /// An active touch leaves a blank at the end, which TrimEnd removes. Expected lines without
        /// "inactive" therefore also prove that a touch is still active while its end is reported.
        /// </summary>
        void Note(string what, TouchInput touch) =>
            Events.Add(FormattableString.Invariant(
                $"{touch.FingerId} {what} {touch.LastPosition.X:0},{touch.LastPosition.Y:0} {(touch.Active ? "" : "inactive")}").TrimEnd());
    }

    readonly Recorder recorder = new();

    InputController Create<T>() where T : iInputControllerImplementation
    {
        Container.Bind<iInputControllerImplementation>().From<T>();
        Container.Bind<InputController>();
        return Container.Resolve<InputController>()!;
    }

    [Fact]
    public void A_touch_that_begins_and_ends_between_two_frames_is_reported_completely()
    {
        var input = Create<InputControllerImplementation_NativeTouch>();
        input.AddInputListener(recorder);
        // The second registration must have no effect, or the events would be recorded twice.
        input.AddInputListener(recorder);
        double age = 0;
        recorder.OnStart = touch => age = touch.LastSystemTimeDelta;
        // The coming frame ends 1/60 s from now, so a touch that begins after a quarter of it is
        // 0.75/60 s old when it is reported.
        Input.Inject(15, TouchPhase.Began, new(10, 20), Time.Unscaled + 0.25 / 60);
        Input.Inject(15, TouchPhase.Ended, new(12, 20), Time.Unscaled + 0.5 / 60);
        Frames(1);
        Assert.Equal(["15 start 10,20", "15 drag start 10,20", "15 drag end 12,20", "15 end 12,20"], recorder.Events);
        Assert.Equal(0.75 / 60, age, 1e-6);
        Assert.False(input.GetTouchInput(15).Active);
    }

    [Fact]
    public void Each_iOS_touch_keeps_its_finger_number_until_its_end_is_reported()
    {
        var input = Create<InputControllerImplementation_NativeIOS>();
        input.AddInputListener(recorder);
        // The vertical axis is turned over on the way: 0.75 becomes a quarter of the height, and 0
        // becomes the full height.
        IOSNativeTouch.OnTouch!(0x10, 0, 0.25f, 0.75f, 0);
        IOSNativeTouch.OnTouch(0x20, 0, 0, 0, 0);
        IOSNativeTouch.OnTouch(0x10, 7, 0, 0, 0);
        // The end of 0x10 has not been reported yet, so number 0 is still taken and this touch
        // gets 2. After the frame, 0x40 can reuse 0.
        IOSNativeTouch.OnTouch(0x30, 0, 1, 1, 0);
        Frames(1);
        IOSNativeTouch.OnTouch(0x40, 0, 1, 1, 0);
        Frames(1);
        var (width, height) = (Display.Width, Display.Height);
        Assert.Equal(
        [
            $"0 start {width / 4},{height / 4}", $"1 start 0,{height}", $"0 end 0,{height}", $"2 start {width},0", $"0 start {width},0",
        ], recorder.Events.Where(line => !line.Contains("drag")));

        // The handler is static and would outlive this test, so removing the last listener must
        // detach it.
        input.RemoveInputListener(recorder);
        Assert.Null(IOSNativeTouch.OnTouch);
    }

    /// <summary>
    /// Case matters, and a number is refused although Enum.TryParse would accept it. A name without
    /// a match falls back to NativeTouch.
    /// </summary>
    [Theory]
    [InlineData("VantorUI", InputControllerImplementationType.VantorUI)]
    [InlineData("Vantor", InputControllerImplementationType.Vantor)]
    [InlineData("vantorui", InputControllerImplementationType.NativeTouch)]
    [InlineData("2", InputControllerImplementationType.NativeTouch)]
    [InlineData("", InputControllerImplementationType.NativeTouch)]
    public void Only_an_exact_name_selects_another_input_implementation(string name, InputControllerImplementationType chosen) =>
        Assert.Equal(chosen, InputControllerFactory.GetInputImplementationOverride(name));
}
