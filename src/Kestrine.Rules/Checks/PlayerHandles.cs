/*
 * Decides conditions about the player: tutorial progress, name, country, the advertisement they
 * came from, purchases, ads watched, live events and seasons. Most handles only answer yes or no
 * in IsMet. Those built on AbstractRequirementItemHandleT mark the context as failed themselves,
 * so that they can add a text with the reason. The handles only read player data, and Any or None
 * on an item generally means that the criterion is skipped.
 */
namespace Kestrine.Rules.Checks;

sealed class RequireFtueFlagHandle(UserFtueFlags ftueFlags) : PredicateHandle<RequireFtueFlag>
{
    protected override bool IsMet(RequireFtueFlag item) => ftueFlags.IsFlagSet(item.Flag) == item.Value;
}

sealed class RequireFtueCounterHandle(UserFtueCounters ftueCounters) : PredicateHandle<RequireFtueCounter>
{
    protected override bool IsMet(RequireFtueCounter item) =>
        ComparisonUtils.Compare(item.ValueComparer, ftueCounters.GetCount(item.Counter), item.Value);
}

sealed class RequireUsernameSetHandle(UserBasicInfo basicInfo) : PredicateHandle<RequireUsernameSet>
{
    /// <summary>
    /// Compares "is empty" with "must be set", which have to differ. An empty name gives true, so
    /// it passes only if needsToBeSet is false.
    /// </summary>
    protected override bool IsMet(RequireUsernameSet item) => string.IsNullOrEmpty(basicInfo.Name) != item.needsToBeSet;
}

sealed class RequireCountryTierHandle(CountryTierSystem countryTiers) : AbstractRequirementItemHandleT<RequireCountryTier>
{
    protected override void ProcessRequirement(RequirementContext context, RequireCountryTier requirement)
    {
        // One matching tier is enough, and an empty list accepts all countries.
        if (requirement.tiers.Length > 0 && !requirement.tiers.Any(countryTiers.IsInCountryTier))
            context.MarkFailed(requirement, "Not in required Country Tier");
    }
}

/// <summary>
/// Checks which advertisement the player came from: the names of its campaign, creative and ad set must contain the required words.
/// </summary>
sealed class RequireAttributionHandle(UserAttributionProfile attribution) : AbstractRequirementItemHandleT<RequireAttribution>
{
    protected override void ProcessRequirement(RequirementContext context, RequireAttribution requirement)
    {
        // Stops at the first name that lacks its words, so the text gives one reason even if
        // several are missing.
        var missing = GetMissing("Campaign", attribution.Campaign, requirement.campaignContainsString)
            ?? GetMissing("Creative", attribution.Creative, requirement.creativeContainsString)
            ?? GetMissing("AdSet", attribution.AdSet, requirement.adSetContainsString);
        if (missing != null) context.MarkFailed(requirement, missing);
    }

    /// <summary>
    /// Returns null if the words are found, and otherwise the text for the failure. Case is
    /// ignored, so "Rock" contains "rock". A missing value counts as not containing the words.
    /// </summary>
    static string? GetMissing(string name, string? value, string wanted) =>
        wanted == "" || value?.Contains(wanted, StringComparison.OrdinalIgnoreCase) == true ? null : $"{name} does not contain {wanted}";
}

sealed class RequireCurrencyHandle(UserCurrencies userCurrencies) : PredicateHandle<RequireCurrency>
{
    protected override bool IsMet(RequireCurrency item) =>
        ComparisonUtils.Compare(item.comparer, userCurrencies.GetActualValue(item.currency), item.value);
}

sealed class RequireIAPHandle(Profile profile, UserIAPs userIAPs, KestrineTime time) : PredicateHandle<RequireIAP>
{
    protected override bool IsMet(RequireIAP item)
    {
        if (!ComparisonUtils.Matches(item.hasMadePurchase, profile.HasMadeAnyInAppPurchase)) return false;
        // The time window applies only if a purchase is required, and a window of zero or less
        // accepts a purchase of any age. With a window of 7 days, the last purchase must be at
        // most 7 days old.
        return item.hasMadePurchase != YesNoAny.Yes || item.purchaseWithinDateTime <= TimeSpan.Zero
            || userIAPs.Data.LastPurchaseTime >= time.Timestamp - item.purchaseWithinDateTime;
    }
}

/// <summary>Checks the price that the player has paid most often.</summary>
public sealed class RequireModeSpendHandle(MyProfileTO profileTO) : PredicateHandle<RequireModeSpend>
{
    /// <summary>
    /// Without an operator or a price to compare with, the condition is met. CalculateMode rounds
    /// prices before grouping them, so 499.2 and 499.4 count as the same price. Purchases of 199,
    /// 499 and 199 give 199, while 199 and 499 are equally frequent and give 499. A player without
    /// purchases has 0.
    /// </summary>
    protected override bool IsMet(RequireModeSpend item) =>
        item.modeSpendComparer == ComparisonOperator.None || item.modeSpend is not { } sku
        || ComparisonUtils.Compare(item.modeSpendComparer, CalculateMode(profileTO.recentIAPs), sku.usdReportingCents);

    /// <summary>The most frequent price; if several are equally frequent, the highest.</summary>
    public static int CalculateMode(IEnumerable<PurchasedProductTO> products) => products
        .GroupBy(product => MorvicMath.RoundToInt((float)product.usdTierPrice))
        .OrderByDescending(prices => prices.Count()).ThenByDescending(prices => prices.Key).FirstOrDefault()?.Key ?? 0;
}

