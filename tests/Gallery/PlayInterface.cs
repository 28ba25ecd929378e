/*
 * Starts an interface context in which the screens of a play can be created without playing. The
 * constructor loads the configurations into one root, binds the services, and then prepares the
 * chart, track, colours and scoring in the order in which they depend on each other. Afterwards a
 * scene adds the stage picture and screens, announces the loaded play with TellLoaded, and hands
 * out made-up results from Result.
 */
using Kestrine.Game.Sound;
using Kestrine.Rules.Authoring;
using Kestrine.Rules.Conditions;
using Kestrine.Rules.Features;
using Kestrine.Rules.Play;
using Kestrine.Rules.Songs;
using Quillon.Serialisation;

namespace Gallery;

/// <summary>What a play's screens ask for, over the game's own configuration and songs, with a picture of the stage behind them.</summary>
public sealed class PlayInterface : IDeviceFilterInfoProvider
{
    /// <summary>
    /// The configurations read in the constructor and the context itself share this root.
    /// </summary>
    public readonly TesselRoot Root = new();
    public readonly GameSetup Setup = new();
    public readonly DiContext Context;
    public readonly SongConfig Songs;
    public readonly BeatmapTemplate Beatmap;

    /// <summary>
    /// Chart is an index into Songs.Beatmaps, and one outside the list throws. Install receives the
    /// container after the bindings made here, so that a caller can add its own.
    /// </summary>
    public PlayInterface(int chart = 3, Action<DiVantorContainer>? install = null)
    {
        _ = Config.AllConfigHandles; // says where databases lie
        var config = new ConfigHandle<GameConfig>(Root, new()).Data;
        ConfigHandle<BeatmapsConfig> beatmaps = new(Root, new());
        // Only reading Data matters here and in the two discarded reads below; the values aren't
        // used. Each handle gets the same root as the game and song configurations.
        _ = beatmaps.Data;
        _ = new ConfigHandle<AudioConfig>(Root, new()).Data;
        _ = new ConfigHandle<Kestrine.Model.Assets.AssetsConfig>(Root, new()).Data;
        Songs = new ConfigHandle<SongConfig>(Root, new()).Data;
        Beatmap = Songs.Beatmaps[chart];
        Setup.BeatMap = Beatmap;
        Context = GameInterface.Start(container =>
        {
            container.Bind<IDiUpdater>().From<DiVantorBehaviour>();
            container.Bind<GameConfig>().FromInstance(config);
            container.Bind<SongConfig>().FromInstance(Songs);
            container.Bind<DeviceSettings>().FromInstance(new DeviceSettings());
            container.Bind<KestrineFeatureScaling>().FromInstance(new KestrineFeatureScaling());
            container.Bind<AudioInfoSystem>().FromInstance(new AudioInfoSystem());
            container.Bind<AudioInfoDataProvider>().Lazy();
            container.Bind<DeviceProfile>().Lazy();
            // This object answers the flags' questions about the device, with the fixed platform,
            // environment and country at the end of the bindings' lifetime below.
            container.Bind<FeatureFlags>().FromInstance(new FeatureFlags(config.Config, config.FeatureFlags, this));
            container.Bind<Requirements>().Lazy();
            container.Bind<UIContainer>().Lazy();
            container.Bind<ScreenManager>().Lazy();
            container.Bind<BeatmapInstance>().Lazy();
            container.Bind<GradingSystem>().Lazy();
            container.Bind<GameSetup>().FromInstance(Setup);
            container.BindNotesAndScoring();
            // The scene is tilted by 35 degrees around the x axis. Its camera is disabled, but the
            // asset still offers it as the interaction camera to code that needs one.
            SceneObject scene = new("Track") { LocalRotation = Angles.ToRotation(new(35, 0, 0)) };
            var asset = scene.Add<RhythmGameAsset>();
            asset.InteractionCamera = scene.Add<Camera>(camera => (camera.FieldOfView, camera.Enabled) = (30, false));
            container.Bind<RhythmGameAsset>().FromInstance(asset);
            install?.Invoke(container);
        }, Root);
        // These steps build on each other: the lanes need both the beatmap instance and the filled
        // track. The colours and the scoring are set up for the same chart afterwards.
        Get<BeatmapInstance>().SetupWithBeatmap(Beatmap);
        new BendyTrackCreator(Get<RhythmGameAsset>()).PopulateTrackSplineData(Get<TrackSplineData>());
        Get<TrackSplineBeatmapData>().PopulateTrackSplineBeatmapData(Get<TrackSplineData>(), Get<BeatmapInstance>());
        Get<GameSongStreakColorData>().SetupStreakColors(Beatmap);
        Get<ScoringData>().Initialise();
        Get<GameScoring>().Initialise();
    }

    /// <summary>
    /// Fixed answers, so that the flags don't depend on the machine that draws the pictures.
    /// </summary>
    Platform IDeviceFilterInfoProvider.DevicePlatform => Platform.ANDROID;
    string IDeviceFilterInfoProvider.EnvironmentName => "prod";
    string IDeviceFilterInfoProvider.CountryCode => "GB";

    public T Get<T>() where T : class => Context.Container.Resolve<T>()!;

    /// <summary>A play that came to this part of what its notes are worth.</summary>
    public RhythmGameResult Result(BeatmapTemplate beatmap, float score)
    {
        // The counts come from the live scoring, while the points are calculated from the
        // fraction. With a maximum of 1000 and a score of 0.5, the notes give 500 points and the
        // checkpoint is 2, as 2.5 is cut off.
        var scoring = Get<GameScoring>();
        return new()
        {
            GameSetup = Setup, Beatmap = beatmap, ResultType = SongResultType.TotallyComplete, ScoreTypeCounts = scoring.ScoreTypeCounts,
            InteractionTypeCounts = scoring.InteractionTypeCounts, ScoreForInteractions = (int)(beatmap.GetMaxScore() * score), ScoreForStages = 0,
            AbsoluteMaxScoreForStages = 0, CheckpointReached = (int)(score * 5), MaxStreak = 118, MaxStreakMultiplier = 5,
        };
    }

    /// <summary>As everybody hears when a play was loaded.</summary>
    public void TellLoaded() => Get<Signal<RhythmGameDataChange_Event>>().Dispatch(new(Get<TrackSplineData>(), Get<TrackSplineBeatmapData>(), Get<BeatmapInstance>()));

    /// <summary>A copy above the stage.</summary>
    public T Add<T>(string template) where T : class => Get<VantorFactory>()
        .InstantiateFromPrefab<T>(Assets.Load<Template>(template)!.Original, Get<GameCanvas>().HudLayer.Object)!;

    public void AddStage()
    {
        // Works on the bottom layer, while Add puts screens on the HUD layer.
        var layer = Get<GameCanvas>().BottomLayer;
        Add("title/sky", 0, 0, 1080, 1920);
        Add("track/lanes", 0, 560, 1080, 1360);

        // Each picture is moved behind its existing siblings in the order, so the lanes, added
        // second, cover the sky. The lanes begin at 560 and are 1360 high, so they end at 1920,
        // level with the sky's lower edge.
        void Add(string sprite, float left, float top, float width, float height)
        {
            var image = Interface.AddImage(layer, sprite, left, top, width, height, Color.White, Assets.Load<Sprite>(sprite));
            image.Object.SiblingIndex = int.MaxValue;
        }
    }
}
