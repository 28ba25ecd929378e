namespace Kestrine.Game.Delivery.Bundles;

/// <summary>Paths and URLs of bundles, which are stored beside the game's own files or on the server.</summary>
public static class AssetBundleUtils
{
    public const string
        LOG_CHANNEL = "Assets", CATALOGUE_NAME = "assetbundle-catalog", ASSET_BUNDLE_PATH_IN_PROJECT = "AssetBundles",
        APP_IOS = "iOS", APP_ANDROID = "Android", APP_OSX = "OSX", APP_WINDOWS = "Windows", APP_UNKNOWN = "Unknown";

    /// <summary>The server's URL for bundles. Empty until the set-up or a patch sets it.</summary>
    public static string AssetBundleRemoteLocation { get; set; } = "";

    public static string LocalAssetBundleFullPath => Path.Combine(Assets.ContentFolder, ASSET_BUNDLE_PATH_IN_PROJECT);

    public static string GetRemoteAssetBundleFullPath(string versionString, string filename) =>
        Join(AssetBundleRemoteLocation, versionString.Replace('.', '_'), PlatformFolder, filename);

    static string PlatformFolder => AssetBundleManager.RuntimePlatform switch
    {
        Platform.ANDROID => APP_ANDROID, Platform.IOS => APP_IOS,
        // If the game doesn't simulate a phone, the computer's own operating system is used.
        Platform.NA when OperatingSystem.IsMacOS() => APP_OSX, Platform.NA when OperatingSystem.IsWindows() => APP_WINDOWS,
        _ => APP_UNKNOWN,
    };

    internal static string Join(params string[] parts) =>
        string.Join('/', parts.Where(static part => part.Length > 0).Select(static part => part.Replace('\\', '/').TrimEnd('/')));
}
