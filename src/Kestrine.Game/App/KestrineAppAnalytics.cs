using Kestrine.Online.Analytics;

namespace Kestrine.Game.App;

/// <summary>
/// Reports what players do. Get an event, fill it in and track it. If filling it in is expensive, check <see cref="Enabled"/> first.
/// </summary>
public sealed class KestrineAppAnalytics : IDiDestroyedHandler
{
    [Inject] readonly Analytics<AnalyticContext> analytics = null!;
    [Inject] readonly ConfigHandle<GameConfig> gameConfigHandle = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly AnalyticsLoggerManager loggerManager = null!;

    /// <summary>The game's id in reports, which names the environment and the platform.</summary>
    public static string AppId => $"kestrine.{AppConfig.EndPointName}." + DeviceProfile.Platform switch
    {
        Platform.ANDROID => "android",
        Platform.IOS => "ios",
        _ => "other",
    };

    public static void BindTo(DiContainer container)
    {
        var loggers = AnalyticsLoggerManager.Create();
        container.Bind<AnalyticsLoggerManager>().FromInstance(loggers);
        container.Bind<Analytics<AnalyticContext>>().And<IAnalytics>().FromInstance(new Analytics<AnalyticContext>(
            new(AppId, AppConfig.AppVersion), loggers, new AnalyticsEventBuilder()));
        container.Bind<KestrineAppAnalytics>();
    }

    public bool Enabled => analytics.Enabled;

    /// <summary>Events that the last session couldn't send to the server, often because an outage ended it.</summary>
    public IEventStructure[] Unsent { get; set; } = [];

    [Inject]
    void Listen()
    {
        // A server may send its own configuration before any session.
        gameConfigHandle.ConfigChanged += FollowConfiguration;
        FollowConfiguration();
        if (deviceSettings.Developer.PrintAnalyticJSON.Value) loggerManager.AddLogger(new JsonDebugLogger());
    }

    public void OnDiDestroyed() => gameConfigHandle.ConfigChanged -= FollowConfiguration;

    void FollowConfiguration() => analytics.Enabled = gameConfigHandle.Data.Analytics.enabled;

    public AnalyticsEventDynamicTO GetEvent(string eventName) => GetEvent<AnalyticsEventDynamicTO>(eventName);
    public T GetEvent<T>(string eventName) where T : class, IEventStructure, new() => analytics.GetPooledEvent<T>(eventName);

    public void TrackEvent(string eventType, AnalyticsEventAttributesTO attributes)
    {
        var report = GetEvent<AnalyticsEventStaticTO>(eventType);
        report.attributes = attributes;
        TrackEvent(report);
    }

    public void TrackEvent(IEventStructure report) => analytics.TrackEvent(report);

    /// <summary>Sends all waiting events now.</summary>
    public void Flush() => analytics.Flush();

    /// <summary>Fills in the device's language and region, for the session's first event.</summary>
    public static void PopulateDeviceInfo(AnalyticsEventSessionStartTO sessionStart) =>
        sessionStart.SetDevice(GetLanguageID(), GetRegion(), GetLanguage());

    /// <summary>Returns the device's language, such as "en".</summary>
    public static string GetLanguage() => Locale.Split('-')[0];

    /// <summary>Returns the device's language and region, such as "en-GB".</summary>
    public static string GetLanguageID() => Locale is { Length: > 0 } known ? known : LocaleKeysMap.GetSystemIso6391Key("");

    /// <summary>Returns the device's region, such as "GB". Empty if the device only has a language.</summary>
    public static string GetRegion() => Locale.Split('-') is [_, .., { Length: 2 } region] ? region : "";

    static string Locale => Engine.Platform.Facts.Locale;
}
