using Kestrine.Online.Bridge;
using Quillon.Hosting.Performance.Writers;

namespace Kestrine.Online.Analytics;

/// <summary>Fills in the facts about a device. Unknown ones stay empty or 0, and aren't sent.</summary>
public static class AnalyticsDeviceExtensions
{
    const string AppStoreGoogle = "Google", AppStoreApple = "Apple", AppStoreUnknown = "Unknown";
    const string platformAndroid = "Android", platformiOS = "iOS";

    public static void PopulateDefaults(this AnalyticsDeviceTO device)
    {
        var facts = Engine.Platform.Facts;
        device.app_store = OperatingSystem.IsAndroid() ? AppStoreGoogle
            : OperatingSystem.IsIOS() ? AppStoreApple : AppStoreUnknown;
        device.os = GetPlatform();
        device.os_version = GetOsVersion();
        device.model = facts.Model;
        device.width = Display.Width;
        device.height = Display.Height;
        device.dpi = (int)MathF.Round(Display.Dpi);
        device.timezone = TimeZoneInfo.Local.StandardName;
        device.system_memory = facts.MemoryMegabytes;
        device.graphics_memory = facts.GraphicsMemoryMegabytes;
        device.shader_level = WriterTools.ShaderLevel;
        device.graphics_chipset = facts.GraphicsName;
    }

    public static string GetPlatform() =>
        OperatingSystem.IsAndroid() ? platformAndroid
        : OperatingSystem.IsIOS() ? platformiOS
        : OperatingSystem.IsWindows() ? "Windows"
        : OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    public static string GetOsVersion()
    {
        const string Before = platformiOS + " ";
        var version = PlatformBridge.FindClass("android.os.Build$VERSION").Call<string>("RELEASE") ?? Engine.Platform.Facts.OperatingSystem;
        return version.StartsWith(Before, StringComparison.Ordinal) ? version[Before.Length..] : version;
    }
}
