/*
 * Sets up a track in its own container and drives it by song time, with no running game around it.
 * The constructor binds the services and fills the track's spline data. Load then wraps the given
 * notes in a made-up chart, instantiates the track and stage templates, and creates the
 * interactions and their visuals. After that, a scene calls Show to move everything to a moment,
 * or Play to touch the notes first and then show the same moment. Load has to come before both,
 * because it assigns the views that they tick.
 */
using Kestrine.Game.Sound;
using Kestrine.Play.Score;
using Kestrine.Rules.Play;
using Kestrine.Rules.Songs;
using Quillon.Serialisation;

namespace Gallery.Play;

/// <summary>A track with real notes, but without music, a score or a player. Scenes set the song's time and touch the notes.</summary>
public sealed class PlayStage : IVisibleInteractionHandler
{
    readonly DiVantorContainer container = DiContext.Create<DiContext>("Play").Container;
    readonly PlayFixture play = new();
    /// <summary>
    /// Holds one touch for each note that was touched. Entries stay after the touch began, which is
    /// how Play knows that OnTouchStart was already called for a note.
    /// </summary>
    readonly Dictionary<Interaction, TouchInput> touches = [];
    readonly MadeUpMusic music = new();
    /// <summary>
    /// Null until Load has instantiated the track template. The ITrackTouchCaster binding reads
    /// this field too.
    /// </summary>
    TrackViewBendyRhythmGame lights = null!;
    TrackBeatLineView beats = null!;

    /// <summary>
    /// The camera's object also carries the RhythmGameAsset and the GameCamera, so what filming
    /// shows and what FindFinger projects come from the same camera.
    /// </summary>
    public PlayStage(Camera camera)
    {
        var asset = camera.Object.Add<RhythmGameAsset>(scene => scene.InteractionCamera = camera);
        camera.Object.Add<GameCamera>(game => game.Camera = camera);

        play.BindTo(container);
        container.Bind<ICoroutineRunner>().From<BaseCoroutineRunner>();
        container.Bind<EventBus>().FromInstance(new EventBus());
        container.Bind<ConfigHandle<GameConfig>>().FromInstance(play.ConfigHandle);
        Get<KestrineFeatureScaling>().Module = new()
        {
            GameTileVfx = true, GameTrackEq = true, GameHudEq = true, GameLowPolyWaves = true, liquidGradient = true,
            switchHoldScaling = new(),
        };
        container.Bind<RhythmGameAsset>().FromInstance(asset);
        container.Bind<TesselAssetLoader>().Lazy();
        container.Bind<VantorFactory>().Lazy();
        container.Bind<IStreamableImageController>().FromInstance(new EventPicture());
        container.Bind<StreamingSessionUtils>().Lazy();
        container.Bind<SessionTrackSkinAssetLoader>().Lazy();
        container.BindTrackAndStage();
        container.Bind<IMusicEQController>().FromInstance(music);
        container.Bind<IVisibleInteractionHandler>().FromInstance(this);
        // The proxy implements the interface at run time and sends each call to Silence.Invoke, so
        // the listener needs no method bodies of its own.
        container.Bind<IInteractionListener>().FromInstance(System.Reflection.DispatchProxy.Create<IInteractionListener, Silence>());
        // The template is only instantiated when the provider is asked for. Passing
        // container.Inject as the prepare step gives its components their dependencies from this
        // container.
        container.Bind<RhythmGameMaterialProvider>().FromMethod(_ =>
            Assets.Load<Template>("play/rhythm_game_material_provider")!.Instantiate(prepare: container.Inject)
                .Get<RhythmGameMaterialProvider>()!).Lazy();
        container.BindNoteVisuals();
        // The lambda reads the field when it runs, not here. That is why the binding can be made
        // in the constructor, although Load assigns the field; resolving it before Load would give
        // null.
        container.Bind<ITrackTouchCaster>().FromMethod(_ => lights).Lazy();
        // Needs the bindings above, since Track is resolved from the container. Load later
        // combines this spline data with the chart's lanes.
        new BendyTrackCreator(asset).PopulateTrackSplineData(Track);
    }

    /// <summary>Adds a camera like the one that films a play.</summary>
    public static Camera AddCamera()
    {
        var o = new SceneObject("Camera") { LocalAngles = new(0, 0, 0) };
        return o.Add<Camera>(c => (c.FieldOfView, c.ClearColor) = (30, Color.FromRgba(0x120B2EFF)));
    }

    public GameSetup Setup => play.Setup;
    public TrackSplineData Track => Get<TrackSplineData>();
    public List<Interaction> Notes => Get<GameInteractionController>().Interactions;
    /// <summary>
    /// The time last passed to Show, directly or through Play, and 0 before the first call.
    /// </summary>
    public double SongTime { get; private set; }

    public T Get<T>() where T : class => container.Resolve<T>()!;

    /// <summary>Called for each note before its visuals are created, so that a scene can change the note.</summary>
    public Action<Interaction> Mark { get; init; } = _ => { };

