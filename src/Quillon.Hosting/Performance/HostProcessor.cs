using System.Globalization;

namespace Quillon.Hosting.Performance;

/// <summary>The clock of the first core, in kHz. 0 where the system doesn't tell.</summary>
public static class HostProcessor
{
    const string Folder = "/sys/devices/system/cpu/cpu0/cpufreq/";

    public static int CurrentKilohertz => Read(Folder + "scaling_cur_freq");
    public static int MaxKilohertz => Read(Folder + "cpuinfo_max_freq");

    static int Read(string path)
    {
        try
        {
            return File.Exists(path) && int.TryParse(File.ReadAllText(path), CultureInfo.InvariantCulture, out var value) ? value : 0;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return 0; }
    }
}
