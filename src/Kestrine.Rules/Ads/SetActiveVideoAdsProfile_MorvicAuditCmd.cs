/*
 * Asks VideoAdsProfileSystem which profile the rules give now and stores it only if the request
 * names the same one, so a request can confirm that choice but not make it.
 */
namespace Kestrine.Rules.Ads;

/// <summary>Switches the player to another ad profile. Fails if the rules would choose a different one.</summary>
sealed class SetActiveVideoAdsProfile_MorvicAuditCmd(
    FeatureFlags featureFlags, UserVideoAds userVideoAds, VideoAdsProfileSystem videoAdsProfileSystem, IMorvicEventDispatcher events)
    : AuditCommand<SetActiveVideoAdsProfile_MorvicAudit>
{
    public override MorvicResult Execute(SetActiveVideoAdsProfile_MorvicAudit audit)
    {
        if (!featureFlags.VideoAdsEnabled)
            return MorvicResult.CreateFail(
                ErrorCodes.VideoAdsProfileCantSetWhenNotEnabled, "Error setting video ad profile when video ads not enabled");
        (var expected, var picker) = videoAdsProfileSystem.DetermineVideoAdsProfile();
        // Two nulls match, so a request without a profile succeeds if the rules give none.
        if (expected != audit.profile)
            return MorvicResult.CreateFail(ErrorCodes.VideoAdsProfileNotCorrect,
                $"Error setting video ad profile to {audit.profile?.id ?? "NULL"} server thinks it should be {expected?.id ?? "NULL"}");
        // Must come before the change below: the event reads the old profile from userVideoAds,
        // which would return the new one afterwards.
        events.Dispatch(new VideoAdsProfileUpdatedEvent(userVideoAds.ActiveVideoAdsProfile, expected, picker));
        userVideoAds.Cmd_SetActiveVideoAdsProfile(expected);
        return MorvicResult.SuccessfulResult;
    }
}
