using System.Collections;

namespace Kestrine.Game.Delivery.Bundles;

/// <summary>
/// Knows every bundle of the catalogue: where it lies, how far its download has come, and which are open. A bundle stays open while anything
/// that came from it is in use.
/// </summary>
public sealed class AssetBundleManager(AssetsConfigHandle assetsConfigHandle)
{
    const string BUNDLELOADERROR_LOADASSET = "Error loading asset {0} from bundle {1}";
    static readonly AssetDownloadSettings DefaultSettings = new();

    readonly Dictionary<string, OpenAssetBundle> openBundles = [];
    /// <summary>In the order in which they were asked for.</summary>
    readonly List<AssetBundleDownloader> assetBundleDownloadQueue = [];
    readonly List<iAssetBundleCloseListener> assetBundleCloseListeners = [];
    string assetBundleRemoteLocation = "", downloadBucketVersion = "";

    /// <summary>While it is set, downloads wait before they begin.</summary>
    public bool Debug_DownloadsPaused { get; set; }

    internal AssetDownloadSettings Settings => assetsConfigHandle.Data.config ?? DefaultSettings;

    public static bool AreAssetBundlesEnabled => AssetBundleOverrides.AssetBundlesEnabled?.Invoke() ?? true;
    public static Platform RuntimePlatform => AssetBundleOverrides.RuntimePlatformOverride?.Invoke() ?? DeviceProfile.Platform;

    // What there is, and where

    /// <summary>After new configuration: what was rebuilt or added since the game was built, and where it can be downloaded.</summary>
    public void ApplyAssetsPatch(AssetsPatchConfig patch)
    {
        assetsConfigHandle.ApplyPatch(patch, RuntimePlatform);
        (assetBundleRemoteLocation, downloadBucketVersion) = (patch.downloadUrl, patch.downloadBucketVersion);
        foreach (var outdated in assetBundleDownloadQueue
            .Where(download => !Knows(download.Bundle) || download.Location != GetAssetBundleLocation(download.Bundle)).ToArray()) Cancel(outdated);
        // What came from them lives on where it is in use.
        foreach (var open in openBundles.Values
            .Where(open => !Knows(open.VantorAssetBundle) || open.Filename != open.VantorAssetBundle.GetBundleFilename()).ToArray()) Close(open);
    }

    /// <summary>Whether it is still in the catalogue.</summary>
    public bool Knows(VantorAssetBundle bundle) => assetsConfigHandle.Data.assetBundles.Contains(bundle);

    public void RemoveAllRemoteData() => assetsConfigHandle.ClearRemoteData();

    public string GetAssetBundleLocation(VantorAssetBundle bundle)
    {
        var file = bundle.GetBundleFilename();
        if (AssetBundleOverrides.AssetBundleLocation?.Invoke() is { Length: > 0 } place) return Join(place, file);
        return IsLocalAssetBundle(bundle) ? Path.Combine(Assets.ContentFolder, "AssetBundles", file)
            : Join(assetBundleRemoteLocation, downloadBucketVersion.Replace('.', '_'), PlatformFolder, file);
    }

    static string PlatformFolder => RuntimePlatform switch { Platform.ANDROID => "Android", Platform.IOS => "iOS", _ => "Unknown" };

    static string Join(params string[] parts) => string.Join('/', parts.Where(static part => part.Length > 0).Select(static part => part.TrimEnd('/')));

    public static bool IsLocalAssetBundle(VantorAssetBundle bundle) =>
        AssetBundleOverrides.IsLocalBundleOverride?.Invoke() == true || bundle.IsLocalBundle();

    public static bool HasCachedAssetBundle(VantorAssetBundle bundle) => BundleCache.Has(bundle);

    /// <summary>Whether it can be opened without a download.</summary>
    public bool HasAssetBundleBeenDownloaded(VantorAssetBundle bundle, bool includeDependencies)
    {
        if (!AreAssetBundlesEnabled) return true;
        if (!includeDependencies) return IsLocalAssetBundle(bundle) || HasCachedAssetBundle(bundle);
        if (bundle.Dependencies_id.Length == 0) return HasAssetBundleBeenDownloaded(bundle, false);
        foreach (var one in WithDependencies(bundle, true))
            if (!HasAssetBundleBeenDownloaded(one, false)) return false;
        return true;
    }

