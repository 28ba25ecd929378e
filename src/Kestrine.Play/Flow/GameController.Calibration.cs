using System.Collections;

namespace Kestrine.Play.Flow;

// From the intro and from a pause the player can look for the delay of their sound. Until that ends, another song has the clock.
public sealed partial class GameController
{
    double pausedAt;
    bool isSongComingBack;

    bool HasSong => !isSongComingBack && beatmapPlayer.BeatmapTemplate == gameSetup.BeatMap;

    [Inject]
    void ListenForCalibration(Signal<ManualCalibrationRestartSongEvent> calibrationEnded) => calibrationEnded.Add(PostCalibrationRestartSong, this);

    void PostCalibrationRestartSong(ManualCalibrationRestartSongEvent _)
    {
        if (!isSongComingBack && gameSetup.BeatMap is { } beatmap) StartRoutine(BringSongBack(beatmap));
    }

    IEnumerator BringSongBack(BeatmapTemplate beatmap)
    {
        isSongComingBack = true;
        var isLoaded = false;
        yield return RhythmGameShared.LoadAndSetupBeatmap(beatmapInstance, beatmapPlayer, beatmap, gameSetup.BeatmapOverrideTemplate, musicPlayer,
            beatmapInstanceSetupCreator.CreateBeatmapInstanceSetup(beatmap), result => isLoaded = result.Success);
        isSongComingBack = false;
        // The player went straight back to it.
        if (!HasSong) yield break;
        if (!isLoaded)
        {
            LeaveSilentSong();
            yield break;
        }
        musicPlayer.PlayNextMusic();
        if (CurrentState != GameControllerState.Paused) yield break;
        beatmapPlayer.HoldAt(pausedAt);
        // Where it goes on is sought when the player resumes.
        Post(Audio.GameplayFlowEnter);
        Post(Audio.GameplayPause);
    }
}
