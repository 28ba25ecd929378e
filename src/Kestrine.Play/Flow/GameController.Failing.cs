/*
 * Stops the song after misses and brings the player back into it. Both ways begin with
 * StopForMisses. EnterFailState then shows the misses and offers to continue or to end, while
 * EnterRewindForMissState goes back by itself and waits at the missed notes for input. The work
 * runs in coroutines, so the state may have changed by the time a later step or a callback runs.
 */
using System.Collections;

namespace Kestrine.Play.Flow;

// A song that can't be played on ends with an offer to continue, or goes back to the note that was missed.
public sealed partial class GameController
{
    void StopForMisses()
    {
        beatmapPlayer.SetPlaying(false);
        hud.ShowPauseButton = false;
        if (!featureFlags.FailingKeepsStreak && gameScoring.ReduceStreak(SongTime).StreakMultiplierReduced) streak.AnnounceReduction();
        Logger.LogCh("Game", "HandleEnteringFailState, failedInteractions.Count:", misses.ForTouch.Count,
            "failedInteractionsLeftScreen.Count:", misses.LeftScreen.Count,
            "failedInteractionsForIncompleteMovement:", misses.ForIncompleteMovement.Count);
        visibleInteractions.AllowToComplete();
        Post(Audio.GameplayMusicFail);
    }

    void EnterFailState()
    {
        Logger.LogCh("Game", "StartStateFailed, songTime:", SongTime);
        StopForMisses();
        coroutineRunner.StartCoroutine(ShowFail());
    }

    IEnumerator ShowFail()
    {
        yield return failedSong.ShowWhatWasMissed();
        // Showing the misses takes several frames, so the offer is made only if the controller
        // still exists and is still in the failed state.
        if (this && CurrentState == GameControllerState.Failed)
            FlowListener.ShowGameFailed(ResumeAfterFail, EndAfterFail, gameScoring.StageCount);
    }

    void EndAfterFail()
    {
        // Ignores a late or second answer, once the state is no longer Failed.
        if (CurrentState != GameControllerState.Failed) return;
        Post(Audio.GameplayQuitSong);
        EndSong(SongResultType.Fail);
    }

    void ResumeAfterFail()
    {
        if (CurrentState == GameControllerState.Failed)
            coroutineRunner.StartCoroutine(RewindAndResumeAtTime(failedSong.PrepareAnotherTry()));
    }

    IEnumerator RewindAndResumeAtTime(float songTime)
    {
        // Cleared first, so that the checks below see only a turning away that happens during this
        // rewind.
        hasTurnedAway = false;
        yield return rewind.Rewind(songTime, rewind.UsualDuration);
        if (hasTurnedAway)
        {
            SetState(GameControllerState.Paused);
            yield break;
        }
        yield return rewind.PlayOn(songTime);
        if (!this) yield break;
        SetState(GameControllerState.Playing);
        // The state passes through Playing before it becomes Paused, as it does at the song's
        // start.
        if (hasTurnedAway) SetState(GameControllerState.Paused);
    }

    void EnterRewindForMissState()
    {
        StopForMisses();
        coroutineRunner.StartCoroutine(RewindForMiss());
    }

    IEnumerator RewindForMiss()
    {
        var target = misses.Time;
        // Goes back to the earliest note: with a miss at 12.0 and notes that start at 11.4 and
        // 11.8, the target is 11.4.
        foreach (var note in misses.LeftScreen) target = Math.Min(target, note.Info.StartExecuteTime);
        yield return new WaitSeconds(1);
        yield return rewind.Rewind((float)target, 1);
        foreach (var note in misses.LeftScreen) note.Reset();
        waitingSong.WaitFor(misses.LeftScreen, target);
        SetState(GameControllerState.WaitingForInputOnInteractions);
        misses.Clear();
    }
}
