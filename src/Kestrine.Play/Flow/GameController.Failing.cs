using System.Collections;
using Vantor.Sound;

namespace Kestrine.Play.Flow;

// A song that can't be played on ends with an offer to continue, or goes back to the note that was missed.
public sealed partial class GameController
{
    const float FAIL_STATE_SKIP_MIN_TIME = 0.5f;

    void HandleEnteringFailState()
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

    // The end of a song that can't be played on

    void EnterFailState()
    {
        Logger.LogCh("Game", "StartStateFailed, songTime:", SongTime);
        HandleEnteringFailState();
        coroutineRunner.StartCoroutine(ShowFail());
    }

    IEnumerator ShowFail()
    {
        var start = Time.Now;
        if (misses.HasTouchedNothing)
        {
            // The feedback on the track says already what was wrong.
            if (gameInteractionData.ApplyTouchTimestampOffsets) yield return RewindToTime(misses.Time, GetTimeToRewindToTouch(SongTime - misses.Time));
            misses.ForTouch.Find(static note => note.HasVisual)?.Visual!.HighlightMissed();
        }
        else
        {
            List<Interaction> missed = [.. misses.LeftScreen, .. misses.ForIncompleteMovement];
            foreach (var note in missed)
                if (note.HasVisual) note.Visual!.HighlightMissed();
            yield return RewindToTime(misses.Time, 0.5f);
            if (!this) yield break;
            missedUI.ShowInteractionsLeftScreen(missed);
        }
        for (var end = Time.Now + gameConfig.Gameplay.failDelayBeforeShowingContinueScreen; Time.Now < end;)
        {
            if (Time.Now - start > FAIL_STATE_SKIP_MIN_TIME && HasTouchUpHappened()) break;
            yield return null;
        }
        if (!this) yield break;
        missedUI.Reset();
        if (missedUI.CanClose()) missedUI.Close();
        if (CurrentState == GameControllerState.Failed) FlowListener.ShowGameFailed(ResumeAfterFail, EndAfterFail, gameScoring.StageCount);
    }

    /// <summary>Hardly to be seen when the touch was heard of in its own frame.</summary>
    static float GetTimeToRewindToTouch(double passed)
    {
        const float Frame = 1 / 60f, Late = 0.05f;
        return 0.1f + 0.4f * (Math.Clamp((float)Math.Abs(passed), Frame, Late) - Frame) / (Late - Frame);
    }

    static bool HasTouchUpHappened()
    {
        foreach (var touch in Input.Touches)
            if (!touch.IsDown) return true;
        return false;
    }

    void EndAfterFail()
    {
        if (CurrentState != GameControllerState.Failed) return;
        Post(Audio.GameplayQuitSong);
        EndSong(SongResultType.Fail);
    }

    void ResumeAfterFail()
    {
        if (CurrentState != GameControllerState.Failed) return;
        misses.ForTouch.RemoveAll(note => note.LogicComplete);
        var travelTime = lanes.DefaultTimeForBeatBetweenVisibleAndPerfect;
        var resumeTime = misses.Time - (misses.ForTouch.Count > 0 ? travelTime : travelTime * 0.5f);
        foreach (var note in misses.ForTouch.Concat(misses.LeftScreen).Concat(misses.ForIncompleteMovement))
        {
            resumeTime = Math.Min(resumeTime, note.Info.StartExecuteTime - travelTime * note.Info.BeatsInHeightModifier - note.Info.HalfTimeForHit / 2);
            note.Reset();
        }
        foreach (var held in touches.HeldNotes)
        {
            resumeTime = Math.Min(resumeTime, held.Info.StartExecuteTime - travelTime * held.Info.BeatsInHeightModifier);
            held.Reset();
        }
        touches.Reset();
        misses.Clear();
        // Near the song's beginning there is less to go back.
        coroutineRunner.StartCoroutine(RewindAndResumeAtTime((float)Math.Max(0, resumeTime), RewindDuration));
    }

    float RewindDuration => Audio.MusicRewindTime > 0 ? Audio.MusicRewindTime : 1;

    /// <summary>Ends with the music playing from there. Should its answer never come, the song goes on all the same.</summary>
    IEnumerator RewindAndResumeAtTime(float timeToResumeAt, float timeToRewindIn)
    {
        hasTurnedAway = false;
        LogRewind(timeToResumeAt, timeToRewindIn, "");
        Post(Audio.GameplayMusicRewindStart);
        yield return RewindToTime(timeToResumeAt, timeToRewindIn);
        beatmapPlayer.SkipToTime(timeToResumeAt);
        Post(Audio.GameplayMusicRewindEnd);
        if (hasTurnedAway)
        {
            SetState(GameControllerState.Paused);
            yield break;
        }
        Post(Audio.GameplayUnpause);
        var isHeard = false;
        void OnSyncPoint(SoundCallbackType _) => isHeard = true;
        musicPlayer.ListenForWWiseCallback(SoundCallbackType.SyncPoint, eStateListenerType.OneOff, OnSyncPoint);
        for (var end = Time.Unscaled + LongestWaitForSyncPoint; !isHeard && Time.Unscaled < end;) yield return null;
        if (!isHeard) musicPlayer.StopListeningForWWiseCallback(SoundCallbackType.SyncPoint, eStateListenerType.OneOff, OnSyncPoint);
        if (!this) yield break;
        LogRewind(timeToResumeAt, timeToRewindIn, " Rewind complete, musicPlayer time:" + musicPlayerPlaybackTime.MusicSystemPlaybackTimeMS);
        SetState(GameControllerState.Playing);
        if (hasTurnedAway) SetState(GameControllerState.Paused);
    }

    static void LogRewind(float timeToResumeAt, float timeToRewindIn, string outcome) => Logger.Log(Logger.Start.Write("GameController::RewindAndResumeAtTime(")
        .Write(timeToResumeAt, 2, 2).Write(", ").Write(timeToRewindIn, 2, 2).Write(')').Write(outcome), "Audio");

    IEnumerator RewindToTime(double timeToRewindTo, float timeToTake)
    {
        var isThere = false;
        beatmapPlayer.RewindToTime((float)timeToRewindTo, timeToTake, () => isThere = true);
        for (var end = Time.Unscaled + timeToTake + 1; !isThere && Time.Unscaled < end;) yield return null;
    }

    // Back to the note that was missed

    void EnterRewindForMissState()
    {
        HandleEnteringFailState();
        coroutineRunner.StartCoroutine(RewindForMiss());
    }

    IEnumerator RewindForMiss()
    {
        var target = misses.Time;
        foreach (var note in misses.LeftScreen) target = Math.Min(target, note.Info.StartExecuteTime);
        yield return new WaitSeconds(1);
        Post(Audio.GameplayMusicRewindStart);
        yield return RewindToTime(target, 1);
        Post(Audio.GameplayMusicRewindEnd);
        beatmapPlayer.SkipToTime((float)target);
        foreach (var note in misses.LeftScreen) note.Reset();
        EnterWaitForInputState(misses.LeftScreen, target);
        misses.Clear();
    }
}
