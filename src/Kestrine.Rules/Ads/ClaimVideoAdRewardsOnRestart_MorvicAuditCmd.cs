namespace Kestrine.Rules.Ads;

/// <summary>
/// Sent by older versions of the game to claim an interrupted ad's reward. Does nothing, since the session's start gives that now.
/// </summary>
sealed class ClaimVideoAdRewardsOnRestart_MorvicAuditCmd : AuditCommand<ClaimVideoAdRewardsOnRestart_MorvicAudit>
{
    public override MorvicResult Execute(ClaimVideoAdRewardsOnRestart_MorvicAudit audit) => MorvicResult.SuccessfulResult;
}
