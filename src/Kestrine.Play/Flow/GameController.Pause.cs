using System.Collections;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Play.Flow;

// Pausing and going on, beginning anew, ending early, and what tools do to a running song.
public sealed partial class GameController
{
    /// <summary>The player turned away while the song was about to go on; it mustn't do so without them.</summary>
    bool hasTurnedAway;
    bool isResuming;

    public void OnPauseButtonPressed()
    {
        if (!touches.AreTouchesCurrentlyOnInteractions) HandlePause();
    }

    public void HandlePause()
    {
        hasTurnedAway = true;
        if (CurrentState == GameControllerState.Playing) SetState(GameControllerState.Paused);
    }

    protected override void OnPaused(bool paused)
    {
        if (paused) HandlePause();
    }

    protected override void OnFocusChanged(bool focused)
    {
        if (!focused) HandlePause();
    }

    void StartStatePaused()
    {
        isResuming = false;
        pausedAt = SongTime;
        beatmapPlayer.SetPlaying(false);
        hud.ShowPauseButton = false;
        hud.HudState = RhythmGameHUD.StateType.Paused;
    }

    public void OnResumeButtonPressed()
    {
        if (CurrentState != GameControllerState.Paused || isResuming || !HasSong) return;
        isResuming = true;
        visibleInteractions.AllowToComplete();
        hud.HudState = RhythmGameHUD.StateType.Playing;
        var resumeTime = (float)Math.Max(0, SongTime - gameConfig.Gameplay.RewindTimeWhenResuming);
        coroutineRunner.StartCoroutine(ResumeFromPause(resumeTime));
    }

    IEnumerator ResumeFromPause(float resumeTime)
    {
        // Finished notes stay finished. A note that was held when the song stopped has to be played again.
        foreach (var note in visibleInteractions.Notes.ToArray())
            if (!note.LogicComplete) note.Reset();
        touches.Reset();
        yield return RewindAndResumeAtTime(resumeTime);
        isResuming = false;
    }

    // Beginning anew

    void OnRestartButtonPressed()
    {
        if (!HasSong) return;
        pauseConfirmation.Setup(RhythmGamePauseConfirmationScreen.ConfirmationType.Restart,
            () => coroutineRunner.StartCoroutine(TransitionAndRetry(showIntro: false)), null);
        if (pauseConfirmation.CanEnter()) pauseConfirmation.Enter();
    }

    public IEnumerator TransitionAndRetry(bool showIntro)
    {
        hud.HudState = RhythmGameHUD.StateType.Playing;
        Post(Audio.LoadingRhythmGameToRhythmGame);
        SetState(GameControllerState.Retrying);
        yield return loadingScreens.ShowCoroutine(
            LoadingScreenType.RhythmGame, data: LoadingScreenDataProvider.CreateForBeatmap(gameSetup.BeatMap));
        yield return PerformRetry(showIntro);
        yield return loadingScreens.HideCoroutine();
        if (!this) yield break;
        // Not earlier, or the old song would be heard behind the loading screen.
        Post(Audio.GameplayUnpause);
        // Without the intro nobody else starts the song.
        if (!showIntro && progress.IsInIntro) EndIntroAndStartGamePlay();
    }

    public IEnumerator Retry() => PerformRetry(showSongIntro: true);

    IEnumerator PerformRetry(bool showSongIntro)
    {
        intro.IsWanted = showSongIntro;
        hasSongStarted = false;
        reset.ReloadNotes();
        rhythmGameAsset.IsStageVisible = true;
        yield return hud.Reset(showSongIntro);
        if (!this) yield break;
        hud.Hide();
        hud.EnableRestartButton = !showSongIntro;
        reset.BeginNewPlay();
        SetupGameBehaviours();
        waitingSong.Reset();
        SetState(GameControllerState.TutorialPopups);
    }

    // Ending early

    void OnEndNowButtonPressed(Action cancelled)
    {
        // Nothing is lost before the song, nor once it can't end before its event: there is nothing to ask.
        if (!hasSongStarted || hud.HasGonePastExpiryTime)
        {
            // Too late: the song is about to begin.
            if (intro.IsLeaving)
            {
                cancelled();
                return;
            }
            eventBus.Fire(new GameControllerAboutToQuitBeforeEnd(CurrentState));
            FlowListener.QuitGameImmediately();
            return;
        }
        pauseConfirmation.Setup(RhythmGamePauseConfirmationScreen.ConfirmationType.End, GoStraightToResults, cancelled);
        if (pauseConfirmation.CanEnter()) pauseConfirmation.Enter();
    }

    public void GoStraightToResults()
    {
        if (hud.HudState == RhythmGameHUD.StateType.Paused) hud.HudState = RhythmGameHUD.StateType.Playing;
        Post(Audio.GameplayUnpause);
        Post(Audio.GameplayQuitSong);
        EndSong(SongResultType.Fail);
    }

    // For tools

    public void SkipToEndOfSong() => Skip(0);
    public void SkipToNearlyEndOfSong() => Skip(-2);

    void Skip(double offsetFromEnd)
    {
        if (!CanSkipSong) return;
        options.BlockAndStop = false;
        beatmapPlayer.SkipToEnd(offsetFromEnd);
    }

    public void SkipAhead(float amount)
    {
        options.BlockAndStop = false;
        beatmapPlayer.SkipAhead(amount);
    }

    public void PauseMusic()
    {
        Post(Audio.PauseBeatmapEditorMusic);
        beatmapPlayer.SetPlaying(false);
    }

    public void ResumeMusic()
    {
        Post(Audio.ResumeBeatmapEditorMusic);
        beatmapPlayer.SetPlaying(true);
    }

    /// <summary>For somebody who writes a chart and wants to hear how it goes from here.</summary>
    public void SkipToTimeForBeatmapEditor(float time)
    {
        beatmapPlayer.SkipToTime(time);
        reset.RebuildInteractions();
        beatmapPlayer.SetPlaying(true);
        beatmapPlayer.Update();
    }

    public void OverrideInteractionGradingType(InteractionGradingType type) => gameInteractionData.OverrideInteractionGradingType(type);
}
