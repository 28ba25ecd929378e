namespace Kestrine.Game.Alone;

// What a desktop without a server doesn't have: accounts, ads, and the music services of phones.

sealed class NotHereHandle<T> : PredicateHandle<T> where T : RequirementItem
{
    protected override bool IsMet(T item) => false;
}

/// <summary>Nobody can sign in, so nobody has.</summary>
sealed class RequireHyidLoginHandle : PredicateHandle<RequireHyidLogin>
{
    protected override bool IsMet(RequireHyidLogin item) => !item.requireFeatureEnabled && !item.requiresLoggedIn;
}

/// <summary>The rules know where ads would be allowed; there are none to show.</summary>
sealed class RequireVideoAdsHandle(FeatureFlags featureFlags, UserVideoAds ads, Requirements requirements)
    : AbstractRequirementItemHandleT<RequireVideoAds>
{
    protected override void ProcessRequirement(RequirementContext context, RequireVideoAds requirement)
    {
        if (FindReason(requirement) is { } reason) context.MarkFailed(requirement, reason);
    }

    string? FindReason(RequireVideoAds item)
    {
        if (!ComparisonUtils.Matches(item.videoAdsFeatureEnabled, featureFlags.VideoAdsEnabled)) return "Video Ads Not Enabled";
        if (!ComparisonUtils.Matches(item.videoAdsInitialised, false)) return "Video Ads Not Initialised";
        var profile = ads.ActiveVideoAdsProfile;
        foreach (var (place, wantsEnabled, isEnabled, wantsAvailable, isAllowed) in ((string, YesNoAny, bool?, YesNoAny, Func<bool>)[])
            [
                ("Results", item.resultsAdEnabled, profile?.resultsSettings?.enabled,
                    item.resultsAdAvailableToShow, () => ads.CanShowPostResultsAd),
                ("Start Song", item.startSongAdEnabled, profile?.startSongSettings?.enabled,
                    item.startSongAdAvailableToShow, () => ads.CanShowStartSongAd),
                ("Continue Gameplay", item.continueGameplayAdEnabled, profile?.continueGameplaySettings?.enabled,
                    item.continueGameplayAdAvailableToShow, () => ads.CanShowContinueGameplayAd),
                ("Campaign Box Speedup", item.campaignBoxSpeedupAdEnabled, profile?.boxSpeedupSettings?.enabled,
                    item.campaignBoxSpeedupAdAvailableToShow, () => ads.CanShowCampaignBoxSpeedupAd),
                ("Song Choice Event", item.songChoiceEventAdEnabled, profile?.songChoiceEventSettings?.enabled,
                    item.songChoiceEventAdAvailableToShow, () => ads.CanShowSongChoiceEventAd),
            ])
        {
            if (!ComparisonUtils.Matches(wantsEnabled, isEnabled == true)) return place + " Not Enabled";
            if (!ComparisonUtils.Matches(wantsAvailable, false))
                return place + (isAllowed() ? " Not able to show - Video ad type not ready" : " Not able to show because of profile state");
        }
        if (item.videoAdsUnlockedInGame == YesNoAny.Any) return null;
        var unlocked = profile?.videoAdsUnlockedRequirement ?? gameConfig.VideoAdsSettings.fallbackVideoAdsUnlockedRequirement;
        return ComparisonUtils.Matches(item.videoAdsUnlockedInGame, requirements.IsRequirementsMet(unlocked))
            ? null : "VideoAds Unlocked doesn't match videoAdsUnlockedInGame";
    }
}
