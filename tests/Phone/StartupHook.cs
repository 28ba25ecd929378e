using System.Globalization;
using Kestrine.Phone;

/// <summary>
/// Makes a phone of this machine for a game that knows nothing of it: the runtime runs this before the program. Its store and its music
/// service are the test server's.
/// </summary>
static class StartupHook
{
    public static void Initialize()
    {
        // The startup hook runs in every .NET program that inherits the environment, but only those with this variable get a phone.
        if (Environment.GetEnvironmentVariable("KESTRINE_PHONE") is not { Length: > 0 } port) return;
        var webPort = int.Parse(port, CultureInfo.InvariantCulture);
        Store.Offer(webPort);
        Facts.Offer();
        _ = new Kestrine.Tests.MusicKitDouble(webPort);
    }
}
