using Kestrine.Online.Bridge;

namespace Kestrine.Online.Analytics;

/// <summary>Reads Android's last broadcast about the battery.</summary>
static class AndroidBattery
{
    const int Unknown = -1;

    /// <summary>Returns the battery's level in percent and its temperature in degrees; both are 0 on other systems.</summary>
    public static (float Level, float Temperature) Read()
    {
        if (PlatformBridge.CurrentActivity is not { } activity) return default;

        var batteryLevel = 0f;
        var degrees = 0f;
        try
        {
            var filter = PlatformBridge.Create("android.content.IntentFilter", "android.intent.action.BATTERY_CHANGED");
            var news = activity.Call<IPlatformObject>("registerReceiver", null, filter);
            int Get(string fact) => news?.Call("getIntExtra", fact, Unknown) as int? ?? Unknown;
            var level = Get("level");
            var scale = Get("scale");
            var temperature = Get("temperature");

            if (level != Unknown && scale > 0) batteryLevel = 100f * level / scale;
            // Android counts in tenths of a degree.
            if (temperature != Unknown) degrees = temperature / 10f;
        }
        // Ignored: the values are only for reports.
        catch (Exception) { }
        return (batteryLevel, degrees);
    }
}
