/*
 * Takes the player from the current scene into a play, in one coroutine that Execute starts. It
 * covers the screen if needed, leaves the old scene and waits for Load, which builds the play's
 * container, stage, notes and music. Load reports through the fields isLoaded and error. With no
 * error the coroutine starts the music and the GameController, otherwise GiveUp returns to the
 * main menu with a popup.
 */
using System.Collections;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Game.Start;

/// <summary>Leads into a play: covers the screen, loads the song and everything that lies on the track, and begins.</summary>
public sealed class GotoRhythmGame_Command : ChangeGameSceneContextCommand<GotoRhythmGame_Event>
{
    public const string ContextName = "RhythmGame";
    const string LockName = "GoToRhythmGameCoroutine";

    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly KestrineAudioState kestrineAudioState = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly BeatmapDataAssetsLoader beatmapDataAssetsLoader = null!;
    [Inject] readonly GameConfig gameConfig = null!;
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
    [Inject(Optional = true)] readonly LoadingScreenController? loadingScreenController = null;

    /// <summary>The id of the text that tells the player why there is no play.</summary>
    string? error;
    /// <summary>
    /// isLoaded is set only at the very end of Load, so an early exit or an exception leaves it
    /// false. hasMusic is set by the callback of LoadAndSetupBeatmap, which runs beside Load.
    /// </summary>
    bool isLoaded, hasMusic;

    public override void Execute(GotoRhythmGame_Event evt) => coroutineRunner.StartCoroutine(GotoRhythmGameCoroutine(evt.GameSetup));

    IEnumerator GotoRhythmGameCoroutine(GameSetup gameSetup)
    {
        backButton?.Clean();
        // Held through all the waits below and released before GiveUp, so the menu and the popup
        // are not asked for under this lock.
        using (eventBus.LockInteraction(LockName))
        {
            appStateMonitor.appState = AppStateType.RhythmGame;
            quillAudio.EnsureAudioIsNotMuted();
            musicEQController.SetEQShouldBeActive(featureScaling.AnyGameEqualizersActive);
            kestrineAudioState.GameLoading(gameSetup.IsProMode, gameSetup.AssociatedLiveOpsEvent);
            // False if a loading screen is already showing: this routine then neither waits for it
            // nor hides it. A missing controller gives false too, which is what makes the
            // null-forgiving uses below valid.
            bool covers = gameSetup.RequiresTransition && loadingScreenController is { Showing: false };
            // The music takes longest, so it is on its way before anything else.
            musicPlayer.PrepareNextMusic(gameSetup.BeatMap?.Song, playImmediately: false);
            if (covers) yield return loadingScreenController!.ShowCoroutine(LoadingScreenType.RhythmGame, data: LoadingScreenDataProvider.CreateForBeatmap(gameSetup.BeatMap));
            ReduceFrameRate();
            // Comes after the loading screen, so that a covered player doesn't see the old scene
            // vanish. It also clears DiSceneContext.Current before Load creates the play's
            // context.
            CleanupGameScene();

            // Whatever goes wrong from here on, the player gets back to the menu and is told why. An exception ends only the load's routine.
            yield return Load(gameSetup);
            // A load that stopped on an exception has set no reason and gets the general text. A
            // reason that is already there, such as play-failed-music, is kept.
            if (!isLoaded) error ??= "play-failed";
            RevertFrameRate();
            if (covers && error == null) yield return loadingScreenController!.WaitForLoadingScreenLoadComplete();
            kestrineAudioState.LoadingEnd();
            if (error == null)
            {
                // Clears away the garbage of loading now, before the music starts, rather than in
                // mid-song.
                GC.Collect();
                kestrineAudioState.AppInGameBegin();
                musicPlayer.PlayNextMusic();
                DiSceneContext.Current!.Container.Resolve<GameController>()!.StartGame();
            }
            if (covers) yield return loadingScreenController!.HideCoroutine();
        }
        if (error != null) GiveUp();
    }

