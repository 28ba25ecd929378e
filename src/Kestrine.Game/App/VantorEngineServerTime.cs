using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Kestrine.Game.App;

/// <summary>The server's time as this device counts it from the game's start on: setting the clock moves nothing, sleeping does.</summary>
public static partial class VantorEngineServerTime
{
    static DateTime dateAtStartup;

    /// <summary>Follows the device's clock instead.</summary>
    public static bool UseOldImplementation { get; private set; }

    public static DateTime GetDeviceUtcTime() =>
        Time.IsUtcSet ? Time.UtcNow : UseOldImplementation ? DateTime.UtcNow : dateAtStartup + SinceBoot;

    public static IServerTime Create()
    {
        dateAtStartup = DateTime.UtcNow - SinceBoot;
        return new BasicServerTime(GetDeviceUtcTime);
    }

    /// <summary>Each configuration may choose anew. What the server has told of its time still holds.</summary>
    public static void Refresh(FeatureFlagsConfig? flags)
    {
        var useOld = flags is { UseVantorBasedServerTime: false };
        if (useOld == UseOldImplementation) return;
        var known = ServerTime.Instance.serverTimeMsOffset;
        var before = DateUtils.DateTimeToUnixMs(GetDeviceUtcTime());
        UseOldImplementation = useOld;
        if (known != 0) ServerTime.Instance.SetCurrentTime(before + known);
    }

    /// <summary>The engine's own clock stands still while the machine sleeps, and boxes would open late the next morning.</summary>
    static TimeSpan SinceBoot
    {
        get
        {
            const int LinuxBootTime = 7, MacMonotonic = 6;
            if (OperatingSystem.IsWindows()) return TimeSpan.FromMilliseconds(GetTickCount64());
            return GetTime(OperatingSystem.IsMacOS() ? MacMonotonic : LinuxBootTime, out var time) == 0
                ? TimeSpan.FromSeconds(time.Seconds) + TimeSpan.FromMicroseconds(time.Nanoseconds / 1000)
                : Stopwatch.GetElapsedTime(0);
        }
    }

    struct ClockTime
    {
        public nint Seconds, Nanoseconds;
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int GetTime(int clock, out ClockTime time);

    [LibraryImport("kernel32")]
    private static partial ulong GetTickCount64();
}
