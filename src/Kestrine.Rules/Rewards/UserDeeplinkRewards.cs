namespace Kestrine.Rules.Rewards;

/// <summary>Rewards that links have promised the player: those to be collected, and those that have been.</summary>
public sealed class UserDeeplinkRewards(MyProfileTO profileTO)
{
    public DeeplinkRewardsTO Data { get; } = profileTO.deepLinkRewards ??= new(profileTO.Root);

    public void OnSessionStarted() { } // empty yet
}
