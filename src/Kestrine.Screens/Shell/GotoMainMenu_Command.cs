/*
 * Takes the player from the start of a session, or from a play, to the menus behind a loading
 * screen. Execute starts one coroutine, which asks the tutorials, clears the game scene, gets the
 * menus' context from OpenFrontend and lets ActivateStartingFlow choose what appears first. The
 * order matters: the context must exist before its screens are loaded, and the starting flow comes
 * after both. The context stored in contextHolder on the first visit is the one that later visits
 * reopen.
 */
using Kestrine.Game.Delivery.Queue;
using System.Collections;
using System.Globalization;
using Kestrine.Game.Developer;
using Kestrine.Game.News;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Shell;

/// <summary>Opens the menus. At the start of a session, they are created. After a play, they are as the player left them.</summary>
public sealed class GotoMainMenu_Command : ChangeGameSceneContextCommand<GotoMainMenu_Event>
{
    const string LockName = "FrontendState Initialise";

    [Inject] readonly IReadOnlyList<Feature> features = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly AudioInfoDataProvider audioInfoDataProvider = null!;
    [Inject] readonly KestrineAudioState kestrineAudioState = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly IMusicEQController musicEQController = null!;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;
    [Inject] readonly IBackButton backButton = null!;
    [Inject] readonly ToasterManager toasterManager = null!;
    [Inject] readonly GameAssetPreloader preloader = null!;
    [Inject] readonly AssetPreloader assetPreloader = null!;
    [Inject] readonly LiveopsNewsController newsController = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly GameDeepLinkHandler deepLinkHandler = null!;
    [Inject] readonly FrontendStateData frontendState = null!;
    [Inject] readonly Signal<FtueStateInvalidatedEvent> ftueStateInvalidated = null!;
    [Inject] readonly Signal<ExitingGameEvent> exitingGameEvent = null!;

    /// <summary>
    /// Only starts the coroutine, so a caller can't take the menus to be open when this returns.
    /// </summary>
    public override void Execute(GotoMainMenu_Event evt) => coroutineRunner.StartCoroutine(GotoMainMenuCoroutine(evt));

    IEnumerator GotoMainMenuCoroutine(GotoMainMenu_Event evt)
    {
        // The tutorials are asked before this method changes anything, so cancelling here leaves
        // sound and app state alone. A tutorial that doesn't cancel can still delay the change
        // with its own coroutine.
        var tutorial = AskTutorials(FtueTriggerEventType.OnBeforeGotoMainMenu);
        if (tutorial.ShouldCancelNormalFlow) yield break;
        if (tutorial.ActionCoroutine is { } lesson) yield return lesson;
        backButton.Clean();
        exitingGameEvent.Dispatch(default);
        stateChangedDispatcher.Dispatch(new(Performance_AppStateChangedEvent.Stage.LoadingIntoMainMenu));
        appStateMonitor.StartingFrontend();
        kestrineAudioState.FrontendLoading();
        quillAudio.EnsureAudioIsNotMuted();
        // The lock lasts until the block is left, which is after the three spare frames and before
        // the loading screen starts to hide. Steps that the player mustn't disturb belong inside.
        using (eventBus.LockInteraction(LockName))
        {
            // The loading screen has the colours of the song that the home screen shows.
            if (!loadingScreenController.Showing)
                yield return loadingScreenController.ShowCoroutine(
                    LoadingScreenType.Default, data: LoadingScreenDataProvider.CreateForBeatmap(frontendState.SelectedBeatmap));
            // The progress values are fixed marks, not measurements: 0.05 once the loading screen
            // is up, 0.7 after the cleanup, 0.8 after the scene or the materials, 0.95 with the
            // screens loaded, 1 at the end.
            loadingScreenController.SetProgress(0.05f);
            ReduceFrameRate();
            CleanupGameScene();
            UnusedMemory.EndPlay();
            musicEQController.SetEQShouldBeActive(true);
            loadingScreenController.SetProgress(0.7f);
            // Not yielded, so the loading goes on without waiting for the refresh.
            coroutineRunner.StartCoroutine(audioInfoDataProvider.Refresh());

            // A kept context leads to a blank scene; a first visit loads the materials instead,
            // and only if they lie in a bundle. This must be decided before OpenFrontend, which
            // stores a new context and would make a first visit look like a return.
            if (contextHolder.FrontendContext is { } left && left) yield return LoadBlankScene();
            // The menus show tracks, too, so they need the materials of a play.
            else if (Config.GameConfig.GameplayAssets.RhythmGameMaterialProvider is { bundle: not null } materials)
                yield return assetPreloader.LoadAsset(materials);
            loadingScreenController.SetProgress(0.8f);
            var frontend = OpenFrontend();
            // Set for new and reopened contexts alike, so that no value from an earlier visit
            // remains when the starting flow runs.
            frontend.Container.Resolve<MainMenuModel>()!.ComeFromRhythmGame = evt.ComingFromSong;
            yield return screenManager.EnsureAllScreensLoaded();
            preloader.RefreshPreloadingIfNeverStarted();
            loadingScreenController.SetProgress(0.95f);
            yield return loadingScreenController.WaitForLoadingScreenLoadComplete();
            newsController.RefreshNews();
            // Yielded while the loading screen still covers the menus, so the player doesn't see
            // them being put together.
            yield return ActivateStartingFlow(frontend.Container, evt);
            ReadAhead.End();
            Engine.Sound.ForgetDecoded();
            UnusedMemory.Finalise();
            yield return null;
            UnusedMemory.Release();
            kestrineAudioState.LoadingEnd();
            kestrineAudioState.AppFrontendBegin();
            // Ends what ReduceFrameRate began. The menus' own frame rates are set afterwards, so
            // that they have the last word.
            RevertFrameRate();
            featureScaling.SetMenuFrameRates();
            loadingScreenController.SetProgress(1);
            // The first frames of the new screens take so long that the loading screen would have faded out before they appear.
            for (var i = 0; i < 3; i++) yield return null;
        }
        if (Config.GameConfig.VideoAdsSettings.forceEarlyConsent) Logger.LogCh("VideoAds", "Force early ATT consent");
        yield return loadingScreenController.HideCoroutine();
        stateChangedDispatcher.Dispatch(new(Performance_AppStateChangedEvent.Stage.LoadedIntoMainMenu));
        deepLinkHandler.ProcessDeepLinks();
        // The invariant culture keeps the log uniform: 12.34 seconds become "12.3", even where the
        // device's language writes a decimal comma.
        Logger.InfoCh("Analytics", string.Create(
            CultureInfo.InvariantCulture, $"LoadedIntoMainMenu. Seconds since the start: {Time.Unscaled:0.0}"));
        toasterManager.ShowNextQueuedIfAvailable();
        UnusedMemory.CollectSoon();
    }

