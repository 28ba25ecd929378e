/*
 * Reads the processor's clock and name from the text files that Linux keeps under /sys and /proc.
 * The name and the nominal clock are read once, on first use, and then kept, while the two
 * kilohertz properties read their file again at each call. A missing or unreadable file becomes an
 * empty text, which in turn becomes 0 or an empty name.
 */
using System.Globalization;

namespace Quillon.Hosting.Performance;

/// <summary>Facts about the first processor core, as the operating system reports them. Unknown facts are 0 or empty.</summary>
public static class HostProcessor
{
    const string Folder = "/sys/devices/system/cpu/cpu0/cpufreq/", FactsPath = "/proc/cpuinfo";

    static readonly Lazy<(string Name, int Megahertz)> Facts = new(ReadFacts);

    public static int CurrentKilohertz => ReadNumber(Folder + "scaling_cur_freq");
    public static int MaxKilohertz => ReadNumber(Folder + "cpuinfo_max_freq");

    /// <summary>The maximum frequency, or the one in /proc/cpuinfo if that is unknown.</summary>
    public static int Megahertz => Facts.Value.Megahertz;
    public static string Name => Facts.Value.Name;

    static (string Name, int Megahertz) ReadFacts()
    {
        var lines = ReadText(FactsPath).Split('\n');
        var clock = double.TryParse(Find("cpu MHz"), CultureInfo.InvariantCulture, out var megahertz) ? (int)megahertz : 0;
        // The file holds kilohertz, so 3600000 becomes 3600. Only if it yields no positive number
        // does the clock from /proc/cpuinfo count.
        return (Find("model name"), MaxKilohertz is > 0 and var most ? most / 1000 : clock);

        string Find(string fact) =>
            Array.Find(lines, line => line.StartsWith(fact, StringComparison.Ordinal))?.Split(':', 2)[^1].Trim() ?? "";
    }

    static int ReadNumber(string path) => int.TryParse(ReadText(path), CultureInfo.InvariantCulture, out var value) ? value : 0;

    static string ReadText(string path)
    {
        try { return File.Exists(path) ? File.ReadAllText(path) : ""; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return ""; }
    }
}
