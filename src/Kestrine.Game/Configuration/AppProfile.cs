using static Kestrine.Game.Configuration.AppConfig;

namespace Kestrine.Game.Configuration;

/// <summary>How this run of the game was started, and whether its services are real.</summary>
public static class AppProfile
{
    /// <summary>The stored value is 1 if the game may use its server, otherwise 0. The default is 1.</summary>
    const string OnlineKey = "ONLINE_KEY";

    public static AppStartupType AppStartupType => AppStartup;

    public static bool IsBeatmappingStartupType => AppStartupType == AppStartupType.Beatmapping;
    public static bool IsDefaultStartupType => AppStartupType == AppStartupType.Default;
    public static bool ShowsDebugSongList => AppStartupType is AppStartupType.SongList or AppStartupType.Beatmapping;
    public static bool IsMarketingBuild => AppStartup == AppStartupType.Marketing;

    /// <summary>Returns the configured startup type. Automated tests use the default one.</summary>
    public static AppStartupType GetStartUpTypeFromConfig(AppStartupTypeConfig value) =>
        value is >= AppStartupTypeConfig.Performance and <= AppStartupTypeConfig.Marketing ? (AppStartupType)value : AppStartupType.Default;

    public static bool AppConnectivityTypeRequiresOnline => AppConfig.AppConnectivityTypeRequiresOnline(AppConnectivity);
    public static bool MocksOnline => !AppConnectivityTypeRequiresOnline || Prefs.GetInt(OnlineKey, 1) != 1;
    /// <summary>Whether player commands only run on this device.</summary>
    public static bool MocksMorvic => MocksOnline;
    public static bool StartupTypeDownloadsCMS => !MocksOnline;

    public static void SetupStartup() => StoreOnline(AppConnectivityTypeRequiresOnline);
    public static void StartDefault(bool online) => StoreOnline(online);
    public static void StartBeatmap(bool online) => StoreOnline(online);
    public static void StartMostlyOffline() => StoreOnline(true);
    public static void StartSonglist() => StoreOnline(false);
    public static void StartMarketing() => StoreOnline(false);

    static void StoreOnline(bool online) => Prefs.SetInt(OnlineKey, online ? 1 : 0);
}
