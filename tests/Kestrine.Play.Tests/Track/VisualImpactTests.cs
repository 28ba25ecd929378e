/*
 * Tests the visual impacts of a chart: which ones a device shows, how their animations are reused,
 * how their intensity is reported, and the splines that objects can move along. The queue collects
 * impacts, chooses among them when fired and calls the connected triggers; recording triggers make
 * that choice visible. The animation test uses the real templates and runs frames until they
 * finish. The intensity test wires up a monitor and an overlay by hand and reads the result from
 * both the overlay and the log.
 */
using Kestrine.Game.Developer;
using Kestrine.Game.Sound;
using Quillon.Serialisation;

namespace Kestrine.Play.Tests.Track;

public sealed class VisualImpactTests : PlayTest
{
    sealed class RecordingTrigger : VisualizerActionTrigger
    {
        /// <summary>
        /// Can be replaced by a list shared between several triggers, so that the order across them
        /// is recorded too.
        /// </summary>
        public List<string> Fired = [];
        public override void SetColors(Color baseColor, Color darkColor) { }
        public override void TriggerActions() => Fired.Add(Object.Name);
    }

    /// <summary>
    /// With three places nothing has to be dropped and the order of the request is kept. With two,
    /// the impacts are sorted: c has no rank and comes first, then a, and b is left out. At the low
    /// level b is replaced by its alternative a, which therefore fires twice.
    /// </summary>
    [Theory]
    [InlineData(2, Scaling_WhizzbangLevel.High, "c a")] // impacts without a rank come first
    [InlineData(3, Scaling_WhizzbangLevel.High, "b a c")]
    [InlineData(3, Scaling_WhizzbangLevel.Low, "a a c")]
    [InlineData(3, Scaling_WhizzbangLevel.Off, "")]
    public void Only_as_many_impacts_are_triggered_as_the_device_can_show(int most, Scaling_WhizzbangLevel level, string fired)
    {
        BeatmapVisualImpactTemplate a = new(Root) { id = 901 }, b = new(Root) { id = 902, lowLodAlternative = a },
            c = new(Root) { id = 903 }, unknown = new(Root) { id = 904 };
        // An impact's rank is its index in this list, so a comes before b. The null entry must be
        // tolerated.
        VisualImpactQueue queue = new([a, null!, b], new() { Module = new() { WhizzBangs = level, MaxWhizzBangsPerFrame = most } });
        List<string> heard = [];
        foreach ((var impact, var name) in new[] { (a, "a"), (b, "b"), (c, "c") })
            queue.Connect(impact.id, new SceneObject(name).Add<RecordingTrigger>(trigger => trigger.Fired = heard));
        // No trigger is connected for the unknown impact, and it must not use up a place; nor must
        // the null entry.
        queue.Add(new() { Impacts = [b, unknown, null!, a, c] });
        queue.Fire();
        // The first call empties the queue, so this one must add nothing to the list.
        queue.Fire();
        Assert.Equal(fired, string.Join(' ', heard));
    }

    [Fact]
    public void Several_copies_of_an_impact_can_play_at_once_and_are_reused_afterwards()
    {
        Container.Bind<TesselAssetLoader>().Lazy();
        Container.Bind<VantorFactory>().Lazy();
        foreach (var name in new[] { "shockwave", "sunburst", "fountains", "flare", "comets" })
        {
            var impact = Assets.Load<Template>("play/impacts/" + name)!.Instantiate(prepare: Container.Inject);
            var trigger = impact.Get<VisualImpact>()!.VisualizerTrigger;
            int Shown() => impact.GetAllInChildren<VisualizerActionAnimation>().Count();
            for (var i = 0; i < 5; i++) trigger.TriggerActions();
            Assert.Equal(5, Shown());
            // Counts inactive animations too, and so includes the copies that wait for reuse.
            var made = impact.GetAllInChildren<VisualizerActionAnimation>(true).Count();
            // Moves the animations. When they are played again, they must start at their original position.
            foreach (var action in impact.GetAllInChildren<VisualizerActionAnimation>())
                (action.Object.Position, action.Object.LocalAngles) = (new(3, 4, 5), new(0, 0, 90));
            // 150 frames are 2.5 s, enough for these impacts to finish.
            for (var i = 0; i < 150; i++) Engine.Frame();
            Assert.Equal(0, Shown());
            Assert.All(impact.GetAllInChildren<VisualizerActionAnimation>(true),
                action => Assert.Equal((default, Quaternion.Identity), (action.Object.LocalPosition, action.Object.LocalRotation)));
            for (var i = 0; i < 5; i++) trigger.TriggerActions();
            // The same total as before proves that the five new plays took finished copies and
            // created none.
            Assert.Equal(made, impact.GetAllInChildren<VisualizerActionAnimation>(true).Count());
        }
    }

