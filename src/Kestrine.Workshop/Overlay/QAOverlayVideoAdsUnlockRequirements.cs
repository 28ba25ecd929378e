/*
 * Rebuilds a list of places where an ad can be offered, with the settings, requirement and current
 * answer for each. Setup creates the column, and Refresh clears and refills it from the active ad
 * profile, the user's ad data and the running live events. Each place goes through Add, which
 * gives all of them the same layout. Daily gems need several checks in a fixed order, so
 * FindDailyGems makes them and returns a reason with its answer.
 */
using Kestrine.Game.Ads;
using Kestrine.Rules.Features;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Shop;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows for each kind of ad whether it can be offered now, and why.</summary>
public sealed class QAOverlayVideoAdsUnlockRequirements : QAOverlayElement
{
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly UserAdTotaliser userAdTotaliser = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly HardGates hardGates = null!;
    [Inject] readonly UserDebugData userDebugData = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly VideoAdController videoAdController = null!;
    [Inject] readonly LumoraVideoAdController lumoraVideoAdController = null!;
    [Inject] readonly VideoAdShowHelper videoAdShowHelper = null!;

    ToolList list = null!;

    protected override void Setup(ToolList controls)
    {
        // The title is added outside the column, so clearing the column in Refresh leaves it in
        // place.
        controls.Status("Places for ads");
        list = controls.Column();
    }

    protected override void Refresh()
    {
        list.Clear();
        // The profile can be null. Each place then reads its settings as null, which Add shows as
        // not enabled and without a requirement.
        var profile = userVideoAds.ActiveVideoAdsProfile;
        list.Status($"Video Ad Profile: {profile?.id}");
        // The fallback requirement from the game config applies both when there is no profile and
        // when the profile sets no requirement of its own.
        var unlocked = profile?.videoAdsUnlockedRequirement ?? gameConfig.VideoAdsSettings.fallbackVideoAdsUnlockedRequirement;
        // No profile setting switches ads as a whole, so the heading is fixed to enabled. The
        // answer needs three things at once: the requirement, the feature flag and an initialised
        // ad controller.
        Add("Ads Unlocked (General)", true, unlocked,
            requirements.IsRequirementsMet(unlocked) && featureFlags.VideoAdsEnabled && videoAdController.IsInitialised,
            flag: featureFlags.VideoAdsEnabled);
        var (canShowGems, whyNoGems) = FindDailyGems(profile?.shopSettings);
        Add("Shop (Daily Gems)", profile?.shopSettings?.enabled, profile?.shopSettings?.canShowRequirement, canShowGems, whyNoGems);
        // Any state other than these two counts as not showable. The state is passed as the
        // reason, so it appears only in that case.
        var bonusCards = userVideoAds.Data.BonusCardsState;
        Add("Bonus Cards", profile?.bonusCardSettings?.enabled, profile?.bonusCardSettings?.canShowRequirement,
            bonusCards is BonusCardsRewardState.Active or BonusCardsRewardState.Collectable, $"State: {bonusCards}");
        Add("Hard Gate (Watch Ad to Play Song)", profile?.hardGateSettings?.enabled, profile?.hardGateSettings?.canShowRequirement,
            hardGates.CanWatchAdToUnblockNow());
        Add("Ad Before Song", profile?.startSongSettings?.enabled, profile?.startSongSettings?.canShowRequirement,
            userVideoAds.CanShowStartSongAd);
        Add("Pre/Post Results", profile?.resultsSettings?.enabled, profile?.resultsSettings?.canShowRequirement,
            userVideoAds.CanShowPostResultsAd);
        Add("Campaign Box Speedup", profile?.boxSpeedupSettings?.enabled, profile?.boxSpeedupSettings?.canShowRequirement,
            userVideoAds.CanShowCampaignBoxSpeedupAd);
        Add("Continue Gameplay", profile?.continueGameplaySettings?.enabled, profile?.continueGameplaySettings?.canShowRequirement,
            userVideoAds.CanShowContinueGameplayAd);

        // Without an event the null check stops before the helper is called, and the reason
        // explains the false. With an event the reason is empty, so a false then stands alone.
        var showdown = userLiveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>();
        var noShowdown = showdown == null ? "No leaderboard event running." : "";
        Add("Liveops Leaderboard Event Extra Turn", profile?.liveOpsLeaderboardExtraTurnSettings?.enabled,
            profile?.liveOpsLeaderboardExtraTurnSettings?.canShowRequirement,
            showdown != null && videoAdShowHelper.ReadyToWatchAdForSongLeaderboardEventExtraTurn(showdown), noShowdown);
        Add("Liveops Leaderboard Event Prize Token", profile?.liveOpsLeaderboardBuyPrizeTokenSettings?.enabled,
            profile?.liveOpsLeaderboardBuyPrizeTokenSettings?.canShowRequirement,
            showdown != null && videoAdShowHelper.ReadyToWatchAdForSongLeaderboardEventBuyToken(showdown), noShowdown);
        Add("Daily Shuffle Extra Try", profile?.songChoiceEventSettings?.enabled, profile?.songChoiceEventSettings?.canShowRequirement,
            userVideoAds.CanShowSongChoiceEventAd);
        Add("Ad Totaliser", profile?.AdTotaliserSettings?.enabled, profile?.AdTotaliserSettings?.canShowRequirement,
            userAdTotaliser.ShouldShowAdTotaliser(), flag: featureFlags.AdTotaliserEnabled);

        var tour = userLiveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>();
        var noTour = tour == null ? "No totaliser event running." : "";
        // Without an event both counts fall back to 0, but the check for null below comes first,
        // so that 0 is never used to decide whether an ad can be shown.
        var points = tour?.NumPointBoostAdsShownSinceSongRefresh ?? 0;
        var swaps = tour?.NumSongSwapAdsShownSinceSongRefresh ?? 0;
        var settings = profile?.liveOpsTotaliserEventSettings;
        Add("Event Totaliser - Bonus Points", settings?.enabled, settings?.requirement,
            tour != null && userVideoAds.TotaliserEventCanBoostByVideoAd(points), noTour, featureFlags.LiveOpsTotaliserEvent,
            tour == null ? "" : $"Watched this refresh: {points}/{settings?.numBonusPointAdsPerSongRefresh}");
        Add("Event Totaliser - Song Swap", settings?.enabled, settings?.requirement, tour?.CanShowSongSwapAd == true, noTour,
            featureFlags.LiveOpsTotaliserEvent,
            tour == null ? "" : $"Watched this refresh: {swaps}/{settings?.numSongSwapAdsPerSongRefresh}");
    }

