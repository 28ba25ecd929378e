namespace Kestrine.Rules.Ads;

/// <summary>The player has said how old they are, which decides what ads may know of them.</summary>
sealed class SetVideoAdsConsentGiven_MorvicAuditCmd(UserVideoAds userVideoAds) : AuditCommand<SetVideoAdsConsentGiven_MorvicAudit>
{
    public override MorvicResult Execute(SetVideoAdsConsentGiven_MorvicAudit audit)
    {
        if (userVideoAds.AgeProvidedStateType == audit.videoAdsConsentGiven)
            Logger.WarnWithCode("VideoAds", ErrorCodes.VideoAdsSettingAgeConsentThatIsAlreadySet,
                "Setting an age consent value that has already been set in the profile.");
        userVideoAds.Cmd_SetVideoAdsConsentGiven(audit.videoAdsConsentGiven);
        return MorvicResult.SuccessfulResult;
    }
}
