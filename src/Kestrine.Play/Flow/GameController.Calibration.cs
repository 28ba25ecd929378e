using System.Collections;

namespace Kestrine.Play.Flow;

// The player can open the sound calibration from the intro and from a pause. It plays a song of its own, so this one has to be loaded
// again.
public sealed partial class GameController
{
    double pausedAt;
    bool isSongComingBack;

    bool HasSong => !isSongComingBack && beatmapPlayer.BeatmapTemplate == gameSetup.BeatMap;

    [Inject]
    void ListenForCalibration(Signal<ManualCalibrationRestartSongEvent> calibrationEnded) =>
        calibrationEnded.Add(PostCalibrationRestartSong, this);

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
        // The player has opened the calibration again.
        if (!HasSong) yield break;
        if (!isLoaded)
        {
            LeaveSilentSong();
            yield break;
        }
        musicPlayer.PlayNextMusic();
        if (CurrentState != GameControllerState.Paused) yield break;
        beatmapPlayer.HoldAt(pausedAt);
        // The music's position is set when the player resumes.
        Post(Audio.GameplayFlowEnter);
        Post(Audio.GameplayPause);
    }
}
