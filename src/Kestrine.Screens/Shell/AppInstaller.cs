using Kestrine.Game.Alone;
using Kestrine.Game.Attribution;
using Kestrine.Game.Commands;
using Kestrine.Game.Delivery.Files;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.Developer;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Popups;
using Vantor.Sound;

namespace Kestrine.Screens.Shell;

/// <summary>
/// Installs everything that exists as long as the game runs, such as the configuration, the settings of this device, sound, and the canvas.
/// </summary>
public sealed class AppInstaller : DiVantorInstaller
{
    public override void InstallTo(DiVantorContainer container)
    {
        container.Bind<IDiUpdater>().And<IDiLateUpdater>().From<DiVantorBehaviour>();
        container.Bind<IServerTime>().NotSingle().FromMethod(static _ => ServerTime.Instance);
        container.Bind<IPrefsStorage>().From<VantorPlayerPrefsStorage>();
        container.Bind<EventBus>().And<IEventBus>().FromInstance(new EventBus("App"));
        container.Bind<Signal<PauseResumeOrRestartEvent>>();

        container.Bind<ConfigHandle<GameConfig>>().FromInstance(Config.GameConfigHandle);
        // The configuration isn't stored here, since each new session may bring a newer one.
        container.Bind<GameConfig>().NotSingle().FromMethod(static _ => Config.GameConfig);
        container.Bind<ConfigHandle<AudioConfig>>().FromInstance(Config.AudioConfigHandle);
        container.Bind<SongConfig>().NotSingle().FromMethod(static _ => Config.SongConfig);
        AppContextFeatureFlags flags = new(Config.GameConfigHandle);
        container.Bind<IDeviceFilterInfoProvider>().And<AppContextFeatureFlags>().FromInstance(flags);
        container.Bind<FeatureFlags>().NotSingle().FromMethod(_ => flags.FeatureFlags);
        container.Bind<DeviceSettings>().FromInstance(new DeviceSettings());
        container.Bind<ConfigHandle<Kestrine.Model.Scaling.ScalingConfig>>().FromInstance(Config.ScalingConfigHandle);
        KestrineAppAnalytics.BindTo(container);
        container.BindAppAttribution();
        container.Bind<PerfGameData>();
        container.Bind<KestrineFeatureScaling>();
        container.Bind<Scaling>();
        container.Bind<AudioInfoSystem>().FromInstance(new AudioInfoSystem());
        container.Bind<AudioInfoDataProvider>();
        if (AndroidVibrator.Create() is { } vibrator) container.Bind<IVibrator>().FromInstance(vibrator);
        container.Bind<DeviceProfile>();
        container.Bind<AppStateMonitor>();
        container.Bind<LocalSaves>();
        container.Bind<LocalServices>().FromInstance(GameStart.Services);
        GameStart.Services.BindApp(container);

        container.Bind<AudioBankLoader>();
        BindSound(container);
        if (Assets.Load<Template>("text_tags") is { } tags && tags) tags.Instantiate(container.Context.Object);
        container.Bind<PlaybackSpeed>();
        container.Bind<MusicPlayerPlaybackTime>();
        container.Bind<Signal<MusicStarted>>();
        container.Bind<MusicPlayer>();
        container.Bind<IMusicEQController>().From<MusicEQController>();
        container.Bind<Signal<KestrineAudioStateMenuSubFlowChangedEvent>>();
        container.Bind<KestrineAudioState>();
        container.Bind<JudgementSounds>();

        container.Bind<AssetPreloader>();
        container.Bind<ImageStorage>();
        container.Bind<FileDetailsLoadingManager>().FromMethod(static app => new(
            app.Resolve<AppCoroutineRunner>()!, new FileStorage(Path.Combine(Engine.Platform.DataFolder, "streamableemojis"))));
        container.Bind<KestrineStreamableImageControllerSettings>();
        container.Bind<IStreamableImageController>().FromMethodInjected(static app => new StreamableImageController(
            app.Resolve<AppCoroutineRunner>()!, new FileStorage(Path.Combine(Engine.Platform.DataFolder, "streamedimages")),
            app.Resolve<KestrineStreamableImageControllerSettings>()!));
        container.Bind<Signal<UIButton.ClickedEvent>>();
        container.BindCanvas();
        container.BindPooling();
        container.Bind<UIContainer>();
        container.Bind<ScreenManager>();
        container.Bind<BasicFpsRecorder>();
        container.Bind<CpuFrequencyReader>();
        container.Bind<PerformanceMonitor>();
        var features = Feature.AllOf([typeof(AppInstaller).Assembly, .. DeveloperRun.ToolAssemblies]);
        container.Bind<IReadOnlyList<Feature>>().FromInstance(features);
        container.Bind<LoadingScreenController>();
        container.Bind<DefaultLoadingScreenProvider>();
        container.Bind<ArtistLoadingScreenProvider>();
        container.Bind<ConfigHandle<LiveOpsLoadingScreenConfig>>().FromInstance(Config.LiveOpsLoadingScreenConfigHandle);
        container.Bind<KestrineAppTime>();
        container.Bind<LoadingScreenLiveOpsController>();
        container.Bind<FastLoadingTransitions>();
        container.Bind<Signal<ShowPopupWithButtonsEvent>>();
        container.Bind<PopupListenerAppContext>();
        container.Bind<PlayerReports>();
        container.Bind<ErrorHandling>().And<IErrorHandling>().And<IPlayStatus>();
        container.Bind<AppPauseResumeRestartDetection>();
        container.Bind<Signal<Performance_AppStateChangedEvent>>();
        container.Bind<KestrinePerformanceAnalytics>();
        container.Bind<KestrinePerformanceTesting>();
        container.Bind<KestrineLoadTimeTracker>().Lazy();
        container.Bind<AppCrashDetection>();
        container.Bind<KestrineAppCrashDetection>();
        container.Bind<AppLowMemoryDetection>();
        container.Bind<LegalTexts>().Lazy();
        container.Bind<ITamberURLHandler>().From<TamberURLHandler>();
        container.Bind<IBackButton>().From<AndroidBackButton>();
        container.Bind<KeyNavigation>();

        container.Bind<LangConfigHandle>().FromInstance(Config.LangConfigHandle);
        container.Bind<ConfigHandle<FontFallbackConfig>>().FromInstance(Config.FontFallbackConfigHandle);
        container.Bind<Signal<LocalisationChangedEvent>>();
        container.Bind<FontFallbackHandler>();
        container.Bind<LocalisedFonts>();
        container.Bind<LocalisationSystem>();

        container.Bind<SessionStartupCoroutineRunner>();
        container.BindCommand<Signal<StartupSession_Event>, StartupSession_Command, StartupSession_Event>();
        container.BindCommand<Signal<RestartEvent>, RestartApp_Command, RestartEvent>();
        foreach (var feature in features) feature.BindApp(container);
    }

