using System.Runtime.CompilerServices;

/// <summary>
/// Runs all tests in UTC. The game's day depends on the device's time zone, but the results of tests must not depend on it.
/// </summary>
static class UtcTimeZone
{
    [ModuleInitializer]
    internal static void ForceUtc()
    {
        // Processes that tests start inherit this variable.
        Environment.SetEnvironmentVariable("TZ", "UTC");
        TimeZoneInfo.ClearCachedData();
    }
}
