namespace Kestrine.Game.Delivery.Queue;

public enum AppAssetBundleDownloadState { Unknown, NotDownloading, QueuedForDownload, Downloading, DownloadComplete, Error }

/// <param name="Progress">From 0 to 1.</param>
public readonly record struct AppAssetBundleDownloadData(
    AppAssetBundleDownloadState State, VantorAssetBundle? VantorAssetBundle, float Progress);

public interface iAppAssetBundleQueueListener
{
    void AppAssetBundleQueueBundleDownloadUpdated(AppAssetBundleDownloadData data);
}

/// <summary>Sent when the download queue has been paused or resumed.</summary>
public readonly record struct AppAssetBundleDownloadActiveChanged(AppAssetBundleQueue.eActiveState ActiveState)
{
    public bool Active => ActiveState == AppAssetBundleQueue.eActiveState.Active;
    public bool Paused => !Active;
}

public sealed class AssetBundleQueueEntry(VantorAssetBundle bundle)
{
    public VantorAssetBundle VantorAssetBundle => bundle;
    public int Priority { get; set; }
    public bool IsDownloading { get; set; }
    /// <summary>The number of failed attempts in a row.</summary>
    internal int Failures { get; set; }
    /// <summary>Earliest time of the next attempt, in seconds since the game's start. After a failure, other downloads go first.</summary>
    internal double NotBefore { get; set; }
    internal bool IsWaiting => !IsDownloading && Time.Unscaled < NotBefore;
}
