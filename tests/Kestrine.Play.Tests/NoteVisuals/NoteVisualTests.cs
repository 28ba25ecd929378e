/*
 * Drives the note visuals through chosen song times and checks what they put into the scene. The
 * constructor replaces the visual factory in the container with the bindings for authored visuals;
 * a test then prepares a chart, which loads it, announces the track and runs the factory's
 * coroutines to their end. After that it moves time by hand, logic before visuals, and touches or
 * fails notes in between. Results are read from the objects, meshes and materials of the visuals.
 * Tests that swap a binding do it before they prepare the chart.
 */
using System.Collections;

namespace Kestrine.Play.Tests.NoteVisuals;

/// <summary>Notes with their authored visuals. The songs have 120 beats per minute, so beat 4 is due at 2 s.</summary>
public sealed class NoteVisualTests : PlayTest
{
    const double Frame = 1 / 60.0;

    public NoteVisualTests()
    {
        Get<KestrineFeatureScaling>().Module = new() { GameTileVfx = true, switchHoldScaling = new() };
        Container.Bind<TesselAssetLoader>().Lazy();
        Container.Bind<VantorFactory>().Lazy();
        Container.Bind<RhythmGameMaterialProvider>().FromMethod(_ =>
            Assets.Load<Template>("play/rhythm_game_material_provider")!.Instantiate(prepare: Container.Inject)
                .Get<RhythmGameMaterialProvider>()!).Lazy();
        Container.UnBind<IInteractionVisualFactory>();
        Container.BindNoteVisuals();
    }

    /// <summary>
    /// Resolved on each use, so a test that binds another factory before Prepare gets that one.
    /// </summary>
    IInteractionVisualFactory Factory => Get<IInteractionVisualFactory>();

    void Prepare(BeatmapTemplate chart)
    {
        Load(chart);
        // The notifier is resolved before the signal goes out so that it exists by then; its
        // return value is not needed.
        Get<RhythmGameDataChangeNotifier>();
        Get<Signal<RhythmGameDataChange_Event>>().Dispatch(new(Track, Get<TrackSplineBeatmapData>(), Instance));
        Run(Factory.Initialise(Notes.Interactions));
        Run(Factory.PrepareVisualsForInteractions(Notes.Interactions));
    }

    /// <summary>
    /// Counts the start as the first frame and adds one for each engine frame until the routine is
    /// done, so a routine that ends at once gives 1. The steps must come to an end, since nothing
    /// else stops the loop.
    /// </summary>
    static int Run(IEnumerator steps)
    {
        var routine = Routine.Start(steps);
        var frames = 1;
        for (; !routine.IsDone; frames++) Engine.Frame();
        return frames;
    }

    Interaction Only(InteractionData note)
    {
        Prepare(Chart(note));
        return Notes.Interactions[0];
    }

    /// <summary>
    /// Logic goes first so that the visuals are drawn from the state of the same moment.
    /// </summary>
    void Show(double time)
    {
        Notes.TickLogic(time);
        Notes.TickVisuals(time);
    }

    void Touch(Interaction note, double time, double songTimeOfTouchPoint) =>
        Assert.True(note.OnTouchStart(new TouchInput(1), time, songTimeOfTouchPoint));

    /// <summary>
    /// The note's X is replaced by that of the track's start, so its lane offset plays no part in
    /// the search for the nearest point.
    /// </summary>
    float ProgressOf(Interaction note) =>
        Track.Spline.GetClosestProgressToPosition(note.Visual!.Object.Position with { X = Track.Spline.Points[0].position.X });

