namespace Kestrine.Rules.Features;

/// <summary>The data about a device that filters check.</summary>
public interface IDeviceFilterInfoProvider
{
    Platform DevicePlatform { get; }
    /// <summary>The server environment of this session.</summary>
    string? EnvironmentName { get; }
    string? CountryCode { get; }
}

public static class DeviceFilterExtensions
{
    public static bool MatchesAnyFilter(this IDeviceFilterInfoProvider deviceInfo, IReadOnlyList<DeviceFilter>? filters)
    {
        for (var i = 0; i < filters?.Count; i++)
            if (deviceInfo.MatchesFilter(filters[i])) return true;
        return false;
    }

    public static bool MatchesFilter(this IDeviceFilterInfoProvider deviceInfo, DeviceFilter? filter) =>
        filter != null
        && (filter.enviroments.Count == 0 || MatchesInvertibleString(filter.enviroments, deviceInfo.EnvironmentName))
        && (filter.countries.Count == 0 || MatchesInvertibleString(filter.countries, deviceInfo.CountryCode))
        && (filter.platforms.Count == 0 || filter.platforms.Contains(deviceInfo.DevicePlatform));

    /// <summary>Returns the first text whose filter matches the device. A text without a filter matches every device.</summary>
    public static string? FindMatch(this IDeviceFilterInfoProvider deviceInfo, IReadOnlyList<StringDeviceFilter?>? stringFilters)
    {
        foreach (var candidate in stringFilters ?? [])
            if (candidate != null && (candidate.filter == null || deviceInfo.MatchesFilter(candidate.filter))) return candidate.value;
        return null;
    }

    /// <summary>
    /// Whether the list allows the text. Plain entries allow a text, entries with an exclamation mark deny it. The first entry with the
    /// text decides.
    /// </summary>
    public static bool MatchesInvertibleString(IReadOnlyList<string>? strings, string? searchString)
    {
        if (strings is not { Count: > 0 }) return true;
        if (searchString == null) return false;
        var denies = false;
        for (var i = 0; i < strings.Count; i++)
        {
            if (strings[i].StartsWith('!'))
            {
                if (EqualsShiftedString(strings[i], 1, searchString)) return false;
                denies = true;
            }
            else if (strings[i] == searchString) return true;
        }
        return denies;
    }

    public static bool EqualsShiftedString(string shiftedString, int shiftAmount, string otherString) =>
        shiftedString.AsSpan(shiftAmount).SequenceEqual(otherString);
}
