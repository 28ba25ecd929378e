using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Play;
using Kestrine.Screens.Popups;
using Kestrine.Screens.SongList;

namespace Kestrine.Screens.Shell;

/// <summary>Leads to the list of songs, from the start or from a play.</summary>
public sealed class GotoMainMenu_Command : ChangeGameSceneContextCommand<GotoMainMenu_Event>
{
    const string LockName = "FrontendState Initialise";

    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly KestrineAudioState kestrineAudioState = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly IMusicEQController musicEQController = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly IBackButton backButton = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongConfig songConfig = null!;
    [Inject] readonly SongListResults songListResults = null!;
    [Inject] readonly Signal<GotoRhythmGame_Event> gotoRhythmGame = null!;

    public override void Execute(GotoMainMenu_Event evt) => coroutineRunner.StartCoroutine(GotoMainMenuCoroutine());

    IEnumerator GotoMainMenuCoroutine()
    {
        backButton.Clean();
        using (eventBus.LockInteraction(LockName))
        {
            bool comesFromPlay = appStateMonitor.appState == AppStateType.RhythmGame;
            appStateMonitor.appState = AppStateType.Frontend;
            kestrineAudioState.FrontendLoading();
            quillAudio.EnsureAudioIsNotMuted();
            musicEQController.SetEQShouldBeActive(true);
            if (comesFromPlay && !loadingScreenController.Showing) yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
            CleanupGameScene();
            GameSceneContext frontend = GameSceneContext.Create("FrontEnd", new DiInstallerCallback(container =>
            {
                container.Bind<Signal<ContextDisabledEvent>>();
                container.Bind<VantorFactory>();
                container.Bind<ContextScreens>().From<FrontendContextScreens>();
                container.Bind<ShowInfoPopupCommand>();
            }));
            ShowSongs(frontend.Container.Resolve<VantorFactory>()!);
            kestrineAudioState.LoadingEnd();
            kestrineAudioState.AppFrontendBegin();
            eventBus.Fire(new MainMenuControllerStateChangedEvent(MainMenuState.PlaySong));
            yield return loadingScreenController.WaitForLoadingScreenLoadComplete();
            if (loadingScreenController.Showing) yield return loadingScreenController.HideCoroutine();
        }
    }

    void ShowSongs(VantorFactory vantorFactory)
    {
        BeatmapSongListScreen songs = vantorFactory.InstantiateUIScreen<BeatmapSongListScreen>(
            Assets.Load<Template>("screens/debug_song_list_screen")!.Original, gameCanvas.BottomLayer)!;
        songs.SetDestroyOnTransitionOut(true);
        songs.Setup([.. TesselModelGameConfigExtensions.GetAllBeatmapsInGameEnumerable(gameConfig, songConfig)], beatmap =>
            songs.Close(() => gotoRhythmGame.Dispatch(new(songListResults.CreateGameSetup(beatmap)))));
        songs.Enter();
    }
}
