namespace Kestrine.Workshop.SongList;

/// <summary>A fixed device, for tools that check which content a device would get.</summary>
public sealed class TestDeviceFilterInfoProvider : IDeviceFilterInfoProvider
{
    public Platform DevicePlatform => Platform.IOS;
    public string EnvironmentName => AppConfig.EndPointName;
    public string CountryCode => "GB";
}
