namespace Kestrine.Game.Configuration;

/// <summary>What was settled when the game was built. A launch option may set how it starts.</summary>
public static class AppConfig
{
    public enum AppStartupType { Default, Performance, SongList, Beatmapping, MostlyOffline, Marketing, AutoPlay }

    /// <summary>Whether the game needs its server, and where its larger files are.</summary>
    public enum AppConnectivityType { Default, OfflineWithRemoteBundles, OfflineWithLocalBundles }

    public const string AppVersion = AppRelease.Version;
    /// <summary>By which stores and services know this game.</summary>
    public const string AppBundleId = "com.kestrine.game", AppBundleIdForAnalytics = AppBundleId;
    /// <summary>Where the player lives; what is kept of one place stays out of the others.</summary>
    public static string EndPointName { get; set; } = "prod";

    /// <summary>By which the attribution library knows this game; links to it have these domains, with commas between them.</summary>
    public static string AttributionDevelopmentKey { get; set; } = "";
    public static string AttributionAppStoreId { get; set; } = "";
    public static string AttributionLinkDomains { get; set; } = "";

    /// <summary>Who collects the logs of players' games. As shipped, nobody: nothing is sent.</summary>
    public static string LogCollectorHost { get; set; } = "";
    /// <summary>443 means TLS.</summary>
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
