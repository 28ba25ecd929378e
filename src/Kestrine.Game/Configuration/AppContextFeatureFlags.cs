namespace Kestrine.Game.Configuration;

/// <summary>The features of this device, also before there is a session.</summary>
public sealed class AppContextFeatureFlags : IDeviceFilterInfoProvider
{
    public AppContextFeatureFlags(GameConfig config) => FeatureFlags = new(config.Config, config.FeatureFlags, this);

    public FeatureFlags FeatureFlags { get; }

    /// <summary>The desktop plays in a phone's world, or filters would close features.</summary>
    public Platform DevicePlatform => Platform.ANDROID;
    public string EnvironmentName => AppConfig.EndPointName;
    public string CountryCode => "GB";
}
