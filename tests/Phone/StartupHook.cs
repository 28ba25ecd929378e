using System.Globalization;
using Kestrine.Phone;

/// <summary>
/// Simulates a phone for the unchanged game: the runtime calls this class before the program starts. The phone's store and music service
/// are provided by the test server.
/// </summary>
static class StartupHook
{
    public static void Initialize()
    {
        // Every .NET program that inherits the environment calls this, but only those with this variable get a phone.
        if (Environment.GetEnvironmentVariable("KESTRINE_PHONE") is not { Length: > 0 } port) return;
        var webPort = int.Parse(port, CultureInfo.InvariantCulture);
        Store.Offer(webPort);
        Facts.Offer();
        _ = new Kestrine.Tests.MusicKitDouble(webPort);
    }
}
