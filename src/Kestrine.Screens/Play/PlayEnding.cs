/*
 * Runs the end of a play as a chain of callbacks: an optional tutorial, then the friend screen if
 * the play has a brag and counts, then the song results. The player's choice leads either to
 * onContinue, which the caller uses to leave, or to Retry, which restarts behind a loading screen.
 * Both screens are remembered in resultsScreen, so that Retry can wait for the one opened last to
 * close.
 */
using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Friends;
using Kestrine.Screens.Results;

namespace Kestrine.Screens.Play;

/// <summary>Shows the results of a play, and then restarts or ends it, as the player chooses.</summary>
public sealed class PlayEnding(
    ICoroutineRunner coroutineRunner, ScreenManager screenManager, LoadingScreenController loadingScreenController, QuillAudio quillAudio,
    GameConfig gameConfig, DeviceSettings deviceSettings, FeatureFlags featureFlags,
    [Inject(Optional = true)] Signal<FriendShareEvent>? shareWithFriends,
    [Inject(Optional = true)] Signal<FtueTriggerEvent>? ftueTriggers)
{
    UIScreen? resultsScreen;

    public void Show(GameResultPlayerData data, Func<IEnumerator> onRetry, Action onAboutToRetry, Action onContinue) =>
        coroutineRunner.StartCoroutine(ShowCoroutine(data, onRetry, onAboutToRetry, onContinue));

    IEnumerator ShowCoroutine(GameResultPlayerData data, Func<IEnumerator> onRetry, Action onAboutToRetry, Action onContinue)
    {
        // A tutorial may be shown before the results.
        FtueTriggerEvent trigger = new(FtueTriggerEventType.OnBeforeSongResultsShown, null, createResult: true);
        // The result is read straight after the dispatch, so a listener has to fill it in before
        // Dispatch returns.
        ftueTriggers?.Dispatch(trigger);
        // A request to cancel is only logged and the results still follow, since stopping here
        // would leave the play without onRetry or onContinue being called.
        if (trigger.ResultOutput?.ShouldCancelNormalFlow == true)
            Logger.WarnCh("Ftue", "FtueTriggerEventType.OnBeforeSongResultsShown trigger cannot use ShouldCancelNormalFlow option");
        if (trigger.ResultOutput?.ActionCoroutine is { } lesson) yield return lesson;
        yield return null;

        if (data is { Setup.FriendBrag: { } brag, SongCompletedData: not null })
            screenManager.RequestScreen<FriendBragResultsScreen>(screen =>
            {
                // If the friend screen can't be had, the player still gets the ordinary results.
                if (!screen)
                {
                    ShowResults(data, onRetry, onAboutToRetry, onContinue);
                    return;
                }
                resultsScreen = screen;
                screen.Setup(brag, data.Score, () => coroutineRunner.StartCoroutine(Retry(data, onRetry, onAboutToRetry)),
                    () => ShowResults(data, onRetry, onAboutToRetry, onContinue));
                screen.Enter();
            });
        else ShowResults(data, onRetry, onAboutToRetry, onContinue);
    }

    void ShowResults(GameResultPlayerData data, Func<IEnumerator> onRetry, Action onAboutToRetry, Action onContinue) =>
        screenManager.RequestScreen<SongResultsScreen>(screen =>
        {
            // Continuing directly lets the caller finish the play even though no results can be
            // shown.
            if (!screen)
            {
                onContinue();
                return;
            }
            // This replaces a friend screen shown earlier, so a retry from here waits for this
            // screen.
            resultsScreen = screen;
            // Only a new best score that counts can be shared with friends.
            var mayShare = data.SongCompletedData != null && data.IsNewHighScore()
                && featureFlags.FriendListEnabled && deviceSettings.Developer.DebugSettings_EnableScoreShareFeature.Value;
            // A null share callback tells the screen that sharing isn't possible for this play.
            screen.Setup(data, onContinue, () => coroutineRunner.StartCoroutine(Retry(data, onRetry, onAboutToRetry)),
                mayShare ? () => Share(data, screen.HideShareButton) : null);
            screen.Enter();
        });

    void Share(GameResultPlayerData data, Action onShared) => screenManager.RequestDialog<ShareConfirmDialog>(dialog =>
        dialog.Setup(data.GameResult.Beatmap!, data.Score, () =>
        {
            // This runs only once the dialog calls back, so the share button stays until then.
            onShared();
            shareWithFriends?.Dispatch(new(data.GameResult.Beatmap!, data.Score));
        }));

    /// <summary>Restarts the song. For plays that don't count, the default loading screen is shown.</summary>
    IEnumerator Retry(GameResultPlayerData data, Func<IEnumerator> onRetry, Action onAboutToRetry)
    {
        // The caller is told first, before the loading screen appears and while the results may
        // still be open.
        onAboutToRetry();
        var counts = data.SongCompletedData != null;
        if (counts) quillAudio.PostEvent(gameConfig.Audio.LoadingRhythmGameToRhythmGame);
        yield return loadingScreenController.ShowCoroutine(
            counts ? LoadingScreenType.RhythmGame : LoadingScreenType.Default,
            data: LoadingScreenDataProvider.CreateForBeatmap(data.GameResult.Beatmap));
        while (resultsScreen && resultsScreen.State is not ScreenState.Inactive) yield return null;
        // The restart begins only after the loading screen's coroutine has finished and the
        // results screen is inactive or gone. The loading screen is hidden last, once onRetry has
        // run to its end, so it covers the whole restart.
        yield return onRetry();
        yield return loadingScreenController.HideCoroutine();
    }
}
