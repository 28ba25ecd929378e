using System.Collections;

namespace Kestrine.Play.Flow;

public static class RhythmGameShared
{
    /// <summary>
    /// Sets up a beatmap and loads its song, but doesn't play it yet. <paramref name="onComplete"/> is called even if the song can't be
    /// loaded.
    /// </summary>
    public static IEnumerator LoadAndSetupBeatmap(
        BeatmapInstance beatmapInstance, BeatmapPlayer beatmapPlayer, BeatmapTemplate beatmapTemplate,
        BeatmapOverrideTemplate? beatmapOverrideTemplate, MusicPlayer musicPlayer, BeatmapInstanceSetup? beatmapInstanceSetup,
        Action<MusicPlayerDataLoadResult>? onComplete = null)
    {
        beatmapInstance.SetupWithBeatmap(beatmapTemplate, beatmapOverrideTemplate, beatmapInstanceSetup);
        beatmapPlayer.Setup(beatmapInstance);
        yield return musicPlayer.PrepareNextMusicCoroutine(beatmapTemplate.Song!, playImmediately: false, result =>
        {
            if (!result.Success) Logger.WarnWithCode("Audio", ErrorCodes.WwiseSongLoadFail, result.Error);
            onComplete?.Invoke(result);
        });
    }
}
