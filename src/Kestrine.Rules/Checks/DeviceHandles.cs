/*
 * Decides conditions about the device and its settings: platform, feature flags and audio output.
 * Each handle compares one current value with the item, and keeps no state of its own.
 */
using Kestrine.Rules.Audio;

namespace Kestrine.Rules.Checks;

sealed class RequirePlatformHandle(IDeviceFilterInfoProvider device) : PredicateHandle<RequirePlatform>
{
    /// <summary>
    /// NA on the item accepts any device.
    /// </summary>
    protected override bool IsMet(RequirePlatform item) => item.platform == Platform.NA || item.platform == device.DevicePlatform;
}

sealed class RequireFeatureFlagGroupHandle(FeatureFlags featureFlags) : PredicateHandle<RequireFeatureFlagGroup>
{
    protected override bool IsMet(RequireFeatureFlagGroup item) => featureFlags.IsEnabled(item.featureFlagGroup);
}

sealed class RequireFeatureFlagHandle(FeatureFlags featureFlags) : PredicateHandle<RequireFeatureFlag>
{
    /// <summary>
    /// A flag type that isn't listed counts as disabled, so it meets an item with RequireEnabled
    /// false. A new type needs its own line here.
    /// </summary>
    protected override bool IsMet(RequireFeatureFlag item) => item.RequireEnabled == item.FeatureFlagType switch
    {
        RequireFeatureFlagType.TrackSkinsEnabled => featureFlags.TrackSkinsEnabled,
        RequireFeatureFlagType.AutoQueueEnabled => featureFlags.AutoQueueEnabled,
        _ => false,
    };
}

sealed class RequireAudioOutputTypeHandle(MetaAudioInfoDataProvider audio) : PredicateHandle<RequireAudioOutputType>
{
    protected override bool IsMet(RequireAudioOutputType item) => audio.CurrentData.AudioOutput == item.OutputType;
}
