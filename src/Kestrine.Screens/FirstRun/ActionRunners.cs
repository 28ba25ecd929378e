/*
 * Runs two tutorial actions for a player who has no menus yet: a questionnaire and the choice of a
 * first song. Each runner's coroutine puts a FirstRunBackdrop behind its screens and destroys it
 * in a finally block. The song runner collects candidates, lets the player choose if there are
 * several, and waits by polling variables that the screen's callbacks set. It then sends the
 * choice as commands and covers everything with the rhythm game's loading screen.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.FirstRun;

/// <summary>
/// The background of a new player's first steps. Without it, the screen would be empty between them, since there are no menus yet.
/// </summary>
sealed class FirstRunBackdrop(VantorFactory vantorFactory, GameCanvas gameCanvas)
{
    /// <summary>
    /// Each call makes a new object, which the caller has to destroy.
    /// </summary>
    public SceneObject Create() =>
        vantorFactory.InstantiateFromPrefab(Assets.Load<Template>("screens/first_run/backdrop")!.Original, gameCanvas.BottomLayer.Object)!;
}

sealed class ShowQuestionnaireActionRunner(
    LoadingScreenController loadingScreenController, QuestionnaireController questionnaireController, FirstRunBackdrop backdrop,
    GameConfig gameConfig)
    : BaseActionRunner<ShowQuestionnaireAction>
{
    protected override IEnumerator? RunAction(ShowQuestionnaireAction action, ActionRequest request)
    {
        if (gameConfig.VideoAdsSettings.forceEarlyConsent) Logger.LogCh("VideoAds", "Force early ATT consent");
        yield return loadingScreenController.WaitForLoadingScreenLoadComplete();
        // Created before the loading screen hides, so that something is already behind it.
        var behind = backdrop.Create();
        loadingScreenController.Hide();
        try { yield return questionnaireController.Show(action.questionnaire); }
        // The backdrop stays a little longer, since the next screen takes some frames to appear.
        finally { if (behind) behind.Destroy(delay: 1); }
    }
}

/// <summary>Lets a new player choose their first song. The play is started by another action.</summary>
sealed class ShowFtueSelectSongActionRunner(
    LoadingScreenController loadingScreenController, KestrineAudioState kestrineAudioState, EventBus eventBus,
    Signal<FtueTriggerEvent> triggerSignal, UserBeatmaps userBeatmaps, CampaignSongsSystem campaignSongs, VantorFactory vantorFactory,
    GameConfig gameConfig, IMorvicClient morvicClient, FirstRunBackdrop backdrop)
    : BaseActionRunner<ShowFtueSelectSongAction>
{
    const int NoSongs = 1704;

    /// <summary>
    /// Set here because the body of RunAction doesn't run until its coroutine is first advanced.
    /// </summary>
    public override void PrepareFor(ActionRequest request) => request.Output_ShouldCancelNormalFlow = true;

    protected override IEnumerator? RunAction(ShowFtueSelectSongAction action, ActionRequest request)
    {
        var behind = backdrop.Create();
        // ChooseSong is a separate coroutine, so that its early exit without songs also returns
        // here and the backdrop is removed.
        try { yield return ChooseSong(); }
        finally { if (behind) behind.Destroy(); }
    }

    IEnumerator ChooseSong()
    {
        loadingScreenController.SetProgress(0.5f);
        kestrineAudioState.LoadingEnd();
        kestrineAudioState.AppFrontendBegin();
        eventBus.Fire(new MainMenuControllerStateChangedEvent(MainMenuState.FtueOpener));
        // Created with a result so that a listener can leave a coroutine in it. It is read right
        // after the dispatch, so a coroutine that is set later isn't played.
        FtueTriggerEvent before = new(FtueTriggerEventType.OnBeforeFtueSongSelect, null, createResult: true);
        triggerSignal.Dispatch(before);
        loadingScreenController.SetProgress(1);
        if (before.ResultOutput?.ActionCoroutine is { } lesson)
        {
            Logger.Log("hasFTUETriggerActionToPerform so hiding the loading screen");
            yield return loadingScreenController.HideCoroutine();
            yield return lesson;
        }

        var candidates = GetCandidates();
        if (candidates.Length == 0)
        {
            Logger.Error(NoSongs, "We have no beatmaps to show ShowFtueSelectSongAction. the player is stuck.");
            yield break;
        }
        // The only candidate is taken without a screen. With several, this first one remains the
        // choice if the screen can't be created or is destroyed before the player chooses.
        var chosen = candidates[0];
        FtueSelectSongScreen? screen = null;
        if (candidates.Length > 1)
        {
            yield return loadingScreenController.WaitForLoadingScreenLoadComplete();
            var isOpen = true;
            vantorFactory.InstantiateUIScreen<FtueSelectSongScreen>(
                gameConfig.UIConfig.Screens.FtueSelectSongScreen, ScreenLayer.HUD, shown =>
            {
                screen = shown;
                // If the creation fails, shown is null and this ends both waits below.
                isOpen = shown;
                if (!shown) return;
                // Without this, a screen that is destroyed before a choice would leave the
                // coroutine waiting forever.
                shown.OnScreenDestroy += _ => isOpen = false;
                // A choice only ends the wait. The screen stays open until the loading screen
                // covers it, and is closed at the end of the method.
                shown.Setup(candidates, beatmap =>
                {
                    chosen = beatmap;
                    isOpen = false;
                });
                shown.Enter();
            });
            while (isOpen && !screen) yield return null;
            yield return loadingScreenController.HideCoroutine();
            while (isOpen) yield return null;
        }
        morvicClient.Execute(
            new SetSelectedSong_MorvicAudit(chosen.Root) { song = chosen, songSelectionSourceType = SongSelectSourceType.SongCollection });
        morvicClient.Execute(new SelectFtueStarterSong_MorvicAudit(chosen.Root) { Beatmap = chosen });
        // The counterpart of the two audio calls at the start: the frontend's state ends before
        // loading begins again.
        kestrineAudioState.AppFrontendEnd();
        kestrineAudioState.AppLoadingBegin();
        // Before the song selection disappears, a loading screen covers it. The questionnaire's loading screen stays if it is still shown.
        var song = LoadingScreenDataProvider.CreateForBeatmap(chosen);
        // With one candidate and no lesson, nothing above has hidden the loading screen, so one
        // that is showing is switched. After the song screen it has been hidden, so a new one is
        // shown.
        yield return loadingScreenController is { Showing: true, ActiveLoadingScreenType: not LoadingScreenType.IntroQuestionnaire }
            ? loadingScreenController.SwitchLoadingScreen(LoadingScreenType.RhythmGame, song)
            : loadingScreenController.ShowCoroutine(LoadingScreenType.RhythmGame, data: song);
        if (screen) screen.TryClose();
    }

    /// <summary>Returns the songs that are made for learning, or all songs if there are none.</summary>
    BeatmapTemplate[] GetCandidates()
    {
        // Owned entries without a template are dropped by OfType.
        var playable = userBeatmaps.Songs.Select(static owned => owned.template).OfType<BeatmapTemplate>()
            .Where(campaignSongs.IsUserPlayable).ToArray();
        // With five playable songs of which two are tutorials, the player chooses between those
        // two. With one tutorial among them, only that one is returned and no screen opens.
        return playable.Any(static beatmap => beatmap.IsTutorial())
            ? [.. playable.Where(static beatmap => beatmap.IsTutorial())] : playable;
    }
}