    /// <summary>The label of the song whose colours and cover are shown.</summary>
    public string Song { get; init; } = "glass_tides";

    /// <summary>The label of the track's skin. Null for the default look.</summary>
    public string? Skin { get; init; }
    /// <summary>Changes the skin's template before it is used, to show what no shipped skin has.</summary>
    public Action<LiveOpsTrackSkinTemplate> Dress { get; init; } = static _ => { };

    /// <summary>Whether the chart is a deluxe one, which is shown in gold.</summary>
    public bool IsDeluxe { get; init; }

    /// <summary>Puts notes on the track. The song has 120 beats a minute.</summary>
    public void Load(params InteractionData[] notes) => Load(notes, []);

    /// <summary>
    /// Each entry of starBeats becomes one star, and NumStars follows the array's length, so an
    /// empty array gives a chart without stars. At 120 beats a minute a beat lasts 0.5 seconds, so
    /// 4 beats take 2 seconds.
    /// </summary>
    public void Load(InteractionData[] notes, float[] starBeats)
    {
        // The copy keeps the change of BPM out of the shared song configuration. First throws if
        // no song has the label in Song.
        var song = (SongTemplate)play.Songs.Songs.First(song => song.idLabel == Song).DeepCopy();
        song.BPM = 120;
        // The assignment's value goes on to Dress, so Dress changes the very template that the
        // setup holds. This happens before the track is instantiated below. Without a skin, Dress
        // isn't called.
        if (Skin != null) Dress(Setup.TrackSkinOverride = play.FindSkin(Skin));
        Setup.BeatMap = new BeatmapTemplate(play.Root)
        {
            id = 999,
            Song = song,
            BeatmapVariantReference = new BeatmapVariant(play.Root)
            {
                id = 999, MaxNumLanes = 3, MaxScore = 1000, NumStars = starBeats.Length,
                BeatmapType = IsDeluxe ? BeatmapVariantType.Promode : BeatmapVariantType.Regular,
                Difficulty = play.Songs.Beatmaps[0].GetDifficulty(), InteractionsReference = new BeatmapInteractionsTemplate(play.Root)
                {
                    id = 999, InteractionData = notes, Stars = [.. starBeats.Select(beat => new BeatmapStar { BeatIndex = beat })],
                },
            },
        };
        // The order matters from here on: the beatmap instance is set up from the template first,
        // because the lanes are calculated from it and from the track.
        var beatmap = Get<BeatmapInstance>();
        beatmap.SetupWithBeatmap(Setup.BeatMap);
        var lanes = Get<TrackSplineBeatmapData>();
        lanes.PopulateTrackSplineBeatmapData(Track, beatmap);
        // Assigned before the stage, the signal and the visuals, so that whatever asks for the
        // ITrackTouchCaster from then on finds the view. The beat lines are looked up among its
        // children.
        lights = Add("play/track").Get<TrackViewBendyRhythmGame>()!;
        beats = lights.Object.GetInChildren<TrackBeatLineView>()!;
        Add("play/stage");
        // The result is dropped. The call makes sure that the colour data has been resolved before
        // the signal below is dispatched; SetStreak reads it afterwards.
        Get<GameSongStreakColorData>();
        Get<Signal<RhythmGameDataChange_Event>>().Dispatch(new(Track, lanes, beatmap));
        Get<ScoringData>().Initialise();
        SetStreak(0, instant: true);
        var controller = Get<GameInteractionController>();
        controller.CreateInteractions();
        // Runs between the creation of the notes and that of their visuals. Changes made by Mark
        // are therefore in place when the factory looks at the notes.
        Notes.ForEach(Mark);
        // The icons are loaded completely before the factory starts, as Run only returns when the
        // routine is done.
        Run(Get<TileIconFactory>().PreLoadEventTileIcon());
        var factory = Get<IInteractionVisualFactory>();
        Run(factory.Initialise(Notes));
        Run(factory.PrepareVisualsForInteractions(Notes));
    }

    SceneObject Add(string template) => Assets.Load<Template>(template)!.Instantiate(prepare: container.Inject);

    /// <summary>Shows the track and the stage in the colours that they have after this many streak milestones.</summary>
    public void SetStreak(int milestones, bool instant = false)
    {
        // The index is one below the number of milestones: 0 asks for -1, the look before the
        // first milestone, and 2 asks for 1. The same step supplies both the colours and the
        // intensity below.
        var step = Get<GameSongStreakColorData>().GetStreakColorData(milestones - 1);
        Get<GameStreakColorController>().SetStreakColor(step, instant);
        Get<Signal<VisualIntensityChange_Event>>().Dispatch(new(step.VisualIntensityLevel, instant));
    }

