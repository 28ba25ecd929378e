namespace Kestrine.Rules.Ads;

/// <summary>Older versions of the game ask for what an interrupted ad was to give. The session start gives that now.</summary>
sealed class ClaimVideoAdRewardsOnRestart_MorvicAuditCmd : AuditCommand<ClaimVideoAdRewardsOnRestart_MorvicAudit>
{
    public override MorvicResult Execute(ClaimVideoAdRewardsOnRestart_MorvicAudit audit) => MorvicResult.SuccessfulResult;
}
