namespace Kestrine.Workshop.SongList;

/// <summary>The same device everywhere, for tools that ask which content one would get.</summary>
public sealed class TestDeviceFilterInfoProvider : IDeviceFilterInfoProvider
{
    public Platform DevicePlatform => Platform.IOS;
    public string EnvironmentName => AppConfig.EndPointName;
    public string CountryCode => "GB";
}
