namespace Kestrine.Rules.Ads;

/// <summary>Records that the player has seen the offer to watch an ad for more points from the last song.</summary>
sealed class UpdateEventTotaliserVideoAds_MorvicAuditCmd(UserVideoAds userVideoAds) : AuditCommand<UpdateEventTotaliserVideoAds_MorvicAudit>
{
    public override MorvicResult Execute(UpdateEventTotaliserVideoAds_MorvicAudit audit)
    {
        userVideoAds.Cmd_ResetTotaliserEventBoosterOffered();
        return MorvicResult.SuccessfulResult;
    }
}