    /// <summary>
    /// Binds the component that plays the game's sounds. If the configuration has a template for it, that template is used.
    /// </summary>
    static void BindSound(DiVantorContainer container)
    {
        var bound = container.Bind<QuillAudio>();
        if (Config.GameConfig.Audio.Wwise is { } named && Assets.Load<Template>(named.id) is { } template && template)
            bound.FromMethod(_ => template.Instantiate(container.Context.Object, container.Inject).Get<QuillAudio>()!);
    }

    /// <summary>Loads the sounds that are needed everywhere, starts the music system, and prepares the loading screens.</summary>
    public static void StartServices(DiContainer container)
    {
        var banks = container.Resolve<AudioBankLoader>()!;
        var settings = Config.AudioConfig.Settings;
        foreach (var asset in (
            VantorAsset?[])[settings?.GameLogoBankAsset, settings?.MusicSystemMetaBankAsset, settings?.PersistentBankAsset])
            if (asset != null && Assets.Load<SoundBank>(asset.id) is { } bank && bank) banks.LoadBankImmediately(asset.id, bank);
        container.Resolve<MusicPlayer>()!.StartMusicSystem();

        var loading = container.Resolve<LoadingScreenController>()!;
        loading.AddLoadingScreenProvider(container.Resolve<DefaultLoadingScreenProvider>()!);
        loading.AddLoadingScreenProvider(container.Resolve<ArtistLoadingScreenProvider>()!);
        container.Resolve<IMusicEQController>()!.SetEQShouldBeActive(true);

        // The configuration defines how far a finger may move during a tap. This applies no matter which template the event dispatcher
        // comes from.
        container.Inject(container.Resolve<EventDispatcher>()!.Object.AddMissingComponent<PhysicalDragThreshold>());
        container.Resolve<Signal<PauseResumeOrRestartEvent>>()!.Add(
            change => container.Resolve<QuillAudio>()!.SetInBackground(change.Action == PauseResumeOrRestart.Paused));

        var queue = container.Resolve<AppAssetBundleQueue>()!;
        container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(queue.OnPlayChanged);
        // Downloads usually resume when a play's results appear. If the player leaves the song early, there are no results, so they resume
        // here.
        container.Resolve<Signal<Performance_AppStateChangedEvent>>()!.Add(change =>
        {
            if (change.CurrentStage == Performance_AppStateChangedEvent.Stage.LoadingIntoMainMenu) queue.ResumeAfterPlay();
        });

        var developer = container.Resolve<DeviceSettings>()!.Developer;
        container.Resolve<TesselAssetLoader>()!.AssetBundleManager.Debug_DownloadsPaused =
            developer.DebugSettings_PauseAssetBundleDownloads.Value;
    }
}
