namespace Kestrine.Rules.Ads;

/// <summary>Stores what the player has stated about their age, which determines what data ads may use.</summary>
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
