using System.Collections;
using System.Diagnostics;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Play.Flow;

/// <summary>Starts a play: covers the screen, loads the song and everything on the track, and begins.</summary>
public sealed class GotoRhythmGame_Command : ChangeGameSceneContextCommand<GotoRhythmGame_Event>
{
    public const string ContextName = "RhythmGame";
    const string LockName = "GoToRhythmGameCoroutine";

    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly KestrineAudioState kestrineAudioState = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly AudioInfoDataProvider audioInfoDataProvider = null!;
    [Inject] readonly BeatmapDataAssetsLoader beatmapDataAssetsLoader = null!;
    [Inject] readonly TesselAssetLoader tesselAssetLoader = null!;
    [Inject] readonly AssetPreloader preloader = null!;
    [Inject] readonly AppAssetBundleQueue queue = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly UserTrackSkins userTrackSkins = null!;
    [Inject] readonly SessionTrackSkinAssetLoader skinAssetLoader = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly IMusicEQController musicEQController = null!;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;
    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly BeatmapInstance beatmapInstance = null!;
    [Inject] readonly BeatmapInstanceSetupCreator beatmapInstanceSetupCreator = null!;
    [Inject] readonly Signal<GotoMainMenu_Event> gotoMainMenu = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popup = null!;
    [Inject(Optional = true)] readonly IBackButton? backButton = null;

    /// <summary>The id of the text that tells the player why the play couldn't start.</summary>
    string? error;
    bool isLoaded, hasMusic;

    public override void Execute(GotoRhythmGame_Event evt) => coroutineRunner.StartCoroutine(GotoRhythmGameCoroutine(evt.GameSetup));

    IEnumerator GotoRhythmGameCoroutine(GameSetup gameSetup)
    {
        // Two songs that load at the same time would destroy each other's scene. So while a song loads, requests for others are ignored.
        var lastLoad = contextHolder.SongLoad;
        if (lastLoad is { IsDone: false }) yield break;
        var tutorial = AskTutorials(FtueTriggerEventType.OnBeforeGotoRhythmGame);
        if (tutorial.ShouldCancelNormalFlow) yield break;
        if (tutorial.ActionCoroutine is { } lesson) yield return lesson;
        // If another play was requested during the tutorial, that play may have begun by now.
        if (contextHolder.SongLoad != lastLoad) yield break;
        contextHolder.SongLoad = coroutineRunner.StartCoroutine(LoadAndBegin(gameSetup));
        yield return contextHolder.SongLoad;
        if (error != null) ReturnToMenus();
    }

    IEnumerator LoadAndBegin(GameSetup gameSetup)
    {
        backButton?.Clean();
        using (eventBus.LockInteraction(LockName))
        {
            appStateMonitor.StartingRhythmGame();
            quillAudio.EnsureAudioIsNotMuted();
            stateChangedDispatcher.Dispatch(
                new(Performance_AppStateChangedEvent.Stage.LoadingIntoRhythmGame, gameSetup.BeatMap, gameSetup.PlayId));
            musicEQController.SetEQShouldBeActive(featureScaling.AnyGameEqualizersActive);
            kestrineAudioState.GameLoading(gameSetup);
            // The music takes the longest to load, so it is requested first.
            musicPlayer.PrepareNextMusic(gameSetup.BeatMap?.Song, playImmediately: false);
            if (gameSetup.RequiresTransition && !loadingScreenController.Showing)
                yield return loadingScreenController.ShowCoroutine(
                    LoadingScreenType.RhythmGame, data: LoadingScreenDataProvider.CreateForBeatmap(gameSetup.BeatMap));
            else if (loadingScreenController.ActiveLoadingScreen is { } shown && shown
                && shown.GetInChildren<LoadingScreenSongComponent>(true) is { } song) song.SetupForSong(gameSetup.BeatMap);
            loadingScreenController.SetProgress(0.05f);
            ReduceFrameRate();
            gameCanvas.SetCameraBGOpaque(false);
            if (DiSceneContext.Current is { } menus && menus && menus == contextHolder.FrontendContext)
                yield return menus.Container.Resolve<ContextScreens>()!.CloseAndDisableAllScreens();
            var menusClosed = Stopwatch.GetTimestamp();
            UnusedMemory.LeaveMenus();
            CleanupGameScene();

            // If loading fails, the player returns to the menus and is told why. Even an exception in Load doesn't end this method.
            yield return Load(gameSetup);
            if (!isLoaded) error ??= "play-failed";
            loadingScreenController.SetProgress(1);
            RevertFrameRate();
            featureScaling.SetRhythmGameFrameRates();
            if (error == null) yield return WaitForLoadingScreen();
            kestrineAudioState.LoadingEnd();
            if (error == null)
            {
                // The memory of the last song's textures and meshes can be released only after their finalisers have run.
                UnusedMemory.Finalise();
                yield return null;
                UnusedMemory.BeginPlay(Stopwatch.GetElapsedTime(menusClosed));
                UnusedMemory.Release();
                UnusedMemory.CollectSoon();
                kestrineAudioState.AppInGameBegin();
                musicPlayer.PlayNextMusic();
                DiSceneContext.Current!.Container.Resolve<GameController>()!.StartGame();
            }
            // After an error, the loading screen stays visible, and covers the return to the menu.
            if (gameSetup.RequiresTransition && error == null)
            {
                // The play's first frame takes long, and the loading screen's exit animation would be lost in it.
                yield return null;
                yield return loadingScreenController.HideCoroutine();
            }
        }
        // If the player came from the intro questionnaire, its loading screen isn't needed any more.
        loadingScreenController.RemoveAndDestroyLoadingScreen(LoadingScreenType.IntroQuestionnaire);
        if (error == null)
            stateChangedDispatcher.Dispatch(
                new(Performance_AppStateChangedEvent.Stage.LoadedIntoRhythmGame, gameSetup.BeatMap, gameSetup.PlayId));
    }

