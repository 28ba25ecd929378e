using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Kestrine.Game.App;

/// <summary>
/// The server's time, as this device counts it. It goes on while the machine sleeps, and doesn't change if the device's clock is set to
/// another time.
/// </summary>
public static partial class VantorEngineServerTime
{
    static DateTime dateAtStartup;

    /// <summary>Whether the server's time simply follows the device's clock.</summary>
    public static bool UseOldImplementation { get; private set; }

    public static DateTime GetDeviceUtcTime() =>
        Time.IsUtcSet ? Time.UtcNow
        : UseOldImplementation ? DateTime.UtcNow
        : dateAtStartup + SinceBoot;

    public static IServerTime Create()
    {
        dateAtStartup = DateTime.UtcNow - SinceBoot;
        return new BasicServerTime(GetDeviceUtcTime);
    }

    /// <summary>Chooses the implementation by the configuration's feature flag. The time that the server has sent is kept.</summary>
    public static void Refresh(FeatureFlagsConfig? flags)
    {
        var useOld = flags is { UseVantorBasedServerTime: false };
        if (useOld == UseOldImplementation) return;
        var known = ServerTime.Instance.serverTimeMsOffset;
        var before = DateUtils.DateTimeToUnixMs(GetDeviceUtcTime());
        UseOldImplementation = useOld;
        if (known != 0) ServerTime.Instance.SetCurrentTime(before + known);
    }

    /// <summary>
    /// The time since the machine was started, including the time that it slept. The engine's own clock stops during sleep, so boxes would
    /// open late the next morning.
    /// </summary>
    static TimeSpan SinceBoot
    {
        get
        {
            const int LinuxBootTime = 7, MacMonotonic = 6;
            if (OperatingSystem.IsWindows()) return TimeSpan.FromMilliseconds(GetTickCount64());
            var clock = OperatingSystem.IsMacOS() ? MacMonotonic : LinuxBootTime;
            if (GetTime(clock, out var time) != 0) return Stopwatch.GetElapsedTime(0);
            return TimeSpan.FromSeconds(time.Seconds) + TimeSpan.FromMicroseconds(time.Nanoseconds / 1000);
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
