namespace Kestrine.Rules.Checks;

sealed class RequireCurrentTimeHandle(KestrineTime time) : PredicateHandle<RequireCurrentTime>
{
    protected override bool IsMet(RequireCurrentTime item) => ComparisonUtils.Compare(item.comparison, time.Timestamp, item.time);
}

/// <summary>Checks how old the player's profile is.</summary>
sealed class RequireTimeSinceProfileCreatedHandle(KestrineTime time, IMorvicPlayerData playerData)
    : PredicateHandle<RequireTimeSinceProfileCreated>
{
    protected override bool IsMet(RequireTimeSinceProfileCreated item) =>
        ComparisonUtils.Compare(item.comparer, time.Timestamp, playerData.ProfileCreationTime + item.durationSinceProfileCreation);
}

/// <summary>
/// Checks how long the player was away before this session. If the condition is evaluated for a later time, checks the time from now until
/// then.
/// </summary>
sealed class RequireTimeSinceLastLoginHandle(
    KestrineTime time, IMorvicPlayerData playerData) : AbstractRequirementItemHandleT<RequireTimeSinceLastLogin>
{
    protected override void ProcessRequirement(RequirementContext context, RequireTimeSinceLastLogin requirement)
    {
        var away = context.TimeToUse is { } later ? later - time.Timestamp : time.Timestamp - playerData.PreviousSessionLastSavedTime;
        if (!ComparisonUtils.Compare(requirement.comparison, away, requirement.timeSinceLogin)) context.MarkFailed(requirement);
    }
}
