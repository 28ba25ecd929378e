/*
 * Tells listeners whether a song's music is on the device. A caller asks through ISongAudio and is
 * answered through iSongAudioDownloadListener. ShippedSongAudio judges by the song's audioAsset
 * alone, so it keeps no listeners and has nothing to cancel.
 */
namespace Kestrine.Game.Sound;

public enum SongAudioLoadState { Unknown = 0, NotDownloading = 1, InDownloadQueue = 2, Downloading = 3, AudioAvailable = 4 }

public readonly record struct SongAudioLoadData(SongTemplate? SongTemplate, float Progress);

public interface iSongAudioDownloadListener
{
    void SongAudioLoadUpdate(SongAudioLoadState state, SongAudioLoadData data);
}

/// <summary>Knows which songs' music is on the device, and fetches what isn't.</summary>
public interface ISongAudio
{
    bool HasDownloadedAudioForSong(SongTemplate? song);
    void RequestSongAudioDownloadUpdates(SongTemplate? song, iSongAudioDownloadListener listener, bool activateDownload, bool notifyImmediately);
    void StopCaringAboutSongAudioDownload(SongTemplate? song, iSongAudioDownloadListener listener);
}

/// <summary>Songs that came with the game: nothing is ever fetched.</summary>
public sealed class ShippedSongAudio : ISongAudio
{
    public bool HasDownloadedAudioForSong(SongTemplate? song) => song?.audioAsset != null;

    public void RequestSongAudioDownloadUpdates(SongTemplate? song, iSongAudioDownloadListener listener, bool activateDownload, bool notifyImmediately)
    {
        // Without notifyImmediately the listener is never called, since nothing is watched that
        // could change later.
        if (song == null || !notifyImmediately) return;
        bool here = HasDownloadedAudioForSong(song);
        // Called before this method returns: a song with an asset gives AudioAvailable and 1, one
        // without gives NotDownloading and 0.
        listener.SongAudioLoadUpdate(here ? SongAudioLoadState.AudioAvailable : SongAudioLoadState.NotDownloading, new(song, here ? 1 : 0));
    }

    public void StopCaringAboutSongAudioDownload(SongTemplate? song, iSongAudioDownloadListener listener) { }
}