    /// <summary>Reopens the menus' context, which is kept while a song is played. If there is none, creates one.</summary>
    DiSceneContext OpenFrontend()
    {
        if (contextHolder.FrontendContext is { } left && left)
        {
            // The context becomes active before the event announces it, and its screens are added
            // before they are initialised.
            left.Object.Active = true;
            left.Container.Resolve<Signal<ContextEnabledEvent>>()!.Dispatch(default);
            var screens = left.Container.Resolve<ContextScreens>()!;
            screens.EnsureAllScreensAdded();
            screens.InitialiseScreens();
            return DiSceneContext.Current = left;
        }
        DiSceneContext frontend = GameSceneContext.Create("FrontEnd", new FrontendInstaller());
        // Lets the context outlive scene changes. Together with the reference stored next, this is
        // what allows the branch above to find it after a play.
        frontend.Object.Persistent = true;
        contextHolder.SetFrontendContext(frontend);
        return DiSceneContext.Current = frontend;
    }

    IEnumerator ActivateStartingFlow(DiContainer frontend, GotoMainMenu_Event evt)
    {
        if (evt.IsSessionStartEvent && AppProfile.AppStartupType == AppConfig.AppStartupType.AutoPlay) StartAutoPlay();
        // The first feature that returns a routine replaces the home screen, and those after it
        // aren't asked. The rest of this method is then skipped, including the request for a name,
        // but the calling coroutine continues as usual.
        foreach (var feature in features)
        {
            if (feature.OpenInsteadOfHome(frontend) is not { } opening) continue;
            yield return opening;
            yield break;
        }

        var menu = frontend.Resolve<MainMenuController>()!;
        yield return menu.Enter<CurrencyHUDProfileElement>();
        yield return menu.Show();

        // A missing name takes precedence: it makes toEvents false, so the player gets the profile
        // screen even if the event tab was requested.
        var asksForName = CheatUtilsAppLevel.NeedToSetName();
        // If a new venue was unlocked, the home screen opens first, since the venue is shown there.
        var toEvents = !asksForName && evt.StartingState == MainMenuState.Events && menu.Has(MainMenuModel.Tab.Events)
            && !userTransactions.GetUnseenSteps<VenueUnlockedTransactionStep>().Any();

        // Without this, the home screen would keep the sound of the event that the player has left.
        if (!toEvents) kestrineAudioState.SetForceMenuAudioSubFlowStateOnceLoaded(eMenuAudioSubFlowState.None);
        if (asksForName) yield return frontend.Resolve<CreateProfileScreenController>()!.ShowCoroutine();
        else yield return menu.StartFlow(toEvents ? MainMenuModel.Tab.Events : MainMenuModel.Tab.Main);
        // Reached after the profile screen as well as after either tab, but not when a feature has
        // opened something instead of the home screen.
        ftueStateInvalidated.Dispatch(default);
    }

    /// <summary>
    /// Logs a warning if this isn't a developer's run, since the bots that play automatically are part of the developers' tools.
    /// </summary>
    static void StartAutoPlay()
    {
        if (!DeveloperRun.IsOn)
            Logger.WarnWithCode(
                "Performance", ErrorCodes.PerformanceRunnerInFullRelease, "Trying to run performance build in full release");
    }
}