    /// <summary>Touches each note on time, and swipes where the note requires it.</summary>
    public void Play(double songTime)
    {
        // The logic is ticked before the touches, so that LogicComplete is up to date for this
        // time when the loop reads it. Touches carry over between calls, so a scene should call
        // Play with rising times.
        Get<GameInteractionController>().TickLogic(songTime);
        foreach (var note in Notes)
        {
            // For a note from 2.0 to 2.5 seconds, a call at 1.9 does nothing, the first call from
            // 2.0 on starts the touch, and calls from 2.5 on can swipe, until the logic is
            // complete.
            if (note.LogicComplete || songTime < note.Info.StartExecuteTime) continue;
            if (!touches.TryGetValue(note, out var touch))
            {
                touches[note] = touch = new(note.Info.Id);
                touch.Activate(FindFinger(note, songTime), 0, 0);
                // The last argument is the note's own start time, even if the frame comes a little
                // later: at 2.01 seconds, a note due at 2.0 gets 2.01 and 2.0.
                note.OnTouchStart(touch, songTime, note.Info.StartExecuteTime);
            }
            // The finger follows a switch note only until its end. After that it stays at its last
            // position, from which a swipe starts.
            if (note is SwitchInteraction && songTime < note.Info.EndExecuteTime)
            {
                touch.Update(FindFinger(note, songTime), 0, 0);
                note.OnDragUpdate(touch, songTime);
            }
            if (!note.HasFlick || songTime < note.Info.EndExecuteTime) continue;
            // Moves the finger from its last position in the note's flick direction, scaled by the
            // screen's density. With a direction of length 1 and 160 dots per inch, that is 160
            // pixels, or one inch.
            touch.Update(
                touch.LastPosition + InteractionUtils.CalculateFlickDirection(note.Info.Data.GetFlickDirection()) * Display.Dpi, 0, 0);
            note.OnDragUpdate(touch, songTime);
        }
        // Comes last, so that the visuals show the state after this moment's touches.
        Show(songTime);
    }

    /// <summary>Returns the screen position of a finger that follows the note's path along the perfect line.</summary>
    Vector3 FindFinger(Interaction note, double songTime)
    {
        // Takes the point where the perfect line crosses the note's first lane, and projects it to
        // the screen with the interaction camera.
        var perfect = Track.CalculatePositionAndOrientOnSpline(Track.SplineProgressOfPerfect);
        var place = Get<TrackSplineBeatmapData>().GetInteractionPointOnLane(perfect, note.Info.FirstLaneIndex);
        // A switch note's path is relative to its start, so the time since then is looked up: at
        // 2.25 seconds, a note that began at 2.0 is read at 0.25. Only the sideways offset is
        // added, as the finger stays on the perfect line.
        if (note is SwitchInteraction ribbon)
            place.X += ribbon.ReferenceSpline.CreatePositionAtTime(songTime - note.Info.StartExecuteTime).Position.Point.pos.X;
        return Get<RhythmGameAsset>().InteractionCamera.WorldToScreen(place);
    }

    /// <summary>
    /// Shows a moment without touching any note. Scenes that want hits call Play, which ends here.
    /// </summary>
    public void Show(double songTime)
    {
        SongTime = songTime;
        music.Play(songTime);
        lights.Tick(songTime);
        beats.Tick(songTime);
        Get<GameInteractionController>().TickVisuals(songTime);
    }

    /// <summary>
    /// Runs a coroutine to its end before returning, so that Load can be written as plain steps.
    /// Await keeps waiting until the routine reports that it is done.
    /// </summary>
    static void Run(System.Collections.IEnumerator steps)
    {
        var routine = new SceneObject("Loading").Add<Runner>().StartRoutine(steps)!;
        GalleryScene.Await(() => routine.IsDone);
    }

    /// <summary>
    /// Has no behaviour; it only gives Run a component on which a routine can be started.
    /// </summary>
    sealed class Runner : Component;

    /// <summary>
    /// Loads the picture from the assets, with the image's id as the path, and calls back before
    /// LoadImage returns. No request is ever pending, so RemoveInterestInImage has nothing to
    /// cancel.
    /// </summary>
    sealed class EventPicture : IStreamableImageController
    {
        public bool TestImageDownloaded(StreamableImage image) => true;
        public void LoadImage(StreamableImage image, Action<Texture?> onLoaded) => onLoaded(Assets.Load<Texture>(image.id));
        public void RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded) { }
    }

    /// <summary>A listener that ignores every call.</summary>
    class Silence : System.Reflection.DispatchProxy
    {
        /// <summary>
        /// Null suits methods that return nothing or a reference. The class must not be sealed,
        /// because DispatchProxy derives the proxy from it at run time.
        /// </summary>
        protected override object? Invoke(System.Reflection.MethodInfo? method, object?[]? arguments) => null;
    }

    /// <summary>
    /// The stage is bound as the visibility handler in the constructor, but keeps no record of
    /// which notes are visible, so both callbacks are empty.
    /// </summary>
    void IVisibleInteractionHandler.InteractionVisibleStart(Interaction interaction) { }
    void IVisibleInteractionHandler.InteractionVisibleEnd(Interaction interaction) { }
}
