using System.Collections;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Play.Flow;

/// <summary>Sets up the interface above the track. Its buttons pause, restart and end the song.</summary>
public sealed class PlayInterface(
    GameController gameController, PlayProgress progress, NoteTouches touches, IntroNotes intro, InterruptedSong interruptedSong,
    RhythmGameHUD hud, RhythmGameAccuracyFeedback accuracyFeedback, RhythmGameMissedUI missedUI,
    RhythmGamePauseConfirmationScreen confirmation, LoadingScreenController loadingScreens, GameSetup gameSetup, GameConfig gameConfig,
    EventBus eventBus, ICoroutineRunner coroutineRunner)
{
    public void Setup()
    {
        hud.Setup();
        hud.OnPauseButtonPressed += OnPauseButtonPressed;
        hud.OnResumeButtonPressed += gameController.OnResumeButtonPressed;
        hud.OnRestartGame += OnRestartButtonPressed;
        hud.OnEndGame += OnEndNowButtonPressed;
        hud.OnExpired += gameController.DisableBeingAbleToStartGamePlay;
        hud.SongSecondsLeft = () => gameController.SongCompleteTime - gameController.SongTime;
        intro.OnQuit(() => OnEndNowButtonPressed(static () => { }));
        // The intro's screen opens behind the loading screen, so that nothing is missing when the loading screen closes.
        if (intro.ShowIntro) intro.EnterScreen();
        missedUI.Setup();
        accuracyFeedback.Enter();
        accuracyFeedback.Setup();
    }

    void OnPauseButtonPressed()
    {
        if (!touches.AreTouchesCurrentlyOnInteractions) gameController.HandlePause();
    }

    void OnRestartButtonPressed(Action cancelled)
    {
        if (interruptedSong.IsLoaded)
            Ask(RhythmGamePauseConfirmationScreen.ConfirmationType.Restart,
                () => coroutineRunner.StartCoroutine(TransitionAndRetry()), cancelled);
        else cancelled();
    }

    /// <summary>Restarts the song without its intro.</summary>
    IEnumerator TransitionAndRetry()
    {
        hud.HudState = RhythmGameHUD.StateType.Playing;
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.LoadingRhythmGameToRhythmGame));
        gameController.SetState(GameControllerState.Retrying);
        yield return loadingScreens.ShowCoroutine(
            LoadingScreenType.RhythmGame, data: LoadingScreenDataProvider.CreateForBeatmap(gameSetup.BeatMap));
        yield return gameController.PerformRetry(showSongIntro: false);
        yield return loadingScreens.HideCoroutine();
        if (!gameController) yield break;
        // This sound event isn't sent earlier, since the old song would be heard behind the loading screen.
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayUnpause));
        // Usually the intro starts the song, but it was skipped.
        if (progress.InStateForIntroInteractions) gameController.EndIntroAndStartGamePlay();
    }

    void OnEndNowButtonPressed(Action cancelled)
    {
        if (!gameController.HasNothingToLose)
            Ask(RhythmGamePauseConfirmationScreen.ConfirmationType.End, gameController.GoStraightToResults, cancelled);
        // It is too late to quit, since the song is about to begin.
        else if (intro.IsLeaving) cancelled();
        else gameController.Quit();
    }

    void Ask(RhythmGamePauseConfirmationScreen.ConfirmationType question, Action yes, Action no)
    {
        confirmation.Setup(question, yes, no);
        if (confirmation.CanEnter()) confirmation.Enter();
    }
}
