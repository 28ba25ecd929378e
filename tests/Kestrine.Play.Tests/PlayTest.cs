/*
 * Builds the dependency container of a single play on a headless platform, so that derived tests
 * can drive notes and scoring by hand. The constructor starts the engine, sets up a camera, and
 * binds test versions of touch, track and visuals. A test then adjusts the configuration if
 * needed, makes a chart from Tap, Hold or SwitchHold notes, and calls Load. After that, Notes,
 * Scoring and Recorder work on this chart. Recorder and Track are bound as instances, so the test
 * and the container share them.
 */
using Gallery.Play;
using Quillon.Serialisation;
using Vantor.Platforms;

namespace Kestrine.Play.Tests;

/// <summary>
/// A play without a window, sound or a game controller. It has the notes, their score and their track, and uses the game's own
/// configuration.
/// </summary>
public abstract class PlayTest : IDisposable
{
    readonly HeadlessPlatform platform = new();
    readonly DiContext context;
    readonly PlayFixture play;

    protected readonly PlayRecorder Recorder = new();
    protected readonly TrackSplineData Track = new();

    protected PlayTest()
    {
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        // Preferences that an earlier test has left behind would otherwise carry over into this
        // one.
        Prefs.DeleteAll();
        play = new();

        context = DiContext.Create<DiContext>("play");
        var container = context.Container;
        SceneObject scene = new("scene");
        var asset = scene.Add<RhythmGameAsset>();
        asset.InteractionCamera = scene.Add<Camera>();
        asset.InteractionCamera.FieldOfView = 30;
        scene.Add<GameCamera>(game => game.Camera = asset.InteractionCamera);
        scene.Rotation = Angles.ToRotation(new(35, 0, 0));

        play.BindTo(container);
        container.Bind<ICoroutineRunner>().From<BaseCoroutineRunner>();
        container.Bind<ConfigHandle<GameConfig>>().FromInstance(play.ConfigHandle);
        container.Bind<EventBus>().FromInstance(new EventBus());
        container.Bind<RhythmGameAsset>().FromInstance(asset);
        container.Bind<ITrackTouchCaster>().FromInstance(new FlatTrack(Track, asset.InteractionCamera));
        // The spline binding is replaced, so that the container resolves the same spline that
        // FlatTrack receives and OnLane reads.
        container.UnBind<TrackSplineData>();
        container.Bind<TrackSplineData>().FromInstance(Track);
        container.Bind<IInteractionVisualFactory>().FromInstance(new NoInteractionVisuals());
        container.Bind<IVisibleInteractionHandler>().FromInstance(Recorder);
        container.Bind<IInteractionListener>().FromInstance(Recorder);
        new BendyTrackCreator(asset).PopulateTrackSplineData(Track);
        // The result is dropped, since this only has to create the notifier. It then exists before
        // Load dispatches RhythmGameDataChange_Event.
        Get<RhythmGameDataChangeNotifier>();
    }

    protected TesselRoot Root => play.Root;
    protected GameConfig Config => play.Config;
    protected SongConfig Songs => play.Songs;
    protected GameSetup Setup => play.Setup;

    protected DiVantorContainer Container => context.Container;
    /// <summary>
    /// Resolves from the container at each call. Tests that measure allocations therefore keep the
    /// result in a local variable.
    /// </summary>
    protected T Get<T>() where T : class => Container.Resolve<T>()!;

    protected GameScoring Scoring => Get<GameScoring>();
    protected GameInteractionController Notes => Get<GameInteractionController>();
    protected BeatmapInstance Instance => Get<BeatmapInstance>();

