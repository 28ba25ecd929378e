using Kestrine.Online.Bridge;

namespace Kestrine.Phone;

/// <summary>Simulates what a phone reports about itself: its battery and its advertising id.</summary>
static class Facts
{
    public static void Offer()
    {
        // A level of 64 on a scale of 80 reads as 80 percent.
        Add("com.vantor.player.VantorPlayer", "currentActivity", Make(("registerReceiver", new PlatformListener(static (_, asked) =>
            asked[0] switch { "level" => 64, "scale" => 80, _ => 315 }))));
        Add("android.content.IntentFilter", PlatformBridge.New, Make());
        Add("com.google.android.gms.ads.identifier.AdvertisingIdClient", "getAdvertisingIdInfo",
            Make(("getId", "00000000-0000-4000-8000-000000000001"), ("isLimitAdTrackingEnabled", true)));
    }

    static void Add(string name, string method, object answer) => PlatformBridge.Add(name, Make((method, answer)));

    /// <summary>
    /// For a method that isn't listed, Find returns a default tuple, so the answer is null.
    /// </summary>
    static PlatformListener Make(params (string Method, object Answer)[] answers) =>
        new((method, _) => Array.Find(answers, one => one.Method == method).Answer);
}
