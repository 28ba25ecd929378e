namespace Kestrine.Rules.Conditions;

sealed class RequireCurrentTimeHandle(KestrineTime time) : AbstractRequirementItemHandleT<RequireCurrentTime>
{
    protected override void ProcessRequirement(RequirementContext context, RequireCurrentTime requirement)
    {
        if (!ComparisonUtils.Compare(requirement.comparison, time.Timestamp, requirement.time)) context.MarkFailed(requirement);
    }
}

/// <summary>How old the player's profile is.</summary>
sealed class RequireTimeSinceProfileCreatedHandle(KestrineTime time, IMorvicPlayerData playerData)
    : AbstractRequirementItemHandleT<RequireTimeSinceProfileCreated>
{
    protected override void ProcessRequirement(RequirementContext context, RequireTimeSinceProfileCreated requirement)
    {
        DateTime due = playerData.ProfileCreationTime + requirement.durationSinceProfileCreation;
        if (!ComparisonUtils.Compare(requirement.comparer, time.Timestamp, due)) context.MarkFailed(requirement);
    }
}
