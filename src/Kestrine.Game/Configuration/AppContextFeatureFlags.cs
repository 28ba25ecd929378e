namespace Kestrine.Game.Configuration;

/// <summary>The features of this device, also before there is a session.</summary>
public sealed class AppContextFeatureFlags : IDeviceFilterInfoProvider
{
    public AppContextFeatureFlags(GameConfig config) => FeatureFlags = new(config.Config, config.FeatureFlags, this);

    public FeatureFlags FeatureFlags { get; }

    public Platform DevicePlatform => DeviceProfile.Platform;
    public string EnvironmentName => AppConfig.EndPointName;
    public string CountryCode => "GB";
}
