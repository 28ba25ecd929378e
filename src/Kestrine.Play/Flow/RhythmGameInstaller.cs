using Kestrine.Play.Flow.Tutorials;

namespace Kestrine.Play.Flow;

/// <summary>Binds everything that belongs to one play. The objects are created from templates, and destroyed when the play ends.</summary>
public sealed class RhythmGameInstaller(GameSetup gameSetup) : IDiInstaller
{
    public void InstallTo(DiVantorContainer container)
    {
        container.Bind<IDiUpdater>().And<IDiLateUpdater>().From<DiVantorBehaviour>();
        container.Bind<VantorFactory>();
        container.Bind<Signal<ContextEnabledEvent>>();
        container.Bind<Signal<ContextDisabledEvent>>();
        container.Bind<GameSetup>().FromInstance(gameSetup);
        container.Bind<GameBehaviourOptions>();
        container.Bind<GameBehaviourController>().Lazy();
        if (container.Resolve<FeatureFlags>()!.EnableTouchBugDataLogging) container.Bind<TouchBugDataRecorder>();
        container.Bind<CacheScoreTypeNames>().Lazy();
        container.BindNotesAndScoring();
        container.BindTrackAndStage();
        container.BindNoteVisuals();
        container.Bind<Signal<StreakIndexChangedEvent>>();
        container.Bind<Signal<ScoreInteractionResult>>();
        container.Bind<UpdateVisualsForStreakMilestone_Command>().Lazy();
        container.Bind<Signal<UpdateVisualsForStreakMilestone_Event>>().FromMethod(resolving =>
        {
            Signal<UpdateVisualsForStreakMilestone_Event> signal = new();
            signal.Add(evt => resolving.Resolve<UpdateVisualsForStreakMilestone_Command>()!.Execute(evt));
            return signal;
        }).Lazy();
        if (AppConfig.AppStartup == AppConfig.AppStartupType.Beatmapping) container.Bind<VisualizerIntensityMonitor>();

        var config = container.Resolve<GameConfig>()!;
        var screens = config.UIConfig.Screens;
        container.Bind<RhythmGameAsset>().FromMethod(_ => MakeAsset(container, config)).Lazy();
        container.InstantiateAndBind<RhythmGameMaterialProvider>(Original(config.GameplayAssets.RhythmGameMaterialProvider)).Lazy();
        container.Bind<TrackViewBendyRhythmGame>().FromMethod(
            _ => MakeTrack(container, config.GameModeTemplates)).And<ITrackTouchCaster>().Lazy();
        BindFromTrack<TrackBeatLineView>(container);
        BindFromTrack<TrackAccuracyTargetRhythmGame>(container);
        BindOnCanvas<RhythmGameHUD>(container, screens.RhythmGameHUD, static canvas => canvas.HudLayer).And<IStreakHud>();
        BindOnCanvas<RhythmGameTutorialOverlay>(container, screens.RhythmGameTutorialOverlay, static canvas => canvas.TutorialLayer);
        foreach (var feature in container.Resolve<IReadOnlyList<Feature>>()!) feature.BindPlay(container);
        container.Bind<RhythmGameContextScreens>();
        BindScreen<RhythmGameAccuracyFeedback>(container).And<IStreakFeedback>();
        BindScreen<RhythmGameIntroHUD>(container);
        BindScreen<RhythmGamePauseConfirmationScreen>(container);
        BindScreen<RhythmGameMissedUI>(container);
        container.Bind<MissedFeedbackController>().Lazy();

        container.Bind<PlayProgress>().Lazy();
        container.Bind<VisibleInteractions>().And<IVisibleInteractionHandler>().Lazy();
        container.Bind<WaitingNotes>().Lazy();
        container.Bind<IntroNotes>().And<IIntroNotes>().Lazy();
        container.Bind<NoteTouches>().Lazy();
        container.Bind<NoteOutcomes>().And<IInteractionListener>().Lazy();
        container.Bind<Misses>().Lazy();
        container.Bind<SongRewind>().Lazy();
        container.Bind<WaitingSong>().Lazy();
        container.Bind<PlayReset>().Lazy();
        container.Bind<FailedSong>().Lazy();
        container.Bind<InterruptedSong>().Lazy();
        container.Bind<StreakAnnouncer>().Lazy();
        container.Bind<TrackMotion>().Lazy();
        container.Bind<GameController>().Lazy();
        container.Bind<PlayInterface>().Lazy();
        container.Bind<Func<IRhythmGameFlowListener>>()
            .FromMethod(resolving => () => (IRhythmGameFlowListener)resolving.Resolve<VantorFactory>()!
            .Instantiate(gameSetup.GameOverFlowType ?? throw new InvalidOperationException("The play doesn't say what follows it.")))
                .Lazy();
        container.BindCommand<Signal<GenerateTrack_Event>, GenerateTrack_Command, GenerateTrack_Event>();
        container.BindCommand<Signal<ChangeBeatmap_Event>, ChangeBeatmap_Command, ChangeBeatmap_Event>();
        container.Bind<NoGarbageCollectionDuringGamePlay>();
        container.Bind<ScreenSpaceRenderingDuringGamePlay>();
        container.Bind<GameInputLogger>();
        container.Bind<GameInputController>();
        // When the song begins, the tracker uploads earlier reports, and then the analytics pause uploads. So the tracker is bound first.
        container.Bind<RhythmGamePerformanceTracker>();
        container.Bind<KestrineRhythmGameAnalytics>();
    }

