namespace Kestrine.Game.Delivery.Bundles;

/// <summary>Result of opening a bundle. AssetBundle is null after an error, and while bundles are disabled.</summary>
public readonly record struct AssetBundleLoadResult(VantorAssetBundle VantorAssetBundle, AssetBundle? AssetBundle, string Error = "")
{
    public string BundleName => VantorAssetBundle.id;
    public bool IsError => !string.IsNullOrEmpty(Error);
}

public readonly record struct LoadFromAssetBundleResult<T>(AssetBundle? AssetBundle, T? LoadedThing, string Error = "")
{
    public bool IsError => !string.IsNullOrEmpty(Error);
}

/// <summary>How much of a download has arrived.</summary>
public readonly record struct AssetBundleDownloadProgress(
    VantorAssetBundle VantorAssetBundle, ulong BytesDownloaded, ulong TotalBytesToDownload)
{
    /// <summary>From 0 to 1.</summary>
    public float ProgressPercent => TotalBytesToDownload == 0 ? 0 : (float)BytesDownloaded / TotalBytesToDownload;
}
