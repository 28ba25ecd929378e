/*
 * Prepares one chart and the services around it, so that the screens of a play can be shown
 * without playing. PlayFixture supplies the configuration, the setup and most rules; this class
 * adds the canvas context, the track and the screen services. The constructor finishes the chart,
 * track, colours and scoring, after which scenes can add screens, dispatch TellLoaded and ask for
 * results.
 */
using Gallery.Play;
using Kestrine.Rules.Authoring;
using Kestrine.Rules.Play;
using Kestrine.Rules.Songs;
using Quillon.Serialisation;

namespace Gallery;

/// <summary>
/// The services that the screens of a play need, the game's own configuration and songs, and a picture of the stage behind the screens.
/// </summary>
public sealed class PlayScreensFixture
{
    public readonly DiContext Context;
    public readonly BeatmapTemplate Beatmap;
    /// <summary>
    /// Created before the constructor's body runs, which already reads Songs and Setup through it.
    /// </summary>
    readonly PlayFixture play = new();

    public PlayScreensFixture(int chart = 3, Action<DiVantorContainer>? install = null)
    {
        // Chart is an index into the song configuration's beatmaps; one outside the list throws.
        // The chart is put into the setup before the context starts.
        Beatmap = Songs.Beatmaps[chart];
        Setup.BeatMap = Beatmap;
        Context = CanvasFixture.Start(container =>
        {
            play.BindTo(container);
            container.Bind<SongConfig>().FromInstance(Songs);
            container.Bind<UIContainer>().Lazy();
            container.Bind<ScreenManager>().Lazy();
            SceneObject scene = new("Track") { LocalRotation = Angles.ToRotation(new(35, 0, 0)) };
            var asset = scene.Add<RhythmGameAsset>();
            asset.InteractionCamera = scene.Add<Camera>(camera => (camera.FieldOfView, camera.Enabled) = (30, false));
            container.Bind<RhythmGameAsset>().FromInstance(asset);
            container.Bind<Kestrine.Game.Delivery.IStreamableImageController>().From<Kestrine.Game.Delivery.ShippedImages>();
            container.Bind<Signal<ShowPopupWithButtonsEvent>>();
            container.Bind<AppStateMonitor>().Lazy();
            container.Bind<Kestrine.Screens.Payments.BuyingHelper>().Lazy();
            // Runs between the two binding steps of the play fixture: install finds the bindings
            // above, but not yet those that BindRulesTo adds.
            install?.Invoke(container);
            play.BindRulesTo(container);
        }, Root);
        // The beatmap instance and the track's splines have to be filled before the lanes can be
        // calculated from them. Only then do the colours and scoring follow.
        Get<BeatmapInstance>().SetupWithBeatmap(Beatmap);
        new BendyTrackCreator(Get<RhythmGameAsset>()).PopulateTrackSplineData(Get<TrackSplineData>());
        Get<TrackSplineBeatmapData>().PopulateTrackSplineBeatmapData(Get<TrackSplineData>(), Get<BeatmapInstance>());
        Get<GameSongStreakColorData>().SetupStreakColors(Beatmap);
        Get<ScoringData>().Initialise();
        Get<GameScoring>().Initialise();
    }

    /// <summary>
    /// These three forward to the play fixture, so a change to Setup is seen by everything that
    /// uses the same fixture.
    /// </summary>
    public TesselRoot Root => play.Root;
    public GameSetup Setup => play.Setup;
    public SongConfig Songs => play.Songs;

    public T Get<T>() where T : class => Context.Container.Resolve<T>()!;

    /// <summary>Returns the result of a play. The score is a fraction of the chart's maximum.</summary>
    public RhythmGameResult Result(BeatmapTemplate beatmap, float score, SongResultType ending = SongResultType.TotallyComplete)
    {
        // Only the points scale with the score: 0.25 of a maximum of 1000 gives 250. The reached
        // checkpoint is 5 in any case, and the earned ones are 5 for a score above 0 and otherwise
        // 0, which lets a scene show a play that earned nothing.
        var scoring = Get<GameScoring>();
        return new()
        {
            GameSetup = Setup, Beatmap = beatmap, ResultType = ending, ScoreTypeCounts = scoring.ScoreTypeCounts,
            InteractionTypeCounts = scoring.InteractionTypeCounts, ScoreForInteractions = (int)(beatmap.GetMaxScore() * score),
            ScoreForStages = 0, AbsoluteMaxScoreForStages = 0, CheckpointReached = 5, CheckpointsEarned = score > 0 ? 5 : 0,
            MaxStreak = 118, MaxStreakMultiplier = 5,
        };
    }

    /// <summary>Tells all listeners that a play has been loaded.</summary>
    public void TellLoaded() =>
        Get<Signal<RhythmGameDataChange_Event>>().Dispatch(
            new(Get<TrackSplineData>(), Get<TrackSplineBeatmapData>(), Get<BeatmapInstance>()));

    /// <summary>Adds an instance of the template above the stage.</summary>
    public T Add<T>(string template) where T : class => Get<VantorFactory>()
        .InstantiateFromPrefab<T>(Assets.Load<Template>(template)!.Original, Get<GameCanvas>().HudLayer.Object)!;

    public void AddStage()
    {
        // The sky is added first and the lanes second, so that the lanes lie in front.
        var layer = Get<GameCanvas>().BottomLayer;
        Add("title/sky", 0, 0, 1080, 1920);
        Add("track/lanes", 0, 560, 1080, 1360);

        // The large sibling index asks for the last place in the layer, in front of what is
        // already there.
        void Add(string sprite, float left, float top, float width, float height)
        {
            var image = Interface.AddImage(layer, sprite, left, top, width, height, Color.White, Assets.Load<Sprite>(sprite));
            image.Object.SiblingIndex = int.MaxValue;
        }
    }
}
