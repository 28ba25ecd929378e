using System.Collections;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Play.Flow;

/// <summary>What lies over the track. Its buttons pause the song, begin it anew and end it.</summary>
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
        // The intro enters behind the loading screen, and is complete when that opens.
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
        if (interruptedSong.IsThere)
            Ask(RhythmGamePauseConfirmationScreen.ConfirmationType.Restart,
                () => coroutineRunner.StartCoroutine(TransitionAndRetry()), cancelled);
        else cancelled();
    }

    /// <summary>Begins the song anew, without its intro.</summary>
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
        // Not earlier, or the old song would be heard behind the loading screen.
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayUnpause));
        // Without the intro nobody else starts the song.
        if (progress.InStateForIntroInteractions) gameController.EndIntroAndStartGamePlay();
    }

    void OnEndNowButtonPressed(Action cancelled)
    {
        if (!gameController.HasNothingToLose)
            Ask(RhythmGamePauseConfirmationScreen.ConfirmationType.End, gameController.GoStraightToResults, cancelled);
        // Too late to quit: the song is about to begin.
        else if (intro.IsLeaving) cancelled();
        else gameController.Quit();
    }

    void Ask(RhythmGamePauseConfirmationScreen.ConfirmationType question, Action yes, Action no)
    {
        confirmation.Setup(question, yes, no);
        if (confirmation.CanEnter()) confirmation.Enter();
    }
}
