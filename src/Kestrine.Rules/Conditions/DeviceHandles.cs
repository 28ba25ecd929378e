namespace Kestrine.Rules.Conditions;

sealed class RequirePlatformHandle(IDeviceFilterInfoProvider device) : AbstractRequirementItemHandleT<RequirePlatform>
{
    protected override void ProcessRequirement(RequirementContext context, RequirePlatform requirement)
    {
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
