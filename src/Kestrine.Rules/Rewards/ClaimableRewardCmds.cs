namespace Kestrine.Rules.Rewards;

/// <summary>Grants the gifts that the server holds for the player.</summary>
public sealed class ClaimableRewardCmds
{
    public void Cmd_RewardRewards(IReadOnlyList<ClaimableReward?> claimableRewards) { } // empty yet
}