    [Theory]
    [InlineData(-0.12)]
    [InlineData(0.12)]
    // This hit is so good that it counts as exactly in time.
    [InlineData(0.02)]
    public void A_hit_tap_stays_where_it_was_touched_and_fades(double error)
    {
        var tap = Only(Tap(4));
        Show(2 + error);
        Touch(tap, 2 + error, 2 + error);
        // A hit 0.12 s late has moved 0.12 times the progress per second beyond the perfect line,
        // while a snapped hit is put on the line itself.
        var expected = Track.SplineProgressOfPerfect + (tap.SnapStartToPerfect ? 0 : (float)error * tap.SplineProgressPerSecond);
        Show(2.1 + error);
        Assert.Equal(expected, ProgressOf(tap), 0.001f);
        var visual = tap.Visual!;
        Assert.InRange(visual.Alpha, 0.01f, 0.99f);
        Show(2.5);
        Assert.True(visual.IsVisualComplete);
        // By the next frame the note must have let go of the finished visual, which is why the
        // test keeps its own reference.
        Show(2.5 + Frame);
        Assert.Equal((false, false), (tap.HasVisual, visual.Object.Active));
    }

    [Fact]
    public void The_body_of_a_hold_gets_shorter_while_it_is_held_but_its_end_keeps_its_shape()
    {
        var hold = Only(Hold(4, 8));
        Show(1.9);
        Touch(hold, 2, 2);
        var body = hold.Visual!.Object.Find("Tile")!.Get<RhythmGameMeshElement>()!;
        // Centre plus half the size gives the far end of the mesh along the track, measured from
        // the mesh's own origin.
        float LengthAt(double time)
        {
            Show(time);
            return body.MeshRenderer.Mesh.Bounds.Center.Z + body.MeshRenderer.Mesh.Bounds.Size.Z / 2;
        }
        var speed = hold.Info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits;
        Assert.Equal(1.5f * speed, LengthAt(2.5), 0.001f);
        Assert.Equal(0.5f * speed, LengthAt(3.5), 0.001f);
        // With 0.01 s left the body would be almost flat, but it stops shrinking at the length set
        // for the part that does not stretch.
        Assert.Equal(body.MFData!.nonStretchProgressAfterFullSize, LengthAt(3.99), 0.001f);
    }

    [Fact]
    public void Later_notes_are_drawn_over_earlier_ones_even_after_a_hit()
    {
        Prepare(Chart(Tap(3.75f), Hold(4, 6), Hold(6.25f, 7, flick: FlickDirection.Up), Tap(7.25f, flick: FlickDirection.Left), Tap(7.5f)));
        Show(2);
        IsInOrder();
        Touch(Notes.Interactions[1], 2, 2);
        Show(2.1);
        IsInOrder();

        void IsInOrder()
        {
            // Tuples are compared by queue first and by sorting order second. Together with the
            // check for duplicates this demands strictly rising values in the order of the notes.
            var seen = Notes.Interactions.Select(static note => note.Visual!.Object.Find("Tile")!.Get<MeshRenderer>()!)
                .Select(static tile => (tile.SharedMaterial!.Queue, tile.SortingOrder)).ToArray();
            Assert.Equal(seen.Order(), seen);
            Assert.Distinct(seen);
        }
    }

    public static TheoryData<string> Kinds => ["tap", "flick", "hold", "holdflick", "switchhold", "switchholdflick"];

    /// <summary>
    /// The last arm also takes names that are not listed, so a new kind needs its own arm.
    /// </summary>
    static InteractionData Create(string kind) => kind switch
    {
        "tap" => Tap(4),
        "flick" => Tap(4, flick: FlickDirection.Left),
        "hold" => Hold(4, 6),
        "holdflick" => Hold(4, 6, flick: FlickDirection.Up),
        "switchhold" => SwitchHold(FlickDirection.None, (4, 1), (5, 2), (6, 2)),
        _ => SwitchHold(FlickDirection.Right, (4, 1), (5, 2), (6, 2)),
    };

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Every_kind_of_missed_note_fades_out(string kind)
    {
        var note = Only(Create(kind));
        Show(2.1);
        var visual = note.Visual!;
        // The failure is reported by hand, so the fade starts at 2.1 s whatever the miss time of
        // the kind is.
        note.InteractionHasSoftFailed(2.1);
        Show(2.2);
        Assert.InRange(visual.Alpha, 0, 0.99f);
        Show(2.5);
        Assert.True(visual.IsVisualComplete);
    }

