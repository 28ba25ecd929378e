using System.Runtime.CompilerServices;

/// <summary>Shared by all tests: the game's day is the player's, and no test should end otherwise in Tokyo than in Lima.</summary>
static class Greenwich
{
    [ModuleInitializer]
    internal static void Move()
    {
        // Also for the processes that tests start.
        Environment.SetEnvironmentVariable("TZ", "UTC");
        TimeZoneInfo.ClearCachedData();
    }
}
