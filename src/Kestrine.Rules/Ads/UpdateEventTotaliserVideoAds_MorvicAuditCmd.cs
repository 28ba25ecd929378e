namespace Kestrine.Rules.Ads;

/// <summary>The player has seen the offer to raise their last song's points by an ad.</summary>
sealed class UpdateEventTotaliserVideoAds_MorvicAuditCmd(UserVideoAds userVideoAds) : AuditCommand<UpdateEventTotaliserVideoAds_MorvicAudit>
{
    public override MorvicResult Execute(UpdateEventTotaliserVideoAds_MorvicAudit audit)
    {
        userVideoAds.Cmd_ResetTotaliserEventBoosterOffered();
        return MorvicResult.SuccessfulResult;
    }
}