    /// <summary>
    /// Each arrow covers 0.6 of the track's width: on a diagonal that is 0.6 / √2 = 0.4243 on both
    /// axes.
    /// </summary>
    [Theory]
    [InlineData(FlickDirection.Right, 0.6f, 0)]
    [InlineData(FlickDirection.Down, 0, -0.6f)]
    [InlineData(FlickDirection.RightDown, 0.4243f, -0.4243f)]
    public void The_arrow_of_a_swiped_note_flies_off_in_its_direction(FlickDirection direction, float x, float z)
    {
        var flick = Only(Tap(4, 2, direction));
        Show(2);
        var visual = flick.Visual!;
        var arrow = visual.Object.Find("ArrowPlace")!;
        // Completion is started on the visual itself and just the visual is ticked, so the note's
        // logic has no part in this.
        visual.ShowComplete(2);
        visual.Tick(2.15);
        Assert.Equal(new Vector3(x, 0, z) * Track.fullTrackWidth, arrow.LocalPosition, (a, b) => Vector3.Distance(a, b) < 0.01f);
        Assert.Equal(0, arrow.GetInChildren<RhythmGameMeshElement>()!.Alpha);
    }

    [Theory]
    [InlineData(FlickDirection.Left)]
    [InlineData(FlickDirection.Up)]
    [InlineData(FlickDirection.RightDown)]
    public void An_arrow_is_smaller_on_a_short_tile(FlickDirection direction)
    {
        // The second tap is 0.125 s behind on the same lane and shortens the first tile, while the
        // third note has room. Both arrows are measured 0.1 s before their beat, so the comparison
        // is between equal moments.
        Prepare(Chart(Tap(4, 2, direction), Tap(4.25f, 2), Tap(8, 2, direction)));
        var crowded = LengthOnTrack(Notes.Interactions[0], 1.9);
        Assert.Equal(0.7f * Notes.Interactions[0].VisualHeight, crowded, 0.01f);
        Assert.True(crowded < LengthOnTrack(Notes.Interactions[2], 3.9));

        float LengthOnTrack(Interaction swipe, double time)
        {
            Show(time);
            var arrow = swipe.Visual!.Object.Find("ArrowPlace")!;
            var mesh = arrow.GetInChildren<RhythmGameMeshElement>()!;
            // The arrow mesh is turned to point in its direction, so its vertices need the same
            // turn before their extent along the track can be read.
            var turn = Quaternion.CreateFromYawPitchRoll(mesh.Object.LocalAngles.Y * MathF.PI / 180, 0, 0);
            var places = mesh.MeshRenderer.SharedMesh!.Vertices.Span.ToArray()
                .Select(vertex => Vector3.Transform(vertex.Position, turn).Z).ToArray();
            return (places.Max() - places.Min()) * arrow.LocalScale.Z;
        }
    }

    [Fact]
    public void The_arrow_of_a_missed_ribbon_flies_off_to_show_the_right_direction()
    {
        var ribbon = Only(Create("switchholdflick"));
        Show(2.1);
        var visual = ribbon.Visual!;
        var arrow = visual.Object.Find("ArrowPlace")!;
        var rest = arrow.LocalPosition;
        ribbon.InteractionHasSoftFailed(2.1);
        visual.Tick(2.25);
        Assert.Equal(0.6f * Track.fullTrackWidth, arrow.LocalPosition.X - rest.X, 0.01f);
    }

