namespace Kestrine.Game.Configuration;

/// <summary>The feature flags for this device, by the current configuration. They can be read before there is a session, too.</summary>
public sealed class AppContextFeatureFlags(ConfigHandle<GameConfig> gameConfigHandle) : IDeviceFilterInfoProvider
{
    FeatureFlags? featureFlags;
    (Model.App.Config?, string, string?) builtFrom;
    bool hasWarnedAboutCountry;

    public FeatureFlags FeatureFlags
    {
        get
        {
            var game = gameConfigHandle.Data;
            // The flags are created again after a change: a login may change the environment, and the country is only known in a session.
            var from = (game.Config, EnvironmentName, SessionDevice?.CountryCode);
            if (featureFlags != null && builtFrom == from) return featureFlags;
            builtFrom = from;
            return featureFlags = new(game.Config, game.FeatureFlags, this);
        }
    }

    public Platform DevicePlatform => DeviceProfile.Platform;
    public string EnvironmentName => SessionDevice?.EnvironmentName ?? AppConfig.EndPointName;

    public string CountryCode
    {
        get
        {
            if (SessionDevice?.CountryCode is { } country) return country;
            // A warning, since an error would end the session that is about to begin.
            if (!hasWarnedAboutCountry)
                Logger.WarnWithCode(
                    null, ErrorCodes.CountryCodeRequestedBeforeSession,
                    "Country code was requested before session is started. We will return no_session as fallback.");
            hasWarnedAboutCountry = true;
            return "no_session";
        }
    }

    /// <summary>The session's own device information. Null without a session, and if the session uses this object itself.</summary>
    IDeviceFilterInfoProvider? SessionDevice => SessionContext.Current
        && SessionContext.Current.Container.Resolve<IDeviceFilterInfoProvider>() is { } device && device != this ? device : null;
}
