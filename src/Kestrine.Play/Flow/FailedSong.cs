using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>Handles a failed song: shows which notes were missed, and finds the time from which the player may try again.</summary>
public sealed class FailedSong(
    Misses misses, NoteTouches touches, PlayProgress progress, SongRewind rewind, BeatmapPlayer beatmapPlayer,
    VisibleInteractions visibleInteractions, TrackSplineBeatmapData lanes, GameScoring gameScoring, StreakAnnouncer streak,
    RhythmGameHUD hud, RhythmGameMissedUI missedUI, GameInteractionData gameInteractionData, GameConfig gameConfig,
    FeatureFlags featureFlags, EventBus eventBus)
{
    const float FAIL_STATE_SKIP_MIN_TIME = 0.5f;

    public void HandleEnteringFailState()
    {
        beatmapPlayer.SetPlaying(false);
        hud.ShowPauseButton = false;
        if (!featureFlags.FailingKeepsStreak && gameScoring.ReduceStreak(progress.SongTime).StreakMultiplierReduced)
            streak.AnnounceReduction();
        Logger.LogCh("Game", "HandleEnteringFailState, failedInteractions.Count:", misses.ForTouch.Count,
            "failedInteractionsLeftScreen.Count:", misses.LeftScreen.Count,
            "failedInteractionsForIncompleteMovement:", misses.ForIncompleteMovement.Count);
        visibleInteractions.AllowHandledInteractionsToComplete();
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayMusicFail));
    }

    /// <summary>Highlights the missed notes for a while, or until a finger is lifted.</summary>
    public IEnumerator ShowWhatWasMissed()
    {
        var start = Time.Now;
        if (misses.MissedAllInteractions)
        {
            // Rewinds the track to the moment of the touch. A marker on the track shows where the finger was.
            if (gameInteractionData.ApplyTouchTimestampOffsets)
                yield return rewind.MoveTrack(misses.FailTime, GetTimeToRewindToTouch(progress.SongTime - misses.FailTime));
            misses.ForTouch.Find(static note => note.HasVisual)?.Visual!.HighlightMissed();
        }
        else
        {
            List<Interaction> missed = [.. misses.LeftScreen, .. misses.ForIncompleteMovement];
            foreach (var note in missed)
                if (note.HasVisual) note.Visual!.HighlightMissed();
            yield return rewind.MoveTrack(misses.FailTime, 0.5f);
            missedUI.ShowInteractionsLeftScreen(missed);
        }

        for (var end = Time.Now + gameConfig.Gameplay.failDelayBeforeShowingContinueScreen; Time.Now < end;)
        {
            if (Time.Now - start > FAIL_STATE_SKIP_MIN_TIME && NoteTouches.HasTouchUpHappened()) break;
            yield return null;
        }

        missedUI.Reset();
        missedUI.TryClose();
    }

    /// <summary>Returns how many seconds the rewind takes. The more time has passed since the touch, the longer it takes.</summary>
    static float GetTimeToRewindToTouch(double passed)
    {
        const float Frame = 1 / 60f, Late = 0.05f;
        return 0.1f + 0.4f * (Math.Clamp((float)Math.Abs(passed), Frame, Late) - Frame) / (Late - Frame);
    }

    /// <summary>
    /// Makes the missed and held notes playable again. Returns a song time that is early enough to see all of them coming.
    /// </summary>
    public float PrepareAnotherTry()
    {
        misses.ForTouch.RemoveAll(static note => note.LogicComplete);
        var travelTime = lanes.DefaultTimeForBeatBetweenVisibleAndPerfect;
        var resumeTime = misses.FailTime - (misses.ForTouch.Count > 0 ? travelTime : travelTime * 0.5f);
        foreach (var note in misses.ForTouch.Concat(misses.LeftScreen).Concat(misses.ForIncompleteMovement))
        {
            resumeTime = Math.Min(
                resumeTime, note.Info.StartExecuteTime - travelTime * note.Info.BeatsInHeightModifier - note.Info.HalfTimeForHit / 2);
            note.Reset();
        }

        // Held notes have to be played again, whether or not the fingers are still on them.
        resumeTime = Math.Min(resumeTime, visibleInteractions.GetTimeBeforeHeldNotes(travelTime));
        visibleInteractions.ResetUnfinished();
        touches.ResetInputListener();
        misses.ResetFailState();

        // The result can't lie before the song's beginning.
        return (float)Math.Max(0, resumeTime);
    }
}
