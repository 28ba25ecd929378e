using System.Globalization;

namespace Quillon.Hosting.Performance;

/// <summary>What the system tells of its first core. What it doesn't tell is 0, or empty.</summary>
public static class HostProcessor
{
    const string Folder = "/sys/devices/system/cpu/cpu0/cpufreq/", FactsPath = "/proc/cpuinfo";

    static readonly Lazy<(string Name, int Megahertz)> Facts = new(ReadFacts);

    /// <summary>In kHz, as it runs right now.</summary>
    public static int CurrentKilohertz => ReadNumber(Folder + "scaling_cur_freq");
    public static int MaxKilohertz => ReadNumber(Folder + "cpuinfo_max_freq");

    /// <summary>How fast it is said to be, also where its clock can't be followed.</summary>
    public static int Megahertz => Facts.Value.Megahertz;
    public static string Name => Facts.Value.Name;

    static (string Name, int Megahertz) ReadFacts()
    {
        var lines = ReadText(FactsPath).Split('\n');
        var clock = double.TryParse(Find("cpu MHz"), CultureInfo.InvariantCulture, out var megahertz) ? (int)megahertz : 0;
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