    public static void RemoveBundleFromCache(VantorAssetBundle bundle) => BundleCache.Remove(bundle);

    /// <summary>Closes all that is open, and forgets every download.</summary>
    public void ClearCache()
    {
        UnloadAllAssetBundles();
        BundleCache.Clear();
    }

    /// <summary>Each once, whatever depends on what.</summary>
    static List<VantorAssetBundle> WithDependencies(VantorAssetBundle bundle, bool includeDependencies)
    {
        List<VantorAssetBundle> found = [bundle];
        for (var i = 0; includeDependencies && i < found.Count; i++)
            foreach (var other in found[i].Dependencies)
                if (other != null && !found.Contains(other)) found.Add(other);
        return found;
    }

    // Downloads

    /// <summary>Opens it alone. Whoever asks for the same one meanwhile is answered with the others.</summary>
    void DownloadSingleAssetBundle(VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete)
    {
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

    public bool IsAssetBundleQueuedForDownload(VantorAssetBundle bundle) => FindDownload(bundle) != null;

    AssetBundleDownloader? FindDownload(VantorAssetBundle bundle)
    {
        foreach (var download in assetBundleDownloadQueue)
            if (download.Bundle.id == bundle.id) return download;
        return null;
    }

    public void StopAllBundleDownloads()
    {
        foreach (var download in assetBundleDownloadQueue.ToArray()) Cancel(download);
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
        if (result.AssetBundle is { } bundle)
        {
            openBundles.Add(result.BundleName, new(result.VantorAssetBundle, bundle));
            Assets.Add(bundle);
        }
        assetBundleDownloadQueue.Remove(download);
        StartDownloadsIfSlotsFree();
    }

    public AssetBundleDownloadProgress GetBundleDownloadProgress(VantorAssetBundle bundle, bool includeDependencies)
    {
        ulong arrived = 0, total = 0;
        foreach (var one in WithDependencies(bundle, includeDependencies))
        {
            total += one.SizeInBytes;
            arrived += HasAssetBundleBeenDownloaded(one, false) ? one.SizeInBytes : FindDownload(one)?.DownloadedBytes ?? 0;
        }
        return new(bundle, arrived, total);
    }

    // Open bundles

    public IReadOnlyCollection<OpenAssetBundle> OpenBundles => openBundles.Values;
    public bool IsBundleOpen(VantorAssetBundle bundle) => openBundles.ContainsKey(bundle.id);

    /// <summary>
    /// Opens it with all that it needs. After a success the caller holds a reference to each, and gives it back by
    /// <see cref="DecreaseRefCount"/>.
    /// </summary>
    public void LoadAssetBundleAndDependencies(VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete = null) =>
        Routine.Start(LoadAssetBundleAndDependenciesCoroutine(bundle, onComplete));

    IEnumerator LoadAssetBundleAndDependenciesCoroutine(
        VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete)
    {
        List<OpenAssetBundle> held = [];
        List<string> errors = [];
        var missing = 0;
        foreach (var one in WithDependencies(bundle, true))
        {
            if (openBundles.TryGetValue(one.id, out var open))
            {
                Hold(open);
                continue;
            }
            missing++;
            DownloadSingleAssetBundle(one, result =>
            {
                missing--;
                if (result.IsError) errors.Add(result.Error);
                else Hold(openBundles[result.BundleName]);
            });
        }
        // Whoever waits for the same download has taken its reference before anybody gives one back.
        while (missing > 0) yield return null;
        if (errors.Count > 0)
        {
            foreach (var open in held) open.RefCount--;
            TidyOpenBundles();
        }
        onComplete?.Invoke(errors.Count > 0
            ? new(bundle, null, string.Join(Environment.NewLine, errors))
            : new(bundle, openBundles.GetValueOrDefault(bundle.id)?.AssetBundle));

        void Hold(OpenAssetBundle open)
        {
            open.RefCount++;
            held.Add(open);
        }
    }

    /// <summary>The caller holds the bundle after a success, and says by <see cref="AddAssetBundleReference"/> what needs it.</summary>
    public void LoadAsset<T>(VantorAsset asset, Action<LoadFromAssetBundleResult<T>> resultCallback) where T : Asset
    {
        var bundle = asset.bundle!;
        LoadAssetBundleAndDependencies(bundle, result =>
        {
            if (result.IsError)
            {
                resultCallback(new(null, null, result.Error));
                return;
            }
            Assets.LoadAsync<T>(asset.id, loaded =>
            {
                if (loaded)
                {
                    resultCallback(new(result.AssetBundle, loaded));
                    return;
                }
                DecreaseRefCount(bundle, true);
                TidyOpenBundles();
                resultCallback(new(null, null, string.Format(null, BUNDLELOADERROR_LOADASSET, asset.name, bundle.id)));
            });
        });
    }

    /// <summary>Brings it onto this device, and doesn't keep it open.</summary>
    public void PreloadAssetBundle(VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete = null) =>
        LoadAssetBundleAndDependencies(bundle, result =>
        {
            onComplete?.Invoke(result);
            if (result.IsError) return;
            DecreaseRefCount(bundle, true);
            TidyOpenBundles();
        });

    /// <summary>Until <see cref="UnlockAssetBundle"/> it stays open whoever uses it.</summary>
    public void LoadAndLockAssetBundle(VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete = null) =>
        PreloadAssetBundle(bundle, result =>
        {
            if (!result.IsError) ChangeLocks(bundle, 1);
            onComplete?.Invoke(result);
        });

    public void UnlockAssetBundle(VantorAssetBundle bundle) => ChangeLocks(bundle, -1);

    void ChangeLocks(VantorAssetBundle bundle, int change)
    {
        foreach (var open in OpenOf(bundle, true)) open.LockCount = Math.Max(0, open.LockCount + change);
    }

    public void DecreaseRefCount(VantorAssetBundle bundle, bool includeDependencies)
    {
        foreach (var open in OpenOf(bundle, includeDependencies)) LetGo(open);
    }

    void LetGo(OpenAssetBundle open)
    {
        open.RefCount = Math.Max(0, open.RefCount - 1);
        if (!open.CanCloseBundle) return;
        for (var i = assetBundleCloseListeners.Count - 1; i >= 0; i--) assetBundleCloseListeners[i].AssetBundleCanClose(open);
    }

    IEnumerable<OpenAssetBundle> OpenOf(VantorAssetBundle bundle, bool includeDependencies)
    {
        foreach (var one in WithDependencies(bundle, includeDependencies))
            if (openBundles.TryGetValue(one.id, out var open)) yield return open;
    }

    /// <summary>From now on the user has the references that the load took.</summary>
    public void AddAssetBundleReference(VantorAsset asset, object user)
    {
        foreach (var open in OpenOf(asset.bundle!, true)) open.Users.Add(user);
    }

    /// <summary>Gives them back. A bundle that was opened anew since doesn't know the user, and loses nothing.</summary>
    public void RemoveAssetBundleReference(object user)
    {
        foreach (var open in openBundles.Values)
            if (open.Users.Remove(user)) LetGo(open);
        TidyOpenBundles();
    }

    public void AddAssetBundleCloseListener(iAssetBundleCloseListener listener) => assetBundleCloseListeners.Add(listener);
    public void RemoveAssetBundleCloseListener(iAssetBundleCloseListener listener) => assetBundleCloseListeners.Remove(listener);

    /// <summary>Closes what nothing needs.</summary>
    public void TidyOpenBundles()
    {
        foreach (var open in openBundles.Values.Where(static open => open.CanCloseBundle).ToArray()) Close(open);
    }

    public void UnloadAllAssetBundles()
    {
        foreach (var open in openBundles.Values.ToArray()) Close(open);
    }

    void Close(OpenAssetBundle open)
    {
        for (var i = assetBundleCloseListeners.Count - 1; i >= 0; i--) assetBundleCloseListeners[i].AssetBundleWillClose(open);
        openBundles.Remove(open.VantorAssetBundle.id);
        Assets.Remove(open.AssetBundle);
        open.AssetBundle.Dispose();
    }
}