    /// <summary>Loads a chart, in the same order as a real play.</summary>
    protected void Load(BeatmapTemplate beatmap)
    {
        // The steps build on each other: the spline data is filled from the instance, and the
        // scoring is given the notes that were just created. Tests change the configuration before
        // they call this.
        Setup.BeatMap = beatmap;
        Instance.SetupWithBeatmap(beatmap);
        Get<TrackSplineBeatmapData>().PopulateTrackSplineBeatmapData(Track, Instance);
        Get<Signal<RhythmGameDataChange_Event>>().Dispatch(new(Track, Get<TrackSplineBeatmapData>(), Instance));
        Get<ScoringData>().Initialise();
        Scoring.Initialise();
        // The recorder is created before the container, so it can only get its scoring here.
        Recorder.Scoring = Scoring;
        Notes.CreateInteractions();
        Scoring.InteractionsChanged(Notes.Interactions);
        Scoring.ResetScore();
        // Drops whatever was recorded while the notes were created, so that a test starts with no
        // events.
        Recorder.Events.Clear();
    }

    /// <summary>Creates a chart of the first difficulty with these notes. Its song has 120 beats per minute.</summary>
    protected BeatmapTemplate Chart(params InteractionData[] notes) => Chart(notes, []);

    /// <summary>
    /// At 120 beats per minute, a beat lasts 0.5 seconds. A note at beat 4 is therefore perfect at
    /// 2 seconds.
    /// </summary>
    protected BeatmapTemplate Chart(InteractionData[] notes, BeatmapStar[] stars) => new(Root)
    {
        id = 999,
        Song = new SongTemplate(Root) { id = 999, BPM = 120 },
        BeatmapVariantReference = new BeatmapVariant(Root)
        {
            id = 999,
            MaxNumLanes = 3,
            MaxScore = 1000,
            NumStars = stars.Length,
            Difficulty = Songs.Beatmaps[0].GetDifficulty(),
            InteractionsReference = new BeatmapInteractionsTemplate(Root) { id = 999, InteractionData = notes, Stars = stars },
        },
    };

    /// <summary>
    /// Lanes are numbered from 1, and the chart has three of them.
    /// </summary>
    protected static InteractionData Tap(float beat, int lane = 1, FlickDirection flick = FlickDirection.None) => new()
    {
        InteractionType = InteractionType.Tap,
        Track = lane,
        TapInteractionData = new() { InteractionPoint = new() { BeatOffset = beat, Lane = lane }, FlickDirection = flick },
    };

    /// <summary>
    /// A hold is a drag with two points in the same lane. For example, Hold(4, 6) lasts from 2 to 3
    /// seconds.
    /// </summary>
    protected static InteractionData Hold(float start, float end, int lane = 1, FlickDirection flick = FlickDirection.None) => new()
    {
        InteractionType = InteractionType.Drag,
        Track = lane,
        DragInteractionData = new()
        {
            InteractionPoints = [new() { BeatOffset = start, Lane = lane }, new() { BeatOffset = end, Lane = lane }],
            FlickDirection = flick,
        },
    };

    /// <summary>
    /// The first point decides the lane of the note itself, so an empty list of points throws.
    /// </summary>
    protected static InteractionData SwitchHold(FlickDirection flick, params (float Beat, int Lane)[] points) => new()
    {
        InteractionType = InteractionType.SwitchHold,
        Track = points[0].Lane,
        SwitchHoldInteractionData = new()
        {
            InteractionPoints = [.. points.Select(point => new InteractionPoint { BeatOffset = point.Beat, Lane = point.Lane })],
            FlickDirection = flick,
        },
    };

    /// <summary>Returns the screen position at which a lane meets the perfect line. The position can be moved sideways.</summary>
    protected Vector3 OnLane(int lane, float side = 0)
    {
        // Lanes count from 1 in the tests but from 0 in this call, hence the subtraction.
        var world = Get<TrackSplineBeatmapData>().GetInteractionPointOnLane(
            Track.CalculatePositionAndOrientOnSpline(Track.SplineProgressOfPerfect), lane - 1);
        // The sideways shift is added in world space, before the projection, so its size in pixels
        // depends on the camera.
        return Get<RhythmGameAsset>().InteractionCamera.WorldToScreen(world + new Vector3(side, 0, 0)) with { Z = 0 };
    }

    public void Dispose()
    {
        // The container's object is destroyed while the engine still runs. The platform goes last,
        // because the engine was started on it.
        context.Object.DestroyNow();
        Engine.Shutdown();
        platform.Dispose();
        GC.SuppressFinalize(this);
    }
}
