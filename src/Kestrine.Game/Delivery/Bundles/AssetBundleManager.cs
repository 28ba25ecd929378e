using System.Collections;
using System.Text;
using Kestrine.Online;

namespace Kestrine.Game.Delivery.Bundles;

/// <param name="DownloadCatalogue">Whether to download the server's catalogue first.</param>
public readonly record struct AssetLoaderSetup(
    AssetsConfigHandle AssetsConfigHandle, string AssetBundleBucketVersion = "0", string AssetBundleRemoteLocation = "",
    bool DownloadCatalogue = false);

/// <summary>Simulates a slow connection.</summary>
/// <param name="ExtraTimeDelay">Seconds that each download waits first.</param>
public sealed record AssetBundleLoadingOverrides(float ExtraTimeDelay);

/// <summary>
/// Manages the catalogue's bundles: where each is stored, how much of it is downloaded, and whether it is open. A bundle stays open while
/// anything that was loaded from it is in use.
/// </summary>
public sealed partial class AssetBundleManager
{
    static readonly AssetDownloadSettings DefaultSettings = new();
    static readonly TimeSpan LongestCatalogueDownload = TimeSpan.FromMinutes(1);

    string downloadBucketVersion = "";

    // For developers' tools. If there are several handlers, the result of the last one is used.

    /// <summary>Whether bundles are used. Without them, everything is loaded from what was shipped.</summary>
    public static event Func<bool>? AssetBundlesEnabled;
    /// <summary>
    /// Returns a folder or URL from which all bundles are loaded, instead of their usual locations. An empty text is ignored.
    /// </summary>
    public static event Func<string>? AssetBundleLocation;
    public static event Func<Platform>? RuntimePlatformOverride;
    /// <summary>Whether all bundles are stored beside the game's own files.</summary>
    public static event Func<bool>? IsLocalBundleOverride;
    public static event Func<AssetBundleLoadingOverrides?>? LoadingOverrides;

    public static bool AreAssetBundlesEnabled => AssetBundlesEnabled?.Invoke() ?? true;
    public static Platform RuntimePlatform => RuntimePlatformOverride?.Invoke() ?? DeviceProfile.Platform;
    public static AssetBundleLoadingOverrides? GetLoadingOverrides() => LoadingOverrides?.Invoke();

    public AssetsConfigHandle AssetsConfigHandle { get; private set; } = null!;
    /// <summary>Whether new downloads are held back.</summary>
    public bool Debug_DownloadsPaused { get; set; }
    /// <summary>Whether the asset catalogue is logged after each patch.</summary>
    public bool PatchLoggingEnabled { get; set; }

    internal AssetDownloadSettings Settings => AssetsConfigHandle.Data.config ?? DefaultSettings;

    public void InitialiseWithoutDownload(AssetLoaderSetup setup)
    {
        AssetsConfigHandle = setup.AssetsConfigHandle;
        AssetBundleUtils.AssetBundleRemoteLocation = setup.AssetBundleRemoteLocation;
        downloadBucketVersion = setup.AssetBundleBucketVersion;
    }

    public IEnumerator Initialise(AssetLoaderSetup setup)
    {
        InitialiseWithoutDownload(setup);
        if (!setup.DownloadCatalogue) yield break;
        byte[]? bytes = null;
        yield return DownloadAssetCatalogue(downloaded => bytes = downloaded);
        if (bytes == null) yield break;
        try { AssetsConfigHandle.Set(bytes); }
        catch (Exception broken)
        {
            Logger.WarnCh(AssetBundleUtils.LOG_CHANNEL, "The downloaded catalogue can't be read:", broken.Message);
            yield break;
        }
        AssetsConfigHandle.Save(bytes);
        foreach (var bundle in AssetsConfigHandle.Live.assetBundles) BundleCache.RemoveOldVersions(bundle);
    }

    /// <summary>Downloads the server's asset catalogue. The callback gets null if there is none.</summary>
    public IEnumerator DownloadAssetCatalogue(Action<byte[]?> onComplete)
    {
        var location = GetAssetCatalogueLocation();
        if (location.Contains("://"))
        {
            var request = Web.Get(location, LongestCatalogueDownload, fresh: true);
            yield return request;
            onComplete(request.Result.IsOk ? request.Result.Body : null);
            yield break;
        }
        var reading = Background.Run(() => File.Exists(location) ? File.ReadAllBytes(location) : null);
        yield return reading;
        if (reading.IsFaulted)
            Logger.WarnCh(AssetBundleUtils.LOG_CHANNEL, "The catalogue can't be read:", reading.Exception!.InnerException!.Message);
        onComplete(reading.IsCompletedSuccessfully ? reading.Result : null);
    }

    /// <summary>
    /// Applies a patch, which lists the bundles that were rebuilt or added since the game was built, and where to download them.
    /// </summary>
    public void ApplyAssetsPatch(AssetsPatchConfig patch)
    {
        AssetsConfigHandle.ApplyPatch(patch, RuntimePlatform);
        AssetBundleUtils.AssetBundleRemoteLocation = patch.downloadUrl;
        downloadBucketVersion = patch.downloadBucketVersion;
        var outdatedDownloads = assetBundleDownloadQueue
            .Where(download => !Knows(download.Bundle) || download.Location != GetAssetBundleLocation(download.Bundle)).ToArray();
        foreach (var download in outdatedDownloads) Cancel(download);
        // Outdated bundles are closed. Assets that were loaded from them can still be used.
        var outdatedBundles = openBundles.Values
            .Where(open => !Knows(open.VantorAssetBundle) || open.Filename != open.VantorAssetBundle.GetBundleFilename()).ToArray();
        foreach (var open in outdatedBundles) Close(open);
        if (PatchLoggingEnabled) Logger.LogCh(AssetBundleUtils.LOG_CHANNEL, DescribeCatalogue());
    }

