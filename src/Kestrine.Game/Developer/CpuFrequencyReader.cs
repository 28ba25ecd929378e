using Quillon.Hosting.Performance;

namespace Kestrine.Game.Developer;

/// <summary>
/// Reads the clock rate of a phone's processor. On desktops, the clock rate isn't read: it drops whenever the processor is idle, which says
/// nothing about the game.
/// </summary>
public sealed class CpuFrequencyReader
{
    double lastReadTime = -100, lastReadMaxTime = -100;
    int lastReadValue, lastReadMaxValue;

    public static bool Supported => OperatingSystem.IsAndroid();

    /// <summary>Returns the processor's current clock rate in kHz.</summary>
    public static int GetCurrentHz(int failedValue) =>
        Supported && HostProcessor.CurrentKilohertz is > 0 and var current ? current : failedValue;

    /// <summary>Returns the processor's highest clock rate: in kHz on Android if it is known, otherwise in MHz.</summary>
    public static int GetMaxHz() => Supported && HostProcessor.MaxKilohertz is > 0 and var most ? most : HostProcessor.Megahertz;

    public int ReadWithSecondCache() => Read(ref lastReadTime, ref lastReadValue, static () => GetCurrentHz(0));
    public int GetMaxHzWithSecondCache() => Read(ref lastReadMaxTime, ref lastReadMaxValue, GetMaxHz);

    static int Read(ref double readAt, ref int value, Func<int> read)
    {
        if (Time.Now >= readAt + 1)
        {
            value = read();
            readAt = Time.Now;
        }
        return value;
    }
}
