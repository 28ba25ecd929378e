using Kestrine.Game.Sound;
using Kestrine.Rules.Features;
using Kestrine.Rules.Play;
using Kestrine.Screens.SongList;
using Quillon.Serialisation;
using Vantor;

namespace Kestrine.Screens.Tests.Play;

/// <summary>A stage with the game's own configuration, one of its songs, and what the screens of a play ask for.</summary>
sealed class PlayStage : IDisposable, IDeviceFilterInfoProvider
{
    readonly Stage stage;

    public PlayStage()
    {
        // Whoever asks first tells where the baked files are.
        _ = Kestrine.Game.Configuration.Config.AllConfigHandles;
        TesselRoot root = new();
        ConfigHandle<GameConfig> gameConfig = new(root, new());
        Config = gameConfig.Data;
        _ = (new LangConfigHandle(root, new()).Data, new ConfigHandle<AudioConfig>(root, new()).Data,
            new ConfigHandle<AssetsConfig>(root, new()).Data, new ConfigHandle<BeatmapsConfig>(root, new()).Data);
        Songs = new ConfigHandle<SongConfig>(root, new()).Data;
        Beatmap = Songs.Beatmaps.First(beatmap => beatmap.idLabel.StartsWith("glass_tides"));
        Setup.BeatMap = Beatmap;
        stage = new(container =>
        {
            container.Bind<IDiUpdater>().From<Quillon.Hosting.Contexts.DiVantorBehaviour>();
            container.Bind<ConfigHandle<GameConfig>>().FromInstance(gameConfig);
            container.Bind<GameConfig>().FromInstance(Config);
            container.Bind<SongConfig>().FromInstance(Songs);
            container.Bind<Signal<ShowPopupWithButtonsEvent>>();
            container.Bind<FindBeatmapFromTrackName>().Lazy();
            container.Bind<BeatmapSongListSearch>().Lazy();
            container.Bind<DeviceSettings>().FromInstance(new DeviceSettings());
            container.Bind<KestrineFeatureScaling>().FromInstance(new KestrineFeatureScaling());
            container.Bind<AudioInfoSystem>().FromInstance(new AudioInfoSystem());
            container.Bind<AudioInfoDataProvider>().Lazy();
            container.Bind<DeviceProfile>().Lazy();
            container.Bind<FeatureFlags>().FromInstance(new FeatureFlags(Config.Config, Config.FeatureFlags, this));
            container.Bind<BeatmapInstance>().Lazy();
            container.Bind<GradingSystem>().Lazy();
            container.Bind<GameSetup>().FromInstance(Setup);
            container.Bind<CacheScoreTypeNames>().Lazy();
            container.BindNotesAndScoring();
            container.Bind<RhythmGameColours>().Lazy();
            container.Bind<MissedFeedbackController>().Lazy();
        });
        stage.Get<BeatmapInstance>().SetupWithBeatmap(Beatmap);
        stage.Get<GameScoring>().Initialise();
    }

    public GameConfig Config { get; }
    public SongConfig Songs { get; }
    public GameSetup Setup { get; } = new();
    public BeatmapTemplate Beatmap { get; }

    public T Get<T>() => stage.Get<T>();
    public void Frames(int count = 1) => stage.Frames(count);
    public bool Until(Func<bool> condition) => stage.Until(condition);

    public T Add<T>(string template) where T : Component
    {
        var added = stage.Factory.InstantiateFromPrefab<T>(Assets.Load<Template>("screens/" + template)!.Original, stage.Canvas.HudLayer.Object)!;
        if (added is UIScreen screen) screen.OnLoaded();
        stage.Frames();
        return added;
    }

    Platform IDeviceFilterInfoProvider.DevicePlatform => Platform.ANDROID;
    string IDeviceFilterInfoProvider.EnvironmentName => "prod";
    string IDeviceFilterInfoProvider.CountryCode => "GB";

    public void Dispose() => stage.Dispose();
}
