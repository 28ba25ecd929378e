namespace Kestrine.Workshop.SongList;

/// <summary>Describes an imaginary device, for tools that check which content such a device would get.</summary>
public sealed class TestDeviceFilterInfoProvider : IDeviceFilterInfoProvider
{
    public Platform DevicePlatform => Platform.IOS;
    public string EnvironmentName => AppConfig.EndPointName;
    public string CountryCode => "GB";
}