sealed class RequireNumberOfAdsWatchedHandle(UserVideoAds videoAds) : PredicateHandle<RequireNumberOfAdsWatched>
{
    protected override bool IsMet(RequireNumberOfAdsWatched item)
    {
        // With the filter on, any type other than Interstitial counts rewarded ads.
        var count = !item.useVideoAdTypeFilter ? videoAds.NumberOfAdsWatchedTotal
            : item.videoAdType == VideoAdType.Interstitial ? videoAds.NumberOfInterstitialAdsWatchedTotal
            : videoAds.NumberOfRewardedAdsWatchedTotal;
        return ComparisonUtils.Compare(item.comparer, count, item.targetValue);
    }
}

sealed class RequireNumberOfAdsWatchedAverageHandle(UserVideoAds videoAds) : PredicateHandle<RequireNumberOfAdsWatchedAverage>
{
    /// <summary>
    /// Averages are fractions, so two that should be equal can differ slightly. This is the margin
    /// given to the comparison.
    /// </summary>
    const float Tolerance = 0.00001f;

    /// <summary>
    /// Compares one period's average with another's if the item has a second period, and otherwise
    /// with a fixed value. That makes it possible to ask whether a player watches more ads than
    /// before.
    /// </summary>
    protected override bool IsMet(RequireNumberOfAdsWatchedAverage item) =>
        ComparisonUtils.Compare(item.comparer, GetAverage(item.averageOverPeriod),
        item.averageOverPeriodComparisonTarget is { } other ? GetAverage(other) : item.value, Tolerance);

    /// <summary>
    /// Whole days only: a duration of 36 hours becomes 1 day. Without a period the average is 0.
    /// </summary>
    float GetAverage(AverageOverPeriodTO? period) => period == null ? 0
        : videoAds.GetAverageNumberOfAdsWatchedOverPeriod(
            (int)period.averageDuration.TotalDays, period.dayOffset, period.averageType);
}

sealed class RequireEventTotaliserVideoAdsHandle(UserVideoAds videoAds) : AbstractRequirementItemHandleT<RequireEventTotaliserVideoAds>
{
    protected override void ProcessRequirement(RequirementContext context, RequireEventTotaliserVideoAds requirement)
    {
        if (requirement.boosterAdOffered == YesNoAny.No && videoAds.TotaliserEventBoosterVideoAdOffered())
            context.MarkFailed(requirement, "Event booster has been offered");
    }
}

public sealed class RequireLiveOpsEventHandle(UserLiveOpsEvents liveOpsEvents, FeatureFlags featureFlags)
    : PredicateHandle<RequireLiveOpsEvent>
{
    /// <summary>
    /// One event that can still be played is enough for progress. Without events the answer is No,
    /// so an item that asks for No is met.
    /// </summary>
    protected override bool IsMet(RequireLiveOpsEvent item) =>
        ComparisonUtils.Matches(item.hasAnyEvent, liveOpsEvents.ActiveEvents.Count > 0)
        && ComparisonUtils.Matches(item.featureEnabled, featureFlags.LiveOpsEventsEnabled)
        && ComparisonUtils.Matches(item.canProgress, liveOpsEvents.ActiveEvents.Any(CanProgress));

    public static bool CanProgress(IBaseLiveOpsEvent liveOpsEvent) => liveOpsEvent.CanPlayMore();
}

sealed class RequireSeasonStateHandle(UserSeasons userSeasons, UserLocalisedCampaigns localisedCampaigns, FeatureFlags featureFlags)
    : PredicateHandle<RequireSeasonState>
{
    /// <summary>
    /// Goes through the general checks first, then the season available now, and finally the
    /// details of the player's active season. All must hold.
    /// </summary>
    protected override bool IsMet(RequireSeasonState item)
    {
        if (!ComparisonUtils.Matches(item.featureEnabled, featureFlags.SeasonsEnabled)
            || !ComparisonUtils.Matches(item.seasonActive, userSeasons.HasActiveSeason))
            return false;
        // The season depends on the campaign, so this check fails without a campaign.
        if (item.seasonAvailable != YesNoAny.Any
            && !(localisedCampaigns.HasCurrentCampaign()
                && ComparisonUtils.Matches(item.seasonAvailable, userSeasons.FindSeasonNow() != null))) return false;

        // Time left and level say something only about an active season, so asking for either
        // fails without one. Total points aren't part of this and are compared in any case.
        var asksForActiveSeason = item.timeLeftComparison != ComparisonOperator.None
            || item.levelIndexComparison != ComparisonOperator.None;
        // Whether the season should change is worked out only if the item asks for it.
        return (item.activeSeasonShouldChangeNow == YesNoAny.Any
            || ComparisonUtils.Matches(item.activeSeasonShouldChangeNow, userSeasons.ShouldChangeSeasonNow()))
            && ComparisonUtils.Matches(item.premiumPassActive, userSeasons.PremiumPassActive)
            && (userSeasons.HasActiveSeason || !asksForActiveSeason)
            && ComparisonUtils.Compare(item.timeLeftComparison, userSeasons.ActiveSeasonTimeLeft, item.timeLeft)
            && ComparisonUtils.Compare(item.levelIndexComparison, userSeasons.LevelIndex, item.levelIndex)
            && ComparisonUtils.Compare(item.totalPointsComparison, userSeasons.SeasonPoints, item.totalPoints);
    }
}
