namespace Kestrine.Game.Configuration;

/// <summary>The features of this device, also before there is a session, by the configuration of the moment.</summary>
public sealed class AppContextFeatureFlags(ConfigHandle<GameConfig> gameConfigHandle) : IDeviceFilterInfoProvider
{
    FeatureFlags? featureFlags;
    Model.App.Config? builtFrom;

    public FeatureFlags FeatureFlags
    {
        get
        {
            var game = gameConfigHandle.Data;
            if (featureFlags != null && builtFrom == game.Config) return featureFlags;
            builtFrom = game.Config;
            return featureFlags = new(game.Config, game.FeatureFlags, this);
        }
    }

    public Platform DevicePlatform => DeviceProfile.Platform;
    public string EnvironmentName => AppConfig.EndPointName;
    public string CountryCode => "GB";
}
