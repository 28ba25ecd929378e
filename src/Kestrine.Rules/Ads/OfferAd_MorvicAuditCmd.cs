namespace Kestrine.Rules.Ads;

/// <summary>The player was offered an ad, whether they want it or not.</summary>
sealed class OfferAd_MorvicAuditCmd(UserVideoAds userVideoAds) : AuditCommand<OfferAd_MorvicAudit>
{
    public override MorvicResult Execute(OfferAd_MorvicAudit audit)
    {
        userVideoAds.Cmd_IncrementAdsOffered();
        return MorvicResult.SuccessfulResult;
    }
}