    [Theory]
    [InlineData(1, "Small")]
    [InlineData(3, "Medium")]
    [InlineData(9, "Large")]
    [InlineData(12, null)]
    public void The_size_of_a_checkpoint_star_depends_on_the_proportions_of_its_tile(float aspect, string? shown)
    {
        // The sizes are listed from large to small, so the smallest fitting limit has to be chosen
        // and not the first: aspect 3 is above 2 but within 5, which gives Medium.
        Config.GameModeTemplates.CheckpointSizes = [.. new[] { (CheckpointSize.Large, 10), (CheckpointSize.Medium,
            5), (CheckpointSize.Small, 2) }
            .Select(size => new CheckpointSizeTemplate(Root) { CheckpointSize = size.Item1, MaxAspectRatio = size.Item2 })];
        Prepare(Chart([Tap(4)], [new() { BeatIndex = 4 }]));
        var tap = Notes.Interactions[0];
        // This makes 0.9 of the width divided by the height equal to the aspect: for 3, the height
        // is 0.3 of the width.
        tap.Info.VisualSizeInformation.VisualHeightInWorldUnits = 0.9f * tap.VisualWidth / aspect;
        Show(1.9);
        var star = SceneObject.FindAll<InteractionCollectableVisual3DBendy>().Single().Object;
        Assert.Equal(shown, star.Children.Where(icon => icon.Active).Select(icon => icon.Name).SingleOrDefault());
    }

    /// <summary>Developers can disable the animations of notes that were hit.</summary>
    [Theory]
    [InlineData("tap", true, false)]
    [InlineData("hold", false, false)]
    [InlineData("holdflick", false, true)]
    public void A_tap_disappears_at_once_if_hit_animations_are_off_but_a_hold_stays(string kind, bool leavesAtOnce, bool lightsUpAllTheSame)
    {
        Get<DeviceSettings>().Developer.DebugSettings_TileHitAnimation.Value = false;
        var note = Only(Create(kind));
        Show(2);
        Touch(note, 2, 2);
        var visual = note.Visual!;
        // Nothing is ticked after the touch, so these states have to be set by the touch itself.
        Assert.Equal(
            (leavesAtOnce, lightsUpAllTheSame),
            (visual.IsVisualComplete, visual.Object.Find("Tile")!.Get<RhythmGameMeshElement>()!.OverrideColorFloat == 1));
        if (!leavesAtOnce) Assert.False(visual.Object.Find("Haze")!.Active);
    }

    [Fact]
    public void Notes_sparkle_at_high_visual_intensity_until_they_are_hit()
    {
        var tap = Only(Tap(4));
        Show(1.9);
        var glint = tap.Visual!.Object.Find("Glint")!.GetInChildren<Renderer>(includeInactive: true)!;
        bool IsSeenAt(int level)
        {
            Get<Signal<VisualIntensityChange_Event>>().Dispatch(new(level, true));
            return glint.Enabled;
        }
        Assert.Equal((false, true), (IsSeenAt(1), IsSeenAt(2)));
        // Once the note is hit, even a higher intensity must not bring the sparkle back.
        Touch(tap, 2, 2);
        Assert.False(IsSeenAt(3));
    }

    [Fact]
    public void A_note_gets_a_new_visual_when_an_edit_changes_its_kind()
    {
        Prepare(Chart(Tap(4)));
        Instance.SetupWithBeatmap(Chart(Tap(4, flick: FlickDirection.Up)));
        Notes.CreateInteractions();
        Factory.UpdateVisualChangesForInteractions(Notes.Interactions);
        Show(1.9);
        Assert.IsAssignableFrom<FlickInteractionVisual>(Notes.Interactions[0].Visual);
    }