    /// <summary>
    /// Waits until the loading screen has been visible long enough to read, or until the player skips it, if it has a button for that.
    /// </summary>
    IEnumerator WaitForLoadingScreen()
    {
        var hasButtons = loadingScreenController.AllowEventSystemForLoadingScreen;
        if (hasButtons) eventBus.Fire(new EndInteractionLock(LockName));
        yield return loadingScreenController.WaitForLoadingScreenLoadComplete();
        if (hasButtons) eventBus.Fire(new BeginInteractionLock(LockName));
    }

    IEnumerator Load(GameSetup gameSetup)
    {
        var hasAnswered = false;
        beatmapDataAssetsLoader.EnsureBeatmapDataLoaded(gameSetup.BeatMap?.BeatmapVariantReference, _ => hasAnswered = true);
        while (!hasAnswered) yield return null;
        if (gameSetup.BeatMap.GetInteractionData().Length == 0 && !gameSetup.IsBeingWritten)
        {
            error = "play-failed-notes";
            yield break;
        }
        if (!BeatmapUtils.IsValid(gameSetup.BeatMap!))
        {
            error = "play-failed-damaged";
            yield break;
        }
        loadingScreenController.SetProgress(0.25f);
        yield return WaitForDownload(gameSetup.BeatMap?.Song?.audioAsset?.bundle);
        if (error != null) yield break;
        VantorAsset[] templates = [.. RhythmGameInstaller.GetTemplates(gameConfig).OfType<VantorAsset>()
            .Where(template => template.bundle != null && !preloader.GetAsset(template))];
        foreach (var template in templates) yield return preloader.LoadAsset(template);
        if (RhythmGameTrackSkinProvider.CalculateTrackSkin(gameSetup, gameConfig, userTrackSkins) is { } skin)
            RunParallelTask(skinAssetLoader.EnsureSkinAssetsDownloaded(skin));
        RunParallelTask(audioInfoDataProvider.Refresh());
        // The chart is loaded immediately. The music takes longer; meanwhile, everything else is created.
        RunParallelTask(RhythmGameShared.LoadAndSetupBeatmap(
            beatmapInstance, beatmapPlayer, gameSetup.BeatMap!, gameSetup.BeatmapOverrideTemplate, musicPlayer,
            beatmapInstanceSetupCreator.CreateBeatmapInstanceSetup(gameSetup.BeatMap), result => hasMusic = result.Success));

        loadingScreenController.SetProgress(0.65f);
        var context = GameSceneContext.Create(ContextName, new RhythmGameInstaller(gameSetup));
        // The asset bundles that were loaded for this play are unloaded with it.
        context.Object.Destroyed += _ => Array.ForEach(templates, preloader.UnloadAsset);
        DiContainer play = context.Container;
        loadingScreenController.SetProgress(0.7f);
        yield return SetUpStage(play, gameSetup);
        loadingScreenController.SetProgress(0.9f);
        yield return CreateNotes(play);
        loadingScreenController.SetProgress(0.95f);
        yield return WaitForParallelTasks();
        if (!hasMusic)
        {
            error = "play-failed-music";
            yield break;
        }
        // The provider's materials are listed separately, since notes get their materials only when they appear.
        Vantor.Graphics.Drawing.WarmUp(
            context.Object.GetAllInChildren<Renderer>(true), play.Resolve<RhythmGameMaterialProvider>()!.Materials);
        if (loadingScreenController.ActiveLoadingScreen is { } cover && cover) FitLoadingScreen(cover, play);
        // Some objects appear only later in the song. Memory for their meshes is reserved now, so that none is allocated during the play.
        VertexList.Stock(2048, ofEachSize: 8);
        IndexList.Stock(4096, ofEachSize: 8);
        isLoaded = true;
    }

