/*
 * Writes the parts of the attribution that the request marks as set, announces them, and then has
 * the ad profile checked against them.
 */
namespace Kestrine.Rules.Ads;

/// <summary>Stores the advertisement through which the player found the game, and chooses their ad profile again.</summary>
sealed class UpdateAttribution_MorvicAuditCmd(
    UserAttributionProfile attribution, VideoAdsProfileSystem videoAdsProfileSystem, IMorvicEventDispatcher events)
    : AuditCommand<UpdateAttribution_MorvicAudit>
{
    public override MorvicResult Execute(UpdateAttribution_MorvicAudit audit)
    {
        // The flag decides, not the value: a null with its flag set is still passed on, and a part
        // without its flag stays as it was.
        if (audit.setCampaign) attribution.Cmd_UpdateCampaign(audit.campaign);
        if (audit.setCreative) attribution.Cmd_UpdateCreative(audit.creative);
        if (audit.setAdset) attribution.Cmd_UpdateAdSet(audit.adset);
        events.Dispatch(new AppAttributionUpdatedEvent(
            audit.setCampaign ? audit.campaign : null,
            audit.setCreative ? audit.creative : null,
            audit.setAdset ? audit.adset : null));
        // Comes after the updates, so that rules which read the attribution see the new values.
        videoAdsProfileSystem.Cmd_UpdateVideoAdsProfileIfNecessary();
        return MorvicResult.SuccessfulResult;
    }
}
