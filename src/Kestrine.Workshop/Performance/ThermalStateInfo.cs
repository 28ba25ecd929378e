using System.Globalization;

namespace Kestrine.Workshop.Performance;

public enum ThermalState { Unknown = 0, Fair = 1, Good = 2, Serious = 3, Critical = 4 }

/// <summary>How warm the device is, by its own limits. Only Linux tells, and a virtual machine doesn't.</summary>
public static class ThermalStateInfo
{
    const string Sensors = "/sys/class/thermal";
    /// <summary>In thousandths of a degree: this close to a limit it is no longer cool.</summary>
    const int Warm = 10_000;

    /// <summary>Of the sensor that is worst off.</summary>
    public static ThermalState GetThermalState(string sensors = Sensors)
    {
        if (!Directory.Exists(sensors)) return ThermalState.Unknown;
        // By these options a folder that is kept from us is as good as empty.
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
            // From "passive" on the processor is slowed down, from the others on the system may stop. A fan isn't worth a word.
            if (limit == "active" || ReadNumber(Path.Combine(folder, $"trip_point_{i}_temp")) is not (> 0 and var at)) continue;
            if (temperature >= at && limit != "passive") return ThermalState.Critical;
            if (temperature >= at) state = ThermalState.Serious;
            else if (state != ThermalState.Serious)
                state = temperature >= at - Warm || state == ThermalState.Fair ? ThermalState.Fair : ThermalState.Good;
        }
        return state;
    }

    static int? ReadNumber(string path) => int.TryParse(Read(path), CultureInfo.InvariantCulture, out var value) ? value : null;

    /// <summary>A sensor that sleeps refuses to answer.</summary>
    static string? Read(string path)
    {
        try { return File.Exists(path) ? File.ReadAllText(path).Trim() : null; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return null; }
    }
}