    string DescribeCatalogue()
    {
        StringBuilder text = new("AssetBundles in AssetsConfig");
        foreach (var bundle in AssetsConfigHandle.Data.assetBundles)
            text.Append($"\n  AssetBundle:{bundle.id} CRC:{bundle.CRC} HASH:{bundle.Hash} Location:{bundle.Location}");
        List("bundleDataOfLocalBundles", AssetsConfigHandle.GetLocalBuilds(asShipped: false));
        List("originalBakedBundleDataOfLocalBundles", AssetsConfigHandle.GetLocalBuilds(asShipped: true));
        return text.ToString();

        void List(string title, IEnumerable<(string Id, string Hash, uint CRC)> builds)
        {
            text.Append($"\n{title}");
            foreach (var (id, hash, crc) in builds) text.Append($"\n  BundleData:{id} CRC:{crc} HASH:{hash}");
        }
    }

    /// <summary>Whether the bundle is still in the asset catalogue.</summary>
    public bool Knows(VantorAssetBundle bundle) =>
        AssetsConfigHandle.Data.assetBundles.Contains(bundle) || AssetsConfigHandle.Live.assetBundles.Contains(bundle);

    public void RemoveAllRemoteData() => AssetsConfigHandle.ClearRemoteData();

    // Where bundles are stored

    public string GetAssetBundleLocation(VantorAssetBundle bundle)
    {
        var file = bundle.GetBundleFilename();
        if (AssetBundleLocation?.Invoke() is { Length: > 0 } place) return AssetBundleUtils.Join(place, file);
        return IsLocalAssetBundle(bundle) ? Path.Combine(AssetBundleUtils.LocalAssetBundleFullPath, file)
            : AssetBundleUtils.GetRemoteAssetBundleFullPath(downloadBucketVersion, file);
    }

    /// <summary>Returns the path or URL of the asset catalogue. Empty if none is set.</summary>
    public string GetAssetCatalogueLocation()
    {
        var name = $"{AssetBundleUtils.CATALOGUE_NAME}_{downloadBucketVersion.Replace('.', '_')}";
        if (AssetBundleLocation?.Invoke() is { Length: > 0 } place) return AssetBundleUtils.Join(place, name);
        return AssetBundleUtils.AssetBundleRemoteLocation.Length == 0 ? ""
            : AssetBundleUtils.GetRemoteAssetBundleFullPath(downloadBucketVersion, name);
    }

    /// <summary>
    /// Whether this build of the bundle was shipped with the game. Only the game's own catalogue contains that information, not a
    /// downloaded one.
    /// </summary>
    public bool IsLocalAssetBundle(VantorAssetBundle bundle) => IsLocalBundleOverride?.Invoke() == true
        || AssetsConfigHandle.Data.GetAssetBundleById(bundle.id) is { } own && own.IsLocalBundle() && own.CRC == bundle.CRC;

    public static bool HasCachedAssetBundle(VantorAssetBundle bundle) => BundleCache.Has(bundle);

    /// <summary>Whether the bundle can be opened without a download.</summary>
    public bool HasAssetBundleBeenDownloaded(VantorAssetBundle bundle, bool includeDependencies)
    {
        if (!AreAssetBundlesEnabled) return true;
        if (!includeDependencies || bundle.Dependencies_id.Length == 0) return IsLocalAssetBundle(bundle) || HasCachedAssetBundle(bundle);
        foreach (var one in WithDependencies(bundle, true))
            if (!HasAssetBundleBeenDownloaded(one, false)) return false;
        return true;
    }

    public static void RemoveBundleFromCache(VantorAssetBundle? bundle)
    {
        if (bundle != null) BundleCache.Remove(bundle);
    }

    public static void RemoveOldBundleVersionsFromCache(VantorAssetBundle? bundle)
    {
        if (bundle != null) BundleCache.RemoveOldVersions(bundle);
    }

    /// <summary>Closes all bundles, and deletes the downloaded ones.</summary>
    public void ClearCache()
    {
        UnloadAllAssetBundles();
        var isCleared = BundleCache.Clear();
        Logger.LogCh(AssetBundleUtils.LOG_CHANNEL, "Cache Clear Result:", isCleared);
        if (!isCleared)
            Logger.LogCh(AssetBundleUtils.LOG_CHANNEL, "Cache Clear with expiry time Result:", BundleCache.Clear(TimeSpan.FromSeconds(1)));
    }

    /// <summary>Returns the bundle, followed by its direct and indirect dependencies if asked for. Each is listed once.</summary>
    internal static List<VantorAssetBundle> WithDependencies(VantorAssetBundle bundle, bool includeDependencies)
    {
        List<VantorAssetBundle> found = [bundle];
        if (includeDependencies) AddDependencies(bundle);
        return found;

        void AddDependencies(VantorAssetBundle of)
        {
            foreach (var other in of.Dependencies)
            {
                if (other == null || found.Contains(other)) continue;
                found.Add(other);
                AddDependencies(other);
            }
        }
    }
}