    [Fact]
    public void Prepared_visuals_are_hidden_until_their_notes_need_them()
    {
        Prepare(Chart([.. Enumerable.Range(0, 45).Select(i => Tap(4 + i))]));
        var first = Notes.Interactions[0];
        var visual = Factory.GetInteractionVisual(first)!;
        Assert.True(visual.Object.Active);
        Factory.ReturnInteractionVisual(visual);
        Assert.False(visual.Object.Active);
        Assert.Equal(visual, Factory.GetInteractionVisual(first));

        // 45 visuals are prepared in 3 frames, with up to 20 in each frame.
        Notes.CreateInteractions();
        // Ids start at 0, so adding 100 keeps them clear of the 45 that already have visuals.
        foreach (var note in Notes.Interactions) note.Info.Id += 100;
        Assert.Equal(3, Run(Factory.PrepareVisualsForInteractions(Notes.Interactions)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Playing_a_whole_chart_with_visuals_allocates_nothing(bool pooled)
    {
        if (pooled)
        {
            Container.UnBind<IInteractionVisualFactory>();
            Container.Bind<IInteractionVisualFactory>().From<PoolingGameInteractionVisualFactory>().Lazy();
        }
        // Each third note is a hold of 0.8 beats, and the others alternate between upward flicks
        // and plain taps. The last one is due at beat 63, or 31.5 s, so a run of 34 s leaves time
        // for it to fade.
        Prepare(Chart(
            [.. Enumerable.Range(0, 60).Select(i =>
                i % 3 == 0 ? Hold(4 + i, 4.8f + i, 1 + i % 2) : Tap(4 + i, 3, i % 3 == 1 ? FlickDirection.Up : FlickDirection.None))]));
        var notes = Notes;
        TouchInput finger = new(1);
        finger.Activate(default, 0, 0);
        long allocated = 1;
        // The first run is a warm-up. After it, the runtime may still enlarge its own tables once, so there can be more runs. If the notes
        // allocated memory, it would happen in each run.
        for (var run = 0; run < 2 || run < 4 && allocated > 0; run++)
        {
            foreach (var note in notes.Interactions) note.Reset();
            allocated = 0;
            for (double time = 0; time < 34; time += Frame)
            {
                Engine.Frame();
                notes.TickLogic(time);
                foreach (var note in notes.Interactions)
                    if (!note.LogicComplete && !note.IsBeingHandled && time >= note.Info.StartExecuteTime)
                        note.OnTouchStart(finger, time, time);
                // Just the visuals' tick is measured; the engine's frame, the logic and the
                // touches may allocate.
                var before = GC.GetAllocatedBytesForCurrentThread();
                notes.TickVisuals(time);
                allocated += GC.GetAllocatedBytesForCurrentThread() - before;
            }
        }
        Assert.Equal(0, allocated);
    }

    sealed class SlowServer : IStreamableImageController
    {
        /// <summary>
        /// Holds the callback of the latest request until the test calls it, which plays the part
        /// of the server's reply.
        /// </summary>
        public Action<Texture?> Answer { get; private set; } = static _ => { };
        public bool TestImageDownloaded(StreamableImage image) => false;
        public void LoadImage(StreamableImage image, Action<Texture?> onLoaded) => Answer = onLoaded;
        public void RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded) { }
    }

    /// <summary>An event's tiles are created while the play loads, and loading doesn't wait long for their icon.</summary>
    [Fact]
    public void The_icon_of_an_event_is_shown_on_its_tiles_even_if_the_icon_is_loaded_late()
    {
        SlowServer server = new();
        Container.UnBind<IStreamableImageController>();
        Container.Bind<IStreamableImageController>().FromInstance(server);
        Setup.AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate { tileIcon = new() };
        // The routine is started but not waited for, so the tiles are prepared while the icon is
        // still missing.
        Routine.Start(Get<TileIconFactory>().PreLoadEventTileIcon());
        Prepare(Chart(Tap(4), Tap(6)));
        Notes.Interactions[1].SetTotaliseEventTile();
        server.Answer(new(40, 20));
        Show(2.5);
        var tile = SceneObject.FindAll<InteractionTotaliserEventTile3DBendy>().Single();
        Assert.Equal(20, tile.GetInChildren<RhythmGameSpriteElement>()!.Sprite!.Area.Height);
    }
}