    /// <summary>Tells the loading screen where the parts of the play are, since some of its own elements may move there.</summary>
    void FitLoadingScreen(LoadingScreen cover, DiContainer play)
    {
        var target = play.Resolve<TrackAccuracyTargetRhythmGame>()!;
        foreach (var action in cover.GetAllInChildren<AnimatePerfectZoneCustomAction>(true))
        {
            action.TrackAccuracyTargetView = target;
            // The loading screen is reused for the next play. Its reference would keep this play in memory until then.
            target.Object.Destroyed += _ => action.TrackAccuracyTargetView = null;
        }
        if (cover.GetInChildren<LoadingScreenGamePositioningComponent>(true) is { } placed)
            RhythmGameHUDUtils.SetupCentralHUDArea(placed.elementToPositionInCentralHUD, gameConfig.TopOfFunnelConfig);
    }

    /// <summary>Waits for the download of the music, which was started earlier, and shows its progress on the loading screen.</summary>
    IEnumerator WaitForDownload(VantorAssetBundle? bundle)
    {
        var bundles = tesselAssetLoader.AssetBundleManager;
        if (bundle == null || bundles.HasAssetBundleBeenDownloaded(bundle, true)) yield break;
        while (bundles.IsAssetBundleQueuedForDownload(bundle))
        {
            loadingScreenController.SetProgress(0.25f + 0.4f * bundles.GetBundleDownloadProgress(bundle, true).ProgressPercent);
            yield return null;
        }
        if (!bundles.HasAssetBundleBeenDownloaded(bundle, true))
            error = queue.ActiveState == AppAssetBundleQueue.eActiveState.PausedStorageLow
                ? "song-download-progress-low-storage" : "play-failed-music";
    }

    IEnumerator SetUpStage(DiContainer play, GameSetup gameSetup)
    {
        play.Resolve<GameSongStreakColorData>();
        play.Resolve<ScoringData>()!.Initialise();
        play.Resolve<GameScoring>()!.Initialise();
        play.Resolve<TrackViewBendyRhythmGame>();

        var stage = play.GetVantorContainer().InstantiateAndInject(
            RhythmGameInstaller.Original(gameConfig.TopOfFunnelConfig.RhythmGameScene));
        stage.SetLayerAndChildLayers(RhythmGameAsset.BackgroundLayer);
        foreach (var crowd in stage.GetAllInChildren<Crowd>(true)) crowd.Object.Layer = RhythmGameAsset.CharactersLayer;
        play.Resolve<RhythmGameAsset>()!.DrawOnly(gameSetup.ActiveRenderSettings);

        RunParallelTask(play.Resolve<TileIconFactory>()!.PreLoadEventTileIcon());
        if (userLiveOpsEvents.Find(gameSetup.AssociatedLiveOpsEvent)?.SongIntroOverlayAsset is { } overlay)
            RunParallelTask(play.Resolve<VantorFactory>()!.InstantiateFromVantorAssetAsyncCoroutine<Component>(
                overlay, static made => { if (made) made.Rect.Fill(); }, play.Resolve<RhythmGameTutorialOverlay>()!.Object));

        var playInterface = play.Resolve<PlayInterface>()!;
        // The objects that have just been created start listening for signals only in the next frame.
        yield return null;
        play.Resolve<Signal<GenerateTrack_Event>>()!.Dispatch(
            new(new BendyTrackCreator(play.Resolve<RhythmGameAsset>()!), beatmapInstance));
        // The interface is set up first: both calls place their objects behind all others, and buttons must get touches before the track.
        playInterface.Setup();
        play.Resolve<GameController>()!.Initialise();
        play.Resolve<MutatorController>()!.Setup(gameSetup.GameMutators);

        // Drawing something for the first time is slow. So objects that appear only at high streaks are drawn once now.
        var sky = stage.GetInChildren<RhythmGameSceneBG>(true);
        var vortex = stage.GetInChildren<PlasmaVortexVfx>(true);
        if (sky) sky.EnableForPreWarm();
        if (vortex) vortex.EnableForPrewarm();
        yield return null;
        if (sky) sky.DisableForPreWarm();
        if (vortex) vortex.DisableForPrewarm();
    }

    IEnumerator CreateNotes(DiContainer play)
    {
        var notes = play.Resolve<GameInteractionController>()!;
        notes.CreateInteractions();
        play.Resolve<GameScoring>()!.InteractionsChanged(notes.Interactions);
        play.Resolve<NoteOutcomes>()!.ResetCompletedInteractions();
        var visuals = play.Resolve<IInteractionVisualFactory>()!;
        yield return visuals.Initialise(notes.Interactions);
        RunParallelTask(visuals.PrepareVisualsForInteractions(notes.Interactions));
        RunParallelTask(visuals.PrepareVisualsForInteractions(notes.IntroInteractions));
        play.Resolve<Misses>()!.CreateMarkers();
        play.Resolve<PlayReset>()!.ResetScore();
    }

    void ReturnToMenus()
    {
        Logger.WarnCh("Game", "No play: " + error);
        CleanupGameScene();
        gotoMainMenu.Dispatch(new(ComingFromSong: true));
        popup.Dispatch(ShowPopupWithButtonsEvent.Apology(error!));
    }
}
