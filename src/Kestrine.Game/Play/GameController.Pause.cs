/*
 * Takes a play out of its normal course: into a pause and back, to a new beginning, or to an early
 * end. Going on is a coroutine that resets unfinished notes and rewinds a little, with isResuming
 * guarding against a second one. StartOver and Retry share PerformRetry, which rebuilds the play
 * and leaves it in TutorialPopups; only StartOver then goes straight on to the song.
 */
using System.Collections;
using Kestrine.Game.Play.Hud;

namespace Kestrine.Game.Play;

// Pausing and going on, beginning anew, ending early, and what tools do to a running song.
public sealed partial class GameController
{
    /// <summary>The player turned away while the song was on its way back; it mustn't begin without them.</summary>
    bool leftWhileRewinding;
    bool isResuming;

    /// <summary>
    /// Ignored while touches are on notes. Losing focus knows no such condition and goes to
    /// HandlePause directly.
    /// </summary>
    public void OnPauseButtonPressed()
    {
        if (!AreTouchesCurrentlyOnInteractions) HandlePause();
    }

    public void HandlePause()
    {
        // Noted in any state, because a rewind isn't Playing and the request would otherwise leave
        // no trace.
        leftWhileRewinding = true;
        if (state == StateType.Playing) SetState(StateType.Paused);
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
        // If this stayed set, OnResumeButtonPressed would return at once and the pause couldn't be
        // left by it.
        isResuming = false;
        pausedAt = SongTime;
        beatmapPlayer.SetPlaying(false);
        hud.ShowPauseButton = false;
        hud.HudState = RhythmGameHUD.StateType.Paused;
    }

    public void OnResumeButtonPressed()
    {
        if (state != StateType.Paused || isResuming || !HasSong) return;
        isResuming = true;
        AllowHandledInteractionsToComplete();
        hud.HudState = RhythmGameHUD.StateType.Playing;
        // With a rewind time of 2, a song paused at 10 goes on from 8, and one paused at 1 from 0.
        float resumeTime = (float)Math.Max(0, SongTime - gameConfig.Gameplay.RewindTimeWhenResuming);
        coroutineRunner.StartCoroutine(ResumeFromPause(resumeTime));
    }

    IEnumerator ResumeFromPause(float resumeTime)
    {
        // What is over stays over; what was held when the song stopped is played again.
        foreach (Interaction note in visibleInteractions.ToArray())
            if (!note.LogicComplete) note.Reset();
        ResetInputListener();
        yield return RewindAndResumeAtTime(resumeTime, RewindDuration);
        isResuming = false;
    }

    // Beginning anew

    void OnRestartButtonPressed()
    {
        if (!HasSong) return;
        pauseConfirmation.Setup(RhythmGamePauseConfirmationScreen.ConfirmationType.Restart, () => coroutineRunner.StartCoroutine(StartOver()), null);
        if (pauseConfirmation.CanEnter()) pauseConfirmation.Enter();
    }

    /// <summary>Without the intro.</summary>
    public IEnumerator StartOver()
    {
        hud.HudState = RhythmGameHUD.StateType.Playing;
        Post(Audio.GameplayUnpause);
        SetState(StateType.Retrying);
        yield return PerformRetry(showSongIntro: false);
        // Also here the song begins as any other, with its music.
        if (state is StateType.TutorialPopups or StateType.SongIntro) EndIntroAndStartGamePlay();
    }

    public IEnumerator Retry() => PerformRetry(showSongIntro: true);

    IEnumerator PerformRetry(bool showSongIntro)
    {
        // ShowIntro reads this. When it is false, TickIntro starts the song by time instead of
        // waiting for thumbs.
        introEnabled = showSongIntro;
        // Until the song has started again, ending the play asks for no confirmation.
        hasSongStarted = false;
        queuedVisualStreakUpdateEvent = null;
        beatmapInstance.SetupWithBeatmap(gameSetup.BeatMap, gameSetup.BeatmapOverrideTemplate,
            beatmapInstanceSetupCreator.CreateBeatmapInstanceSetup(gameSetup.BeatMap));
        beatmapPlayer.Reset();
        HideMissMarkers();
        ResetFailState();
        RebuildInteractions();
        yield return hud.Reset(showSongIntro);
        hud.Hide();
        gameSetup.GenerateNewPlayId();
        ResetScore();
        SetupGameBehaviours();
        interactionsToStopOn.Clear();
        // Comes last, so that the intro finds the rebuilt notes, a reset score and no leftover
        // notes to stop on.
        SetState(StateType.TutorialPopups);
    }

    // Ending early

    void OnEndNowButtonPressed(Action cancelled)
    {
        // A play whose song hasn't begun is left at once: no question, no result, and the
        // cancelled callback isn't used.
        if (!hasSongStarted)
        {
            eventBus.Fire(new GameControllerAboutToQuitBeforeEnd(state));
            FlowListener.QuitGameImmediately();
            return;
        }
        pauseConfirmation.Setup(RhythmGamePauseConfirmationScreen.ConfirmationType.End, GoStraightToResults, cancelled);
        if (pauseConfirmation.CanEnter()) pauseConfirmation.Enter();
    }

    /// <summary>
    /// The result is a fail, whatever the score is by then.
    /// </summary>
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
        // Otherwise TryBlockAndStop would find its note already passed and pull the song back to
        // it.
        options.BlockAndStop = false;
        beatmapPlayer.SkipToEnd(offsetFromEnd);
    }

    public void SkipAhead(float amount)
    {
        options.BlockAndStop = false;
        beatmapPlayer.SkipAhead(amount);
    }

    public void OverrideInteractionGradingType(InteractionGradingType type) => gameInteractionData.OverrideInteractionGradingType(type);
}
