namespace Kestrine.Rules.Ads;

/// <summary>Counts an ad that was offered, whether or not the player wants it.</summary>
sealed class OfferAd_MorvicAuditCmd(UserVideoAds userVideoAds) : AuditCommand<OfferAd_MorvicAudit>
{
    public override MorvicResult Execute(OfferAd_MorvicAudit audit)
    {
        userVideoAds.Cmd_IncrementAdsOffered();
        return MorvicResult.SuccessfulResult;
    }
}
