namespace Kestrine.Screens.FirstRun;

/// <summary>Downloads everything that is needed to play some songs, and shows the progress.</summary>
public sealed class SongSelectDataDownloadScreen : Component, iSongAudioDownloadListener, iSongArtworkLoadListener
{
    sealed class DataProgress
    {
        public float ArtworkProgress, AudioProgress, BeatmapProgress;
        public float TotalProgress => Math.Clamp((ArtworkProgress + AudioProgress + BeatmapProgress) / 3, 0, 1);
    }

    [Inject] readonly SongAssetLoader songAssetLoader = null!;
    [Inject] readonly BeatmapDataAssetsLoader beatmapDataAssetsLoader = null!;

    [Authored] Image? progressFill = null;

    readonly Dictionary<SongTemplate, DataProgress> dataProgress = [];
    Action? onComplete;
    bool isTracking;

    public bool DownloadComplete { get; private set; }

    /// <summary>Starts to download the songs. Calls back once, which may happen before this method returns.</summary>
    public void Setup(IEnumerable<BeatmapTemplate?> beatmaps, Action? onComplete)
    {
        this.onComplete = onComplete;
        DownloadComplete = false;
        isTracking = true;
        foreach (var beatmap in beatmaps)
        {
            DataProgress progress = new();
            if (beatmap?.Song is not { } song || !dataProgress.TryAdd(song, progress)) continue;
            songAssetLoader.RequestSongAudioDownloadUpdates(song, this, activateDownload: true);
            // A chart that can't be loaded counts as done, too. The player learns of it only when they try to play the song.
            beatmapDataAssetsLoader.EnsureBeatmapDataLoaded(beatmap.BeatmapVariantReference, _ => progress.BeatmapProgress = 1);
            songAssetLoader.RequestSongArtwork(song, this);
        }
        CheckForCompletion();
    }

    public float GetDownloadProgress() =>
        dataProgress.Count == 0 ? 1 : dataProgress.Values.Average(static progress => progress.TotalProgress);

    public void SongAudioLoadUpdate(SongAudioLoadState loadState, SongAudioLoadData loadData)
    {
        if (!dataProgress.TryGetValue(loadData.SongTemplate, out var progress)) return;
        progress.AudioProgress =
            loadState is SongAudioLoadState.Downloading or SongAudioLoadState.AudioAvailable ? loadData.Progress : 0;
        if (progress.AudioProgress >= 1) songAssetLoader.StopCaringAboutSongAudioDownload(loadData.SongTemplate, this);
    }

    /// <summary>Updates the progress of a cover. A missing cover counts as loaded, since the song can be played without one.</summary>
    public void SongArtworkLoadUpdate(SongArtworkLoadState loadState, SongArtworkLoadData loadData)
    {
        if (dataProgress.TryGetValue(loadData.SongTemplate, out var progress))
            progress.ArtworkProgress = loadState switch
            {
                SongArtworkLoadState.ArtworkLoaded or SongArtworkLoadState.Unknown => 1,
                SongArtworkLoadState.InDownloadQueue => 0,
                _ => loadData.Progress,
            };
    }

    protected override void OnUpdate() => CheckForCompletion();

    public void UpdateProgressVisuals()
    {
        if (progressFill) progressFill.FillAmount = GetDownloadProgress();
    }

    public void CheckForCompletion()
    {
        if (!isTracking) return;
        UpdateProgressVisuals();
        if (GetDownloadProgress() < 1) return;
        DownloadComplete = true;
        isTracking = false;
        onComplete?.Invoke();
    }

    protected override void OnDestroyed()
    {
        foreach (var song in dataProgress.Keys)
        {
            songAssetLoader.StopCaringAboutSongArtwork(song, this);
            songAssetLoader.StopCaringAboutSongAudioDownload(song, this);
        }
    }
}
