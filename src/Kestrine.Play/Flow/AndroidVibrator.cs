using Kestrine.Online.Bridge;

namespace Kestrine.Play.Flow;

/// <summary>
/// Controls a phone's vibration motor through the game's plugin. After the plugin's first failure, it isn't called again.
/// </summary>
public sealed class AndroidVibrator : IVibrator
{
    /// <summary>The plugin's class that controls the motor, and its class that describes the motor.</summary>
    public const string ClassName = "com.vavevavozodu.vibrate.QLVibrate", FactsClassName = "vav.odozizedozez.vibrate.QLVibrate";
    const string Channel = "Haptics";

    IPlatformObject? plugin;

    AndroidVibrator(IPlatformObject plugin)
    {
        this.plugin = plugin;
        Logger.LogCh(Channel, "Vibrate init");
        try { HasAmplitudeControl = PlatformBridge.FindClass(FactsClassName).Call<bool>("hasAmplitudeControl"); }
        catch (Exception e) { Logger.WarnCh(Channel, "vibrate init failed with", e.Message); }
        Logger.LogCh(Channel, "Vibrate ready. hasAmplitude:", HasAmplitudeControl);
    }

    public bool HasAmplitudeControl { get; }

    /// <summary>Returns null if the game has no plugin for vibration.</summary>
    public static AndroidVibrator? Create() => PlatformBridge.FindClass(ClassName) is { } plugin ? new(plugin) : null;

    public void CreateOneShot(int milliseconds, int amplitude) => Call("vibrate", (long)milliseconds, amplitude);
    public void Stop() => Call("stop");

    void Call(string method, params object?[] arguments)
    {
        try { plugin?.Call(method, arguments); }
        catch (Exception e)
        {
            Logger.WarnCh(Channel, $"Failed to find {method}()", e.Message);
            // A plugin without "stop" can still vibrate.
            if (method == "vibrate") plugin = null;
        }
    }
}
