/*
 * Checks requirements on the current time, the age of the profile and the length of an absence.
 * Each handle compares a value derived from the game's clock with the requirement, and marks the
 * context as failed if the comparison doesn't hold. Only the absence check follows the context's
 * TimeToUse.
 */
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
        // Moves the limit instead of computing an age: a profile created on day 3 with a duration
        // of 7 days gives day 10, with which the current time is compared.
        var due = playerData.ProfileCreationTime + requirement.durationSinceProfileCreation;
        if (!ComparisonUtils.Compare(requirement.comparer, time.Timestamp, due)) context.MarkFailed(requirement);
    }
}

/// <summary>How long the player was away; or will have been, at the moment that is asked about, if they leave now.</summary>
sealed class RequireTimeSinceLastLoginHandle(KestrineTime time, IMorvicPlayerData playerData) : AbstractRequirementItemHandleT<RequireTimeSinceLastLogin>
{
    protected override void ProcessRequirement(RequirementContext context, RequireTimeSinceLastLogin requirement)
    {
        // With TimeToUse five hours ahead, this is five hours, and the previous session plays no
        // part.
        var away = context.TimeToUse is { } later ? later - time.Timestamp : time.Timestamp - playerData.PreviousSessionLastSavedTime;
        if (!ComparisonUtils.Compare(requirement.comparison, away, requirement.timeSinceLogin)) context.MarkFailed(requirement);
    }
}