    IEnumerator Load(GameSetup gameSetup)
    {
        bool hasAnswered = false;
        // The callback may come during this call or frames later, and the loop copes with both.
        // Its argument is ignored, since the number of notes below shows whether there is anything
        // to play.
        beatmapDataAssetsLoader.EnsureBeatmapDataLoaded(gameSetup.BeatMap?.BeatmapVariantReference, _ => hasAnswered = true);
        while (!hasAnswered) yield return null;
        // Checked before IsWhole, so a chart without notes is reported as play-failed-notes and
        // not as damaged.
        if (gameSetup.BeatMap.GetInteractionData().Length == 0)
        {
            error = "play-failed-notes";
            yield break;
        }
        if (!BeatmapUtils.IsWhole(gameSetup.BeatMap!))
        {
            error = "play-failed-damaged";
            yield break;
        }
        // No skin means no task. Load waits for the download's end but doesn't check its outcome,
        // so a failed one doesn't by itself prevent the play.
        if (RhythmGameTrackSkinProvider.CalculateTrackSkin(gameSetup, gameConfig, userTrackSkins) is { } skin)
            RunParallelTask(skinAssetLoader.EnsureSkinAssetsDownloaded(skin));
        // The chart is there at once, and while the music loads everything else is made.
        RunParallelTask(RhythmGameShared.LoadAndSetupBeatmap(beatmapInstance, beatmapPlayer, gameSetup.BeatMap!, gameSetup.BeatmapOverrideTemplate, musicPlayer,
            beatmapInstanceSetupCreator.CreateBeatmapInstanceSetup(gameSetup.BeatMap), result => hasMusic = result.Success));

        DiContainer play = GameSceneContext.Create(ContextName, new RhythmGameInstaller(gameSetup)).Container;
        // The result is dropped here and for TrackViewBendyRhythmGame below: the calls are there
        // to have the objects made.
        play.Resolve<GameSongStreakColorData>();
        play.Resolve<ScoringData>()!.Initialise();
        GameScoring scoring = play.Resolve<GameScoring>()!;
        scoring.Initialise();
        play.Resolve<TrackViewBendyRhythmGame>();
        SceneObject stage = play.GetVantorContainer().InstantiateAndInject(Assets.Load<Template>("play/stage")!.Original);
        PrepareShaders(stage);
        RunParallelTask(play.Resolve<TileIconFactory>()!.PreLoadEventTileIcon());
        GameController controller = play.Resolve<GameController>()!;
        // What was made just now listens from the next frame on.
        yield return null;
        play.Resolve<Signal<GenerateTrack_Event>>()!.Dispatch(new(new BendyTrackCreator(play.Resolve<RhythmGameAsset>()!), beatmapInstance));
        controller.Initialise();
        play.Resolve<MutatorController>()!.Setup(gameSetup.GameMutators);
        RhythmGameSceneBG sky = stage.GetInChildren<RhythmGameSceneBG>(true)!;
        // Switched on for a single frame during the load, so that the cost of its first use
        // doesn't fall into the song.
        sky.EnableForPreWarm();
        yield return null;
        sky.DisableForPreWarm();

        GameInteractionController notes = play.Resolve<GameInteractionController>()!;
        // Must come before the scoring, the reset and the visuals, which work on the interactions
        // made here.
        notes.CreateInteractions();
        scoring.InteractionsChanged(notes.Interactions);
        controller.ResetCompletedInteractions();
        IInteractionVisualFactory visuals = play.Resolve<IInteractionVisualFactory>()!;
        // Waited for directly, because the two tasks below use the same factory side by side.
        yield return visuals.Initialise(notes.Interactions);
        RunParallelTask(visuals.PrepareVisualsForInteractions(notes.Interactions));
        RunParallelTask(visuals.PrepareVisualsForInteractions(notes.IntroInteractions));
        controller.InitialiseFailState();
        controller.ResetScore();
        // hasMusic means something only after this wait. Before it, false may just mean that the
        // music is still loading.
        yield return WaitForParallelTasks();
        if (!hasMusic)
        {
            error = "play-failed-music";
            yield break;
        }
        // What shows up first in mid-song needs meshes too.
        VertexList.Stock(2048, ofEachSize: 16);
        IndexList.Stock(4096, ofEachSize: 16);
        isLoaded = true;
    }

    /// <summary>Much of the stage shows up only in the middle of the song, which mustn't wait for a compiler.</summary>
    static void PrepareShaders(SceneObject stage)
    {
        // Renderers without a material or a shader are skipped.
        foreach (Renderer renderer in stage.GetAllInChildren<Renderer>(true))
            if (renderer.SharedMaterial is { Shader: { } shader }) shader.Prepare();
    }

    void GiveUp()
    {
        Logger.WarnCh("Game", "No play: " + error);
        // Destroys a half-built play if its context is already current. After an early exit, such
        // as a chart without notes, the old scene is gone and there is nothing left to destroy.
        CleanupGameScene();
        gotoMainMenu.Dispatch(new(ComingFromSong: true));
        popup.Dispatch(ShowPopupWithButtonsEvent.Apology(error!));
    }
}
