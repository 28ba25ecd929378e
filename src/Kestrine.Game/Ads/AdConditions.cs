/*
 * Decides whether conditions about video ads hold, by comparing the wanted values with the feature
 * flag, the active ad profile, the game's rules and the ad controller. The first handle gives a
 * plain yes or no. The second looks for the first mismatch and marks the requirement as failed
 * with that reason; a null reason means that it is met.
 */
namespace Kestrine.Game.Ads;

// Tests the configuration's conditions about ads. The rules decide where ads are allowed, and the ad library reports whether an ad is
// ready.

sealed class RequireVideoAdsInitialisationHandle(FeatureFlags featureFlags, VideoAdController videoAdController)
    : PredicateHandle<RequireVideoAdsInitialisation>
{
    /// <summary>
    /// Only the opposite consent type is refused: a silent initialisation rules out ConsentPopup,
    /// and one that isn't silent rules out NoConsentPopup. Other values pass in both cases.
    /// </summary>
    protected override bool IsMet(RequireVideoAdsInitialisation item) =>
        featureFlags.VideoAdsEnabled && videoAdController.NeedsInitialising
        && item.trackingConsent != (videoAdController.InitialisationWillBeSilent
            ? VideoAdsConsentRequirementType.ConsentPopup : VideoAdsConsentRequirementType.NoConsentPopup);
}

sealed class RequireVideoAdsHandle(
    FeatureFlags featureFlags, UserVideoAds ads, Requirements requirements, VideoAdController videoAdController)
    : AbstractRequirementItemHandleT<RequireVideoAds>
{
    protected override void ProcessRequirement(RequirementContext context, RequireVideoAds requirement)
    {
        if (FindReason(requirement) is { } reason) context.MarkFailed(requirement, reason);
    }

    /// <summary>
    /// Checks run in a fixed order and stop at the first mismatch, so the reason names only that
    /// one.
    /// </summary>
    string? FindReason(RequireVideoAds item)
    {
        if (!ComparisonUtils.Matches(item.videoAdsFeatureEnabled, featureFlags.VideoAdsEnabled)) return "Video Ads Not Enabled";
        if (!ComparisonUtils.Matches(item.videoAdsInitialised, videoAdController.IsInitialised)) return "Video Ads Not Initialised";

        var profile = ads.ActiveVideoAdsProfile;
        // One row for each placement. The rule is a function, so that it is asked only when the
        // loop reaches its row.
        foreach (var (place, wantsEnabled, isEnabled, type, wantsAvailable, isAllowed) in
            ((string, YesNoAny, bool?, VideoAdType?, YesNoAny, Func<bool>)[])
            [
                ("Results", item.resultsAdEnabled, profile?.resultsSettings?.enabled,
                    profile?.resultsSettings?.videoAdType, item.resultsAdAvailableToShow, () => ads.CanShowPostResultsAd),
                ("Start Song", item.startSongAdEnabled, profile?.startSongSettings?.enabled,
                    profile?.startSongSettings?.videoAdType, item.startSongAdAvailableToShow, () => ads.CanShowStartSongAd),
                ("Continue Gameplay", item.continueGameplayAdEnabled, profile?.continueGameplaySettings?.enabled,
                    profile?.continueGameplaySettings?.videoAdType, item.continueGameplayAdAvailableToShow,
                    () => ads.CanShowContinueGameplayAd),
                ("Campaign Box Speedup", item.campaignBoxSpeedupAdEnabled, profile?.boxSpeedupSettings?.enabled,
                    profile?.boxSpeedupSettings?.adType, item.campaignBoxSpeedupAdAvailableToShow, () => ads.CanShowCampaignBoxSpeedupAd),
                ("Song Choice Event", item.songChoiceEventAdEnabled, profile?.songChoiceEventSettings?.enabled,
                    profile?.songChoiceEventSettings?.videoAdType, item.songChoiceEventAdAvailableToShow,
                    () => ads.CanShowSongChoiceEventAd),
            ])
        {
            // Without a profile or settings, the flag is null and counts as not enabled.
            if (!ComparisonUtils.Matches(wantsEnabled, isEnabled == true)) return place + " Not Enabled";
            // An ad is available only if the rules allow it and one of its type is ready. If the
            // profile names no type, the enum's default is asked for.
            if (!ComparisonUtils.Matches(wantsAvailable, isAllowed() && videoAdController.IsAdReady(type ?? default)))
                return place + (isAllowed() ? " Not able to show - Video ad type not ready" : " Not able to show because of profile state");
        }

        // Returns early, so the unlock requirement isn't evaluated when its result doesn't matter.
        if (item.videoAdsUnlockedInGame == YesNoAny.Any) return null;
        // Without a requirement in the profile, the configuration's fallback decides.
        var unlocked = profile?.videoAdsUnlockedRequirement ?? gameConfig.VideoAdsSettings.fallbackVideoAdsUnlockedRequirement;
        return ComparisonUtils.Matches(item.videoAdsUnlockedInGame, requirements.IsRequirementsMet(unlocked))
            ? null : "VideoAds Unlocked doesn't match videoAdsUnlockedInGame";
    }
}
