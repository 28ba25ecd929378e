using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>
/// A song that stands still because the player turned to something else. That may be the sound calibration, from the intro or from a
/// pause: it plays a song of its own, so this one has to be loaded again.
/// </summary>
public sealed class InterruptedSong(
    PlayProgress progress, BeatmapPlayer beatmapPlayer, BeatmapInstance beatmapInstance,
    BeatmapInstanceSetupCreator beatmapInstanceSetupCreator, MusicPlayer musicPlayer, VisibleInteractions visibleInteractions,
    TrackSplineBeatmapData lanes, NoteTouches touches, GameSetup gameSetup, GameConfig gameConfig, EventBus eventBus)
{
    double stoppedAt;
    bool isComingBack;

    /// <summary>False while another song is loaded in its place.</summary>
    public bool IsThere => !isComingBack && beatmapPlayer.BeatmapTemplate == gameSetup.BeatMap;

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
    public IEnumerator ComeBack(Action onLost)
    {
        if (isComingBack || gameSetup.BeatMap is not { } beatmap) yield break;
        isComingBack = true;
        var isLoaded = false;
        yield return RhythmGameShared.LoadAndSetupBeatmap(
            beatmapInstance, beatmapPlayer, beatmap, gameSetup.BeatmapOverrideTemplate, musicPlayer,
            beatmapInstanceSetupCreator.CreateBeatmapInstanceSetup(beatmap), result => isLoaded = result.Success);
        isComingBack = false;

        // If the player has opened the calibration again, its song has replaced this one once more.
        if (!IsThere) yield break;
        if (!isLoaded)
        {
            onLost();
            yield break;
        }

        musicPlayer.PlayNextMusic();
        if (progress.State != GameControllerState.Paused) yield break;
        beatmapPlayer.HoldAt(stoppedAt);
        // The music's position is set when the player resumes.
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayFlowEnter));
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayPause));
    }
}