    [Fact]
    public void The_peak_intensity_of_impacts_is_shown_and_logged_for_chart_authors()
    {
        Container.Bind<IDiLateUpdater>().From<DiVantorBehaviour>();
        Container.Bind<IPrefsStorage>().From<MemoryPrefsStorage>();
        Container.Bind<ConfigHandle<AudioConfig>>().FromInstance(new ConfigHandle<AudioConfig>(Root, new()));
        Container.Bind<TesselAssetLoader>().Lazy();
        Container.Bind<AudioBankLoader>();
        Container.Bind<QuillAudio>();
        Container.Bind<PlaybackSpeed>();
        Container.Bind<MusicPlayerPlaybackTime>();
        var updater = Container.Context.Object.Add<DiVantorBehaviour>();
        PerformanceMonitor overlay = new(null!, null!, updater, new(updater), new(), Get<DeviceSettings>());
        overlay.EnableAutoShow(true);
        // Bound before the monitor is resolved, so that the monitor writes to the overlay that the
        // test reads.
        Container.Bind<PerformanceMonitor>().FromInstance(overlay);
        Container.Bind<VisualizerIntensityMonitor>();
        var monitor = Get<VisualizerIntensityMonitor>();
        var action = new SceneObject("action").Add<VisualizerAction>();
        void Play(int lights)
        {
            for (var i = 0; i < lights; i++)
                new SceneObject("light", parent: action.Object).Add<SpriteRenderer>(
                    light => (light.Sprite, light.Size) = (new(new(1, 1), new(0, 0, 1, 1), default, 1), new(100)));
            // The intensity is measured while frames run, so one has to pass between the start and
            // the stop.
            monitor.StartMonitoring(action);
            Engine.Frame();
            monitor.StopMonitoring(action);
        }
        Play(lights: 40);
        Assert.Equal(19, monitor.HighestPeakIntensity);
        Assert.Equal("<color=\"orange\">intensity 19</color>", overlay.TryGetCustomTextWriter()!.ToString());

        // The 40 lights of the first call are still children of the action, so this peak is
        // measured with 120 lights.
        Play(lights: 80);
        Get<EventBus>().Fire(new GameControllerStateChangedEvent(GameControllerState.Results, GameControllerState.Playing));
        LogEntry report = default;
        // Reads the newest log entry, so nothing else may be logged after the report.
        Assert.True(Logger.Ring.TryRead(Logger.Ring.GetLatestIndex(), ref report));
        // Tools that collect logs identify this report by its error code.
        Assert.Equal((LogLevel.Warn, ErrorCodes.DovuvediIntensity), (report.level, report.errorCode));
        Assert.StartsWith("Dovuvedi intensity report was 56 at music time 0.0 seconds in ", report.message!.ToString());
    }

    /// <summary>
    /// The inner points are at height 10 and the outer ones at 0. With three points, the middle of
    /// the curve weighs them as 1/4, 1/2 and 1/4, which gives a height of 5. A t above 1 stays at
    /// the last point, so 2 gives x = 20.
    /// </summary>
    [Theory]
    [InlineData(2, 0.25f, 2.5f, 0)] // two points are joined by a straight line
    [InlineData(3, 0, 0, 0)]
    [InlineData(3, 0.5f, 10, 5)] // the curve bends towards the middle point, but doesn't reach it
    [InlineData(3, 2, 20, 0)]
    [InlineData(4, 0.5f, 15, 10)] // half way between two middle points
    public void A_spline_passes_smoothly_near_its_inner_points(int points, float t, float x, float y)
    {
        SceneObject[] nodes = [.. Enumerable.Range(0, points)
            .Select(i => new SceneObject("node") { Position = new(i * 10, i == 0 || i == points - 1 ? 0 : 10, 0) })];
        BSpline path = new();
        // The null among the nodes must be skipped without shifting the curve.
        path.Setup([nodes[0], null, .. nodes[1..]]);
        var place = path.GetPosition(t);
        Assert.Equal(x, place.X, 0.05f);
        Assert.Equal(y, place.Y, 0.05f);
    }

    [Fact]
    public void The_rotation_along_a_spline_is_interpolated_between_its_points()
    {
        SceneObject[] nodes = [.. Enumerable.Range(0, 3)
            .Select(i => new SceneObject("node") { Position = new(i, 0, 0), Rotation = Angles.ToRotation(new(0, 45 * i, 0)) })];
        BSpline path = new();
        // The query runs anew on each call, so it sees the path as the latest Setup left it.
        // Rounding hides small errors from the conversion to angles.
        IEnumerable<float> Turns() => new[] { 0, 0.5f, 1 }.Select(t => MathF.Round(Angles.FromRotation(path.GetRotation(t)).Y));
        path.Setup(nodes);
        Assert.Equal([0, 45, 90], Turns());
        // Setting up the same path again replaces its points. Choosing the right axis turns each
        // rotation by a further 90 degrees.
        path.Setup(nodes, BSpline.Axis.Right);
        Assert.Equal([90, 135, 180], Turns());
    }
}
