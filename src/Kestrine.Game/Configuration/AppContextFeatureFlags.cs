namespace Kestrine.Game.Configuration;

/// <summary>The features of this device, also before there is a session, by the configuration of the moment.</summary>
public sealed class AppContextFeatureFlags(ConfigHandle<GameConfig> gameConfigHandle) : IDeviceFilterInfoProvider
{
    FeatureFlags? featureFlags;
    (Model.App.Config?, string) builtFrom;

    public FeatureFlags FeatureFlags
    {
        get
        {
            var game = gameConfigHandle.Data;
            // A login may lead elsewhere.
            if (featureFlags != null && builtFrom == (game.Config, EnvironmentName)) return featureFlags;
            builtFrom = (game.Config, EnvironmentName);
            return featureFlags = new(game.Config, game.FeatureFlags, this);
        }
    }

    public Platform DevicePlatform => DeviceProfile.Platform;
    public string EnvironmentName => AppConfig.EndPointName;
    public string CountryCode => "GB";
}
