namespace Kestrine.Game.Delivery;

public enum SongArtworkLoadState { Unknown, InDownloadQueue, Downloading, LoadingArtwork, ArtworkLoaded }

public readonly record struct SongArtworkLoadData(SongTemplate SongTemplate, Sprite? Artwork, float Progress);

public interface iSongArtworkLoadListener
{
    void SongArtworkLoadUpdate(SongArtworkLoadState loadState, SongArtworkLoadData loadData);
}

/// <summary>Loads each song's cover once for all screens that show it, and lets go of it with the last of them.</summary>
public sealed class SongAssetLoader(TesselAssetLoader tesselAssetLoader, GameConfig gameConfig)
{
    sealed class SongArtworkLoader
    {
        public readonly List<iSongArtworkLoadListener> LoadNotifiers = [];
        public SongArtworkLoadState LoadState;
        public TesselAssetObjectWrapper<Sprite>? LoadedArtwork;
    }

    readonly Dictionary<uint, SongArtworkLoader> songArtworkLoadDataBySongTemplateId = [];

    /// <summary>The listener hears at once how far it has come, and of every change until it stops caring.</summary>
    public void RequestSongArtwork(SongTemplate? song, iSongArtworkLoadListener listener)
    {
        if (song == null) return;
        if (!songArtworkLoadDataBySongTemplateId.TryGetValue(song.id, out SongArtworkLoader? loader))
        {
            songArtworkLoadDataBySongTemplateId[song.id] = loader = new();
            Load(song, loader);
        }
        loader.LoadNotifiers.Add(listener);
        Notify(song, loader, listener);
    }

    public void StopCaringAboutSongArtwork(SongTemplate? song, iSongArtworkLoadListener listener)
    {
        if (song == null || !songArtworkLoadDataBySongTemplateId.TryGetValue(song.id, out SongArtworkLoader? loader)) return;
        loader.LoadNotifiers.Remove(listener);
        if (loader.LoadNotifiers.Count > 0) return;
        songArtworkLoadDataBySongTemplateId.Remove(song.id);
        loader.LoadedArtwork?.Dispose();
    }

    void Load(SongTemplate song, SongArtworkLoader loader)
    {
        // Some songs may be played, but their covers not shown.
        VantorAsset? cover = song.banGroup is { hideCoverArt: true } ? gameConfig.SongDisableSettings?.disabledCoverArt : song.CoverArtAsset;
        if (cover == null) return;
        loader.LoadState = SongArtworkLoadState.LoadingArtwork;
        tesselAssetLoader.LoadObjectAsync<Sprite>(cover, result =>
        {
            loader.LoadedArtwork = result.Object;
            loader.LoadState = result.IsError ? SongArtworkLoadState.Unknown : SongArtworkLoadState.ArtworkLoaded;
            // All have stopped caring meanwhile.
            if (loader.LoadNotifiers.Count == 0) loader.LoadedArtwork?.Dispose();
            foreach (iSongArtworkLoadListener listener in loader.LoadNotifiers.ToArray()) Notify(song, loader, listener);
        });
    }

    static void Notify(SongTemplate song, SongArtworkLoader loader, iSongArtworkLoadListener listener) =>
        listener.SongArtworkLoadUpdate(loader.LoadState, new(song, loader.LoadedArtwork?.Object, 1));
}
