namespace Kestrine.Game.Configuration;

/// <summary>Settings of the game's build. Launch options can change some of them.</summary>
public static class AppConfig
{
    public enum AppStartupType { Default, Performance, SongList, Beatmapping, MostlyOffline, Marketing, AutoPlay }

    /// <summary>Whether the game needs its server, and where its larger files are.</summary>
    public enum AppConnectivityType { Default, OfflineWithRemoteBundles, OfflineWithLocalBundles }

    public const string AppVersion = AppRelease.Version;
    /// <summary>The game's id in stores and services.</summary>
    public const string AppBundleId = "com.kestrine.game", AppBundleIdForAnalytics = AppBundleId;
    /// <summary>The name of the environment in which the player's profile is stored. Each environment has save files of its own.</summary>
    public static string EndPointName { get; set; } = "prod";

    /// <summary>The developer's key for the attribution library.</summary>
    public static string AttributionDevelopmentKey { get; set; } = "";
    public static string AttributionAppStoreId { get; set; } = "";
    /// <summary>The domains of links that open the game, separated by commas.</summary>
    public static string AttributionLinkDomains { get; set; } = "";

    /// <summary>The server that collects logs from players' games. Empty by default: then nothing is sent.</summary>
    public static string LogCollectorHost { get; set; } = "";
    /// <summary>The log collector's port. With 443, the connection is encrypted.</summary>
    public static int LogCollectorPort { get; set; } = 443;

    public static AppStartupType AppStartup { get; set; } = AppStartupType.Default;
    public static AppConnectivityType AppConnectivity { get; set; } = AppConnectivityType.OfflineWithLocalBundles;

    public static AppStartupType GetAppStartupFromString(string? name) => EnumUtils.ParseEnum(name, AppStartupType.Default);

    public static AppConnectivityType GetAppConnectivityTypeFromString(string? name) =>
        EnumUtils.ParseEnum(name, AppConnectivityType.Default);

    public static bool AppConnectivityTypeRequiresOnline(AppConnectivityType type) => type == AppConnectivityType.Default;

    public static bool AppConnectivityTypeRequiresOnline(string? name) =>
        AppConnectivityTypeRequiresOnline(GetAppConnectivityTypeFromString(name));

    public static bool AppConnectivityTypeMakesAllAssetBundlesLocal(AppConnectivityType type) =>
        type == AppConnectivityType.OfflineWithLocalBundles;

    public static bool AppConnectivityTypeMakesAllAssetBundlesLocal(string? name) =>
        AppConnectivityTypeMakesAllAssetBundlesLocal(GetAppConnectivityTypeFromString(name));
}
