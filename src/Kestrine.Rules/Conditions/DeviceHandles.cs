/*
 * Checks requirements on the player's device and on feature flags. Each handle compares one
 * requirement with the state at the moment of the call and reports only a mismatch to the context;
 * leaving the context untouched means that the requirement is met.
 */
using Kestrine.Rules.Audio;

namespace Kestrine.Rules.Conditions;

sealed class RequirePlatformHandle(IDeviceFilterInfoProvider device) : AbstractRequirementItemHandleT<RequirePlatform>
{
    protected override void ProcessRequirement(RequirementContext context, RequirePlatform requirement)
    {
        // Platform.NA in the requirement accepts every device, so the device is only compared for
        // a specific platform.
        if (requirement.platform != Platform.NA && requirement.platform != device.DevicePlatform) context.MarkFailed(requirement);
    }
}

sealed class RequireFeatureFlagGroupHandle(FeatureFlags featureFlags) : AbstractRequirementItemHandleT<RequireFeatureFlagGroup>
{
    protected override void ProcessRequirement(RequirementContext context, RequireFeatureFlagGroup requirement)
    {
        if (!featureFlags.IsEnabled(requirement.featureFlagGroup)) context.MarkFailed(requirement);
    }
}

sealed class RequireFeatureFlagHandle(FeatureFlags featureFlags) : AbstractRequirementItemHandleT<RequireFeatureFlag>
{
    protected override void ProcessRequirement(RequirementContext context, RequireFeatureFlag requirement)
    {
        // A type without a case here reads as switched off, so it fails if RequireEnabled is true
        // and passes if it is false.
        var isEnabled = requirement.FeatureFlagType switch
        {
            RequireFeatureFlagType.TrackSkinsEnabled => featureFlags.TrackSkinsEnabled,
            RequireFeatureFlagType.AutoQueueEnabled => featureFlags.AutoQueueEnabled,
            _ => false,
        };
        // The flag has to equal RequireEnabled, so a requirement can also demand that a feature is
        // off.
        if (isEnabled != requirement.RequireEnabled) context.MarkFailed(requirement);
    }
}

sealed class RequireAudioOutputTypeHandle(MetaAudioInfoDataProvider audio) : AbstractRequirementItemHandleT<RequireAudioOutputType>
{
    protected override void ProcessRequirement(RequirementContext context, RequireAudioOutputType requirement)
    {
        if (audio.CurrentData.AudioOutput != requirement.OutputType) context.MarkFailed(requirement);
    }
}
