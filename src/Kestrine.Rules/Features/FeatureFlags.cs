namespace Kestrine.Rules.Features;

/// <summary>Which features this device has. A decided flag costs one look-up.</summary>
public sealed partial class FeatureFlags(
    Config config, FeatureFlagsConfig featureFlagsConfig, IDeviceFilterInfoProvider deviceFilterInfoProvider)
{
    // By identity: a new configuration brings new lists, and those are decided anew.
    readonly Dictionary<object, bool> featureFlagByRef = new(ReferenceEqualityComparer.Instance);

    public bool IsEnabled(FeatureFlagGroup? group) => group != null && IsEnabled(group.matches);

    public bool IsEnabled(IReadOnlyList<DeviceFilter> filters)
    {
        if (featureFlagByRef.TryGetValue(filters, out var enabled)) return enabled;
        return featureFlagByRef[filters] = deviceFilterInfoProvider.MatchesAnyFilter(filters);
    }

    public void ClearCache() => featureFlagByRef.Clear();
}
