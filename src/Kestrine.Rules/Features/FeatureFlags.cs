namespace Kestrine.Rules.Features;

/// <summary>The features that this device has. Each flag is evaluated once, and then cached.</summary>
public sealed partial class FeatureFlags(
    Config config, FeatureFlagsConfig featureFlagsConfig, IDeviceFilterInfoProvider deviceFilterInfoProvider)
{
    // The result for each list of filters. A new configuration brings new lists, so its flags are evaluated again.
    readonly Dictionary<object, bool> featureFlagByRef = new(ReferenceEqualityComparer.Instance);

    public bool IsEnabled(FeatureFlagGroup? group) => group != null && IsEnabled(group.matches);

    public bool IsEnabled(IReadOnlyList<DeviceFilter> filters)
    {
        if (featureFlagByRef.TryGetValue(filters, out var enabled)) return enabled;
        return featureFlagByRef[filters] = deviceFilterInfoProvider.MatchesAnyFilter(filters);
    }

    public void ClearCache() => featureFlagByRef.Clear();
}
