using System.Collections;

namespace Kestrine.Game.Delivery.Bundles;

public sealed partial class AssetBundleManager
{
    /// <summary>The current downloads, in the order in which they were requested.</summary>
    readonly List<AssetBundleDownloader> assetBundleDownloadQueue = [];

    /// <summary>Opens a bundle without its dependencies. Calls for the same bundle share one download.</summary>
    public void DownloadSingleAssetBundle(VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete)
    {
        if (GetOpenAssetBundle(bundle.id) is { } open)
        {
            onComplete?.Invoke(new(bundle, open));
            return;
        }
        if (FindDownload(bundle) is { } running)
        {
            running.WaitForBundleDownload(onComplete);
            return;
        }
        AssetBundleDownloader download = new(this, bundle);
        download.WaitForBundleDownload(onComplete);
        assetBundleDownloadQueue.Add(download);
        StartDownloadsIfSlotsFree();
    }

    public void DownloadSingleAssetBundleAndWaitForComplete(VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete) =>
        Routine.Start(DownloadSingleAssetBundleAndWaitForCompleteCoroutine(bundle, onComplete));

    public IEnumerator DownloadSingleAssetBundleAndWaitForCompleteCoroutine(
        VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete)
    {
        AssetBundleLoadResult? result = null;
        DownloadSingleAssetBundle(bundle, downloaded => result = downloaded);
        while (result == null) yield return null;
        onComplete?.Invoke(result.Value);
    }

    public bool IsAssetBundleQueuedForDownload(VantorAssetBundle? bundle) => bundle != null && FindDownload(bundle) != null;

    AssetBundleDownloader? FindDownload(VantorAssetBundle bundle)
    {
        foreach (var download in assetBundleDownloadQueue)
            if (download.Bundle.id == bundle.id) return download;
        return null;
    }

    public void StopAllBundleDownloads()
    {
        var stopped = assetBundleDownloadQueue.ToArray();
        // Cleared first, so that a callback which requests another bundle can't start the remaining downloads.
        assetBundleDownloadQueue.Clear();
        foreach (var download in stopped) download.Cancel();
    }

    void Cancel(AssetBundleDownloader download)
    {
        assetBundleDownloadQueue.Remove(download);
        download.Cancel();
        StartDownloadsIfSlotsFree();
    }

    /// <summary>Starts waiting downloads. Only those from the network are limited in number.</summary>
    void StartDownloadsIfSlotsFree()
    {
        foreach (var download in assetBundleDownloadQueue.ToArray())
            if (!download.IsDownloading && (!download.IsRemoteDownload || download.IsRemoteDownloadAndCached)) download.StartDownloading();
        var most = Settings.MaxConcurrentBundleLoads;
        var running = assetBundleDownloadQueue.Count(static download => download is { IsDownloading: true, IsRemoteDownload: true });
        foreach (var download in assetBundleDownloadQueue.Where(static download => !download.IsDownloading).ToArray())
        {
            if (most >= 0 && running >= most) return;
            running++;
            download.StartDownloading();
        }
    }

    internal void SingleAssetBundleDownloaded(AssetBundleDownloader download, AssetBundleLoadResult result)
    {
        AddDownloadedAssetBundle(result);
        assetBundleDownloadQueue.Remove(download);
        StartDownloadsIfSlotsFree();
    }

    /// <summary>
    /// Returns the download progress of a bundle and, if asked for, of its dependencies. Dependencies that were already open when the load
    /// began don't count.
    /// </summary>
    public AssetBundleDownloadProgress GetBundleDownloadProgress(VantorAssetBundle bundle, bool includeDependencies)
    {
        var loading = includeDependencies ? loads.Find(load => load.VantorAssetBundle.id == bundle.id) : null;
        ulong arrived = 0, total = 0;
        foreach (var one in loading?.Missing ?? WithDependencies(bundle, includeDependencies))
        {
            total += one.SizeInBytes;
            arrived += IsBundleOpen(one) ? one.SizeInBytes : FindDownload(one)?.DownloadedBytes ?? 0;
        }
        return new(bundle, arrived, total);
    }

    /// <summary>Adds a bundle's progress to <paramref name="progress"/>, for a progress bar that several bundles share.</summary>
    public AssetBundleDownloadProgress GetBundleDownloadProgress(
        VantorAssetBundle bundle, AssetBundleDownloadProgress progress, bool includeDependencies)
    {
        var more = GetBundleDownloadProgress(bundle, includeDependencies);
        return progress with
        {
            BytesDownloaded = progress.BytesDownloaded + more.BytesDownloaded,
            TotalBytesToDownload = progress.TotalBytesToDownload + more.TotalBytesToDownload,
        };
    }
}