    /// <summary>
    /// Returns the templates that a play needs. If a template is in an asset bundle, it has to be loaded before the play is created.
    /// </summary>
    public static VantorAsset?[] GetTemplates(GameConfig config) =>
    [
        config.GameplayAssets.GameCamera, config.GameplayAssets.RhythmGameMaterialProvider, config.GameModeTemplates.TrackViewBendy,
        config.UIConfig.Screens.RhythmGameHUD, config.UIConfig.Screens.RhythmGameTutorialOverlay,
        config.TopOfFunnelConfig.RhythmGameScene, config.GameplayAssets.MissInteractionVisual,
        config.GameModeTemplates.GameModeAsset, config.GameModeTemplates.TrackAccuracyView, config.GameModeTemplates.TrackEqualizer,
        config.GameModeTemplates.TrackBeatLineView, config.GameModeTemplates.TrackDropShadow, config.GameModeTemplates.TrackAlbumArt,
        config.GameModeTemplates.TrackVFX,
    ];

    internal static SceneObject Original(VantorAsset? template) => FindOriginal(template)!;

    public static SceneObject? FindOriginal(VantorAsset? template)
    {
        if (template == null) return null;
        var loaded = AppContext.Instance.Container.Resolve<AssetPreloader>()!.GetAsset(template);
        if (!loaded) loaded = Assets.Load<Template>(template.id);
        return loaded ? loaded.Original : null;
    }

    /// <summary>
    /// Creates the play's camera with its <see cref="RhythmGameAsset"/>. If the configuration names a separate template for the asset, that
    /// asset is used instead. It gets the play's camera if it has none of its own.
    /// </summary>
    static RhythmGameAsset MakeAsset(DiVantorContainer container, GameConfig config)
    {
        var own = container.InstantiateAndInject<RhythmGameAsset>(Original(config.GameplayAssets.GameCamera))!;
        var named = MakeNamed<RhythmGameAsset>(container, config.GameModeTemplates.GameModeAsset, own.Object);
        if (!named) return own;
        if (!named.InteractionCamera) named.InteractionCamera = own.InteractionCamera;
        return named;
    }

    /// <summary>
    /// Creates the track with everything on it. If the configuration names separate templates for parts of the track, these replace the
    /// track's own.
    /// </summary>
    static TrackViewBendyRhythmGame MakeTrack(DiVantorContainer container, GameModeTemplates templates)
    {
        var track = container.InstantiateAndInject<TrackViewBendyRhythmGame>(Original(templates.TrackViewBendy))!;
        Replace<TrackAccuracyTargetRhythmGame>(templates.TrackAccuracyView);
        Replace<TrackEqualizer>(templates.TrackEqualizer);
        Replace<TrackBeatLineView>(templates.TrackBeatLineView);
        Replace<TrackDropShadow>(templates.TrackDropShadow);
        Replace<TrackAlbumArt>(templates.TrackAlbumArt);
        Replace<TrackVFX>(templates.TrackVFX);
        return track;

        void Replace<T>(VantorAsset? template) where T : TrackPart
        {
            var own = track.Object.GetInChildren<T>(true);
            if (MakeNamed<T>(container, template, track.Object) && own) own.Object.DestroyNow();
        }
    }

    static T? MakeNamed<T>(DiVantorContainer container, VantorAsset? template, SceneObject parent) where T : Component =>
        FindOriginal(template) is { } original && original ? container.InstantiateAndInject(original, parent).GetInChildren<T>(true) : null;

    /// <summary>
    /// Binds a part of the interface on the canvas. The canvas outlives the play, so the part is destroyed separately when the play ends.
    /// </summary>
    static DiBindingChain<T> BindOnCanvas<T>(DiContainer container, VantorAsset? template, Func<GameCanvas, UIRect> getLayer)
        where T : Component => container.Bind<T>().FromMethod(resolving =>
        {
            var part = resolving.Resolve<VantorFactory>()!.InstantiateFromPrefab<T>(
                Original(template), getLayer(resolving.Resolve<GameCanvas>()!).Object)!;
            resolving.Resolve<Signal<ContextDisabledEvent>>()!.Add(_ => part.Object.Destroy(), part);
            return part;
        }).Lazy();

    static DiBindingChain<T> BindScreen<T>(DiContainer container) where T : UIScreen =>
        container.Bind<T>().FromMethod(static resolving => resolving.Resolve<RhythmGameContextScreens>()!.Create<T>()).Lazy();

    static void BindFromTrack<T>(DiContainer container) where T : Component =>
        container.Bind<T>().FromMethod(resolving => resolving.Resolve<TrackViewBendyRhythmGame>()!.Object.GetInChildren<T>(true)!).Lazy();
}
