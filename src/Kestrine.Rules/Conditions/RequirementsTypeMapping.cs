namespace Kestrine.Rules.Conditions;

/// <summary>Who decides on which kind of requirement.</summary>
public static class RequirementsTypeMapping
{
    public static readonly IReadOnlyDictionary<Type, Type> Handlers = new Dictionary<Type, Type>
    {
        [typeof(RequireAllOf)] = typeof(RequireAllOfHandle),
        [typeof(RequireAnyOf)] = typeof(RequireAnyOfHandle),
        [typeof(RequireCurrentTime)] = typeof(RequireCurrentTimeHandle),
        [typeof(RequireTimeSinceProfileCreated)] = typeof(RequireTimeSinceProfileCreatedHandle),
        [typeof(RequireTimeSinceLastLogin)] = typeof(RequireTimeSinceLastLoginHandle),
        [typeof(RequirePlatform)] = typeof(RequirePlatformHandle),
        [typeof(RequireFeatureFlagGroup)] = typeof(RequireFeatureFlagGroupHandle),
        [typeof(RequireFeatureFlag)] = typeof(RequireFeatureFlagHandle),
        [typeof(RequireAudioOutputType)] = typeof(RequireAudioOutputTypeHandle),
        [typeof(SharedRequirement)] = typeof(SharedRequirementHandle),
    };
}
