using System.Collections;

namespace Kestrine.Game.Delivery.Bundles;

public sealed partial class AssetBundleManager
{
    /// <summary>In the order in which they were asked for.</summary>
    readonly List<AssetBundleDownloader> assetBundleDownloadQueue = [];

    /// <summary>Opens it alone, unless it is open. Whoever asks for the same one meanwhile is answered with the others.</summary>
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
        // Cleared first, or each would make room for the next.
        assetBundleDownloadQueue.Clear();
        foreach (var download in stopped) download.Cancel();
    }

    void Cancel(AssetBundleDownloader download)
    {
        assetBundleDownloadQueue.Remove(download);
        download.Cancel();
        StartDownloadsIfSlotsFree();
    }

    /// <summary>Only what comes over the line has to wait for its turn.</summary>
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

    /// <summary>With what it depends on, if that is asked for, but without what was open already when a load began.</summary>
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

    /// <summary>Added to that of others, for a bar that several share.</summary>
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
