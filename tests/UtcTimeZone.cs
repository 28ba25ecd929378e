using System.Runtime.CompilerServices;

/// <summary>Runs all tests in UTC: the game's day depends on the device's time zone, and the results of tests mustn't.</summary>
static class UtcTimeZone
{
    [ModuleInitializer]
    internal static void ForceUtc()
    {
        // Also for the processes that tests start.
        Environment.SetEnvironmentVariable("TZ", "UTC");
        TimeZoneInfo.ClearCachedData();
    }
}