    /// <summary>
    /// Writes one place: a heading, its requirement, then the optional flag, the answer and an
    /// optional extra line. The answer isn't combined with isEnabled or the flag, so a place can
    /// read "Not Enabled" and still show true below, which tells the two causes apart.
    /// </summary>
    void Add(
        string place, bool? isEnabled, RequirementTemplate? requirement, bool canShow, string whyNot = "", bool? flag = null,
        string more = "")
    {
        // A null setting is shown like false, because only true counts as enabled.
        list.Say($"{place} - {(isEnabled == true ? "Enabled" : "Not Enabled")}", isEnabled == true);
        list.SayRequirement(requirements, requirement);
        if (flag is { } isOn) list.SayFlag("Feature Flag Enabled", isOn);
        // The reason is added only to a false answer that has one, for example "Can Show: false
        // (On cooldown.)".
        list.SayFlag("Can Show", canShow, canShow || whyNot == "" ? "" : $" ({whyNot})");
        if (more != "") list.Status("      " + more);
    }

    /// <summary>Whether an ad for free gems can be offered. It gives the daily gems a second time on the same day.</summary>
    (bool CanShow, string WhyNot) FindDailyGems(VideoAdsShopSettings? settings)
    {
        var gems = gameConfig.ShopSettings.FreeGemsPurchasble;
        // Uses the last shop item that sells the free gems. If the settings, the gems or such an
        // item are missing, the answer is false without a reason.
        if (settings == null || gems == null
            || shopSystem.GetCurrentShopItems().FindLast(item => item.GetTemplate()?.PurchasableTemplate == gems)
                is not { ItemTO: { } item })
            return (false, "");
        // Time skipped with the debug cheat counts as waiting. With a cooldown of 60 minutes, a
        // purchase 10 minutes ago and a skip of 50, passed is 60 and the cooldown is over, as only
        // a smaller value fails.
        var passed = morvicTime.ExecutionTimestamp - item.LastPurchaseTime + userDebugData.GetDebugCheatSkipTimespan();
        if (passed < settings.freeGemAdCooldown) return (false, "On cooldown.");
        // The first purchase is the ordinary free one and the second is the one for an ad, so only
        // a count of exactly 1 can lead to an offer. It still depends on the session and on an
        // available ad, and gives no reason if either fails.
        return item.TimesPurchased switch
        {
            0 => (false, "Collect free gems first."),
            1 => (userVideoAds.IsAllowedToCollectFreeGemsThisSession && lumoraVideoAdController.IsAdAvailableForDailyGems, ""),
            _ => (false, "Gem Ad already watched today."),
        };
    }
}
