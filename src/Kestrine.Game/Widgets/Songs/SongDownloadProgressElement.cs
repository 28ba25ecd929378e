using Kestrine.Game.Delivery.Queue;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>
/// Shows whether a song's audio is downloading, queued or on the device. If a chart is set, the state includes the chart's download.
/// </summary>
public sealed class SongDownloadProgressElement : UIElement, iSongAudioDownloadListener
{
    [Inject] readonly SongAssetLoader songAssetLoader = null!;
    [Inject] readonly AppAssetBundleQueue queue = null!;
    [Inject] readonly BeatmapDataAssetsLoader beatmapDataAssetsLoader = null!;
    [Inject] readonly Signal<AppAssetBundleDownloadActiveChanged> activeChanged = null!;

    [Authored] TamberText? pausedTxt = null;
    [Authored] Image? downloadProgress = null;
    [Authored] FlowMultiToggle? state = null;
    /// <summary>Resumes downloads. If null, the element doesn't show that they are paused.</summary>
    [Authored] UIButton? resumeBtn = null;

    BeatmapVariant? beatmapVariant;
    /// <summary>Whether the chart was requested. It is requested only once, even if it can't be loaded.</summary>
    bool hasAskedForChart;
    bool isWaitingForChart;

    public SongTemplate? Song { get; private set; }

    [Inject]
    void Listen()
    {
        if (!resumeBtn) return;
        resumeBtn.AddListener(queue.ResumeDownloads);
        activeChanged.Add(_ => songAssetLoader.NotifyCurrentSongAudioDownloadUpdate(Song, this), this);
    }

    public void Setup(SongTemplate? song, BeatmapVariant? variant = null)
    {
        song ??= variant?.Song;
        if (song == Song && song != null) return;
        Clear();
        Song = song;
        beatmapVariant = variant;
        hasAskedForChart = false;
        isWaitingForChart = false;
        if (song == null) Hide();
        else songAssetLoader.RequestSongAudioDownloadUpdates(song, this, activateDownload: false);
    }

    /// <summary>Stops showing the song's download.</summary>
    public void Clear()
    {
        if (Song != null) songAssetLoader.StopCaringAboutSongAudioDownload(Song, this);
        Song = null;
        beatmapVariant = null;
    }

    public void Hide()
    {
        Show(false, false, false, false);
        Clear();
    }

    protected override void OnDestroyed() => Clear();

    public void SongAudioLoadUpdate(SongAudioLoadState loadState, SongAudioLoadData loadData)
    {
        if (downloadProgress) downloadProgress.FillAmount = loadData.Progress;
        if (!state) return;

        if (loadState == SongAudioLoadState.AudioAvailable && beatmapVariant is { } variant
            && !hasAskedForChart && !beatmapDataAssetsLoader.IsBeatmapDataLoaded(variant))
        {
            hasAskedForChart = true;
            isWaitingForChart = true;
            // An error is ignored here: it is shown only if the player starts the song.
            beatmapDataAssetsLoader.EnsureBeatmapDataLoaded(variant, _ =>
            {
                if (!this || beatmapVariant != variant) return;
                isWaitingForChart = false;
                SongAudioLoadUpdate(SongAudioLoadState.AudioAvailable, loadData);
            });
        }

        if (isWaitingForChart) loadState = SongAudioLoadState.Downloading;
        var isThere = loadState is SongAudioLoadState.AudioAvailable or SongAudioLoadState.Unknown;
        var isPaused = resumeBtn && !isThere && queue.IsPaused;
        if (resumeBtn && pausedTxt) pausedTxt.SetLoc(GetLocKeyForPauseState(queue.ActiveState));
        Show(isPaused, loadState == SongAudioLoadState.Downloading && !isPaused,
            loadState == SongAudioLoadState.NotDownloading || loadState == SongAudioLoadState.InDownloadQueue && !isPaused,
            loadState == SongAudioLoadState.AudioAvailable);
    }

    public static string GetLocKeyForPauseState(AppAssetBundleQueue.eActiveState state) =>
        state == AppAssetBundleQueue.eActiveState.PausedStorageLow
            ? "song-download-progress-low-storage" : "song-download-progress-syncing-paused";

    void Show(bool isPaused, bool isDownloading, bool isQueued, bool isDownloaded)
    {
        if (!state) return;
        state.Setup();
        if (resumeBtn) state["Paused"] = isPaused;
        state["Downloading"] = isDownloading;
        state["DownloadQueued"] = isQueued;
        state["Downloaded"] = isDownloaded;
    }
}
