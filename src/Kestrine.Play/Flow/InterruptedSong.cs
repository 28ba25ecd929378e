using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>
/// A song that is paused, or interrupted by the sound calibration. The calibration plays a song of its own, so this one has to be loaded
/// again afterwards.
/// </summary>
public sealed class InterruptedSong(
    PlayProgress progress, BeatmapPlayer beatmapPlayer, BeatmapInstance beatmapInstance,
    BeatmapInstanceSetupCreator beatmapInstanceSetupCreator, MusicPlayer musicPlayer, VisibleInteractions visibleInteractions,
    TrackSplineBeatmapData lanes, NoteTouches touches, GameSetup gameSetup, GameConfig gameConfig, EventBus eventBus)
{
    double stoppedAt;
    bool isReloading;

    /// <summary>Whether the play's song is loaded. During the sound calibration, another song replaces it.</summary>
    public bool IsLoaded => !isReloading && beatmapPlayer.BeatmapTemplate == gameSetup.BeatMap;

    public void Stop()
    {
        stoppedAt = progress.SongTime;
        beatmapPlayer.SetPlaying(false);
    }

    /// <summary>Resets unfinished notes, and returns the time from which the song is heard again.</summary>
    public float PrepareToGoOn()
    {
        visibleInteractions.AllowHandledInteractionsToComplete();
        var beforeHeld = visibleInteractions.GetTimeBeforeHeldNotes(lanes.DefaultTimeForBeatBetweenVisibleAndPerfect);
        visibleInteractions.ResetUnfinished();
        touches.ResetInputListener();
        return (float)Math.Max(0, Math.Min(progress.SongTime - gameConfig.Gameplay.RewindTimeWhenResuming, beforeHeld));
    }

    /// <summary>Loads the song again after the calibration. If that fails, onLost is called.</summary>
    public IEnumerator Reload(Action onLost)
    {
        if (isReloading || gameSetup.BeatMap is not { } beatmap) yield break;
        isReloading = true;
        var hasSucceeded = false;
        yield return RhythmGameShared.LoadAndSetupBeatmap(
            beatmapInstance, beatmapPlayer, beatmap, gameSetup.BeatmapOverrideTemplate, musicPlayer,
            beatmapInstanceSetupCreator.CreateBeatmapInstanceSetup(beatmap), result => hasSucceeded = result.Success);
        isReloading = false;

        // If the player has opened the calibration again, the play's song has been replaced once more.
        if (!IsLoaded) yield break;
        if (!hasSucceeded)
        {
            onLost();
            yield break;
        }

        musicPlayer.PlayNextMusic();
        if (progress.State != GameControllerState.Paused) yield break;
        beatmapPlayer.HoldAt(stoppedAt);
        // The music's position isn't set here, but when the player resumes.
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayFlowEnter));
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayPause));
    }
}
