using System.Globalization;

namespace Kestrine.Workshop.Performance;

public enum ThermalState { Unknown = 0, Fair = 1, Good = 2, Serious = 3, Critical = 4 }

/// <summary>The device's temperature in relation to its own limits. Known only on Linux, but not in virtual machines.</summary>
public static class ThermalStateInfo
{
    const string Sensors = "/sys/class/thermal";
    /// <summary>A sensor counts as warm if it is this close to a limit, in thousandths of a degree.</summary>
    const int Warm = 10_000;

    /// <summary>Returns the worst state of all sensors.</summary>
    public static ThermalState GetThermalState(string sensors = Sensors)
    {
        if (!Directory.Exists(sensors)) return ThermalState.Unknown;
        // These options skip folders that can't be accessed.
        ThermalState[] states = [.. Directory.EnumerateDirectories(sensors, "thermal_zone*", new EnumerationOptions()).Select(ReadSensor)];
        ThermalState[] worstFirst = [ThermalState.Critical, ThermalState.Serious, ThermalState.Fair, ThermalState.Good];
        return Array.Find(worstFirst, state => states.Contains(state));
    }

    static ThermalState ReadSensor(string folder)
    {
        if (ReadNumber(Path.Combine(folder, "temp")) is not { } temperature) return ThermalState.Unknown;
        var state = ThermalState.Unknown;
        for (var i = 0; Read(Path.Combine(folder, $"trip_point_{i}_type")) is { } limit; i++)
        {
            // Above a "passive" limit, the processor is slowed down; above "hot" or "critical", the system may shut down. "active" only
            // starts a fan.
            if (limit == "active" || ReadNumber(Path.Combine(folder, $"trip_point_{i}_temp")) is not (> 0 and var at)) continue;
            if (temperature >= at && limit != "passive") return ThermalState.Critical;
            if (temperature >= at) state = ThermalState.Serious;
            else if (state != ThermalState.Serious)
                state = temperature >= at - Warm || state == ThermalState.Fair ? ThermalState.Fair : ThermalState.Good;
        }
        return state;
    }

    static int? ReadNumber(string path) => int.TryParse(Read(path), CultureInfo.InvariantCulture, out var value) ? value : null;

    /// <summary>Returns the text of a sensor's file. Null if it can't be read, for example because the sensor is sleeping.</summary>
    static string? Read(string path)
    {
        try { return File.Exists(path) ? File.ReadAllText(path).Trim() : null; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return null; }
    }
}
