namespace Kestrine.Rules.Shop;

/// <summary>
/// Calculates when bundles are on sale. The bundles of a group are on sale one after another, again and again; all other bundles have their
/// own dates. At the exact time at which a group changes its bundle, the earlier bundle is still on sale.
/// </summary>
public static class LiveOpsBundleUtils
{
    /// <param name="time">The time to use. If null, the server's time is used.</param>
    public static DateTime GetStartTime(BaseLiveOpsBundleTemplate bundle, LiveOpsBundleConfig? config, KestrineTime? time = null) =>
        GetTurn(bundle, config, time?.Timestamp ?? ServerTime.Now)?.Start ?? bundle.startTime;

    public static DateTime GetEndTime(BaseLiveOpsBundleTemplate bundle, LiveOpsBundleConfig? config, KestrineTime? time = null) =>
        GetTurn(bundle, config, time?.Timestamp ?? ServerTime.Now)?.End ?? bundle.endTime;

    /// <summary>Returns the current bundle of each group, or null for a group without one at this time.</summary>
    public static List<BaseLiveOpsBundleTemplate?> GetCurrentBundlesFromBundleGroup(LiveOpsBundleConfig? config, DateTime time) =>
        [.. GetGroupsInForce(config).Select(group => GetBundleFromBundleGroup(group, time))];

    public static BaseLiveOpsBundleTemplate? GetBundleFromBundleGroup(LiveOpsBundleGroupTemplate? group, DateTime time) =>
        group == null ? null : GetBundleAtTime(group, time, out _)?.bundle;

    /// <summary>Returns the next time at which any group changes its bundle.</summary>
    public static DateTime? GetSoonestBundleGroupChange(LiveOpsBundleConfig? config, DateTime time) => GetGroupsInForce(config).Min(group =>
    {
        GetBundleAtTime(group, time, out var endTime);
        return endTime;
    });

    public static bool IsHighPriorityBundle(BaseLiveOpsBundleTemplate bundle, LiveOpsBundleConfig? config) =>
        FindGroup(bundle, config)?.highPriority == true;

    static BundleByDuration? GetBundleAtTime(LiveOpsBundleGroupTemplate group, DateTime time, out DateTime? endTime)
    {
        var turnEnd = GetRoundStart(group, time);
        foreach (var entry in group.bundles)
        {
            turnEnd += entry.duration;
            if (turnEnd < time) continue;
            endTime = turnEnd;
            return entry;
        }
        endTime = null;
        return null;
    }

    static (DateTime Start, DateTime End)? GetTurn(BaseLiveOpsBundleTemplate bundle, LiveOpsBundleConfig? config, DateTime time)
    {
        if (FindGroup(bundle, config) is not { } group) return null;
        var start = GetRoundStart(group, time);
        foreach (var entry in group.bundles)
        {
            if (entry.bundle == bundle) return (start, start + entry.duration);
            start += entry.duration;
        }
        return null;
    }

    static DateTime GetRoundStart(LiveOpsBundleGroupTemplate group, DateTime time)
    {
        var round = group.bundles.Sum(entry => entry.duration.Ticks);
        if (round <= 0) return group.startTime;
        var (rounds, rest) = Math.DivRem((time - group.startTime).Ticks, round);
        return group.startTime.AddTicks((rest < 0 ? rounds - 1 : rounds) * round);
    }

    /// <summary>Returns the first group that lists the bundle.</summary>
    static LiveOpsBundleGroupTemplate? FindGroup(BaseLiveOpsBundleTemplate bundle, LiveOpsBundleConfig? config) =>
        GetGroupsInForce(config).FirstOrDefault(group => Array.Exists(group.bundles, entry => entry.bundle == bundle));

    static IEnumerable<LiveOpsBundleGroupTemplate> GetGroupsInForce(LiveOpsBundleConfig? config) =>
        config?.settings?.bundleGroupsToUse.Where(group => group != null) ?? [];
}
