/*
 * Works out what a showdown offers the player from its template, the saved data, the currency
 * balances and the ad profile. Apart from the cheat, the members only answer questions; they take
 * no payment and give no reward. Where the template has no wheel or the player has no wheel data,
 * most answers fall back to zero, false or the reward passed in. The event's handler uses the
 * ticket currency and the tickets per pull to set the player's balance.
 */
namespace Kestrine.Rules.LiveOps;

// What the player can buy, win or watch in a showdown.
public sealed partial class LiveOpsLeaderboardEvent
{
    [Inject] readonly UserCurrencies currencies = null!;
    [Inject] readonly UserFtueFlags ftueFlags = null!;
    [Inject] readonly TieredGachasSystem tieredGachas = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly CounterIntervalSystem counters = null!;

    public int NumShopPurchases => Data.numShopPurchases;
    public CurrencyAmountTO? BuyAttemptCost => Settings.extraAttemptCost;

    // Songs

    public CurrencyDefinition? BuySongCurrency => Settings.defaultSongCost?.currency ?? currencies.HardCurrencyDefinition;
    /// <summary>Whether the player can still get their first showdown song for free.</summary>
    public bool CanGetSongAsFreeFtueSong() => Settings.ftureFirstFreeSongGivenFlag is { } flag && !ftueFlags.IsFlagSet(flag);
    /// <summary>
    /// The free first song overrides canBuy, but it must still be a regular beatmap.
    /// </summary>
    public bool CanBuySong(LiveOpsLeaderboardEventBeatmapSet set) =>
        set.beatmap.GetBeatmapType() == BeatmapVariantType.Regular && (set.canBuy || CanGetSongAsFreeFtueSong());
    /// <summary>
    /// Asking for the cost doesn't use up the free song, since the flag is only read. A negative
    /// price counts as zero.
    /// </summary>
    public int GetBuySongCost(LiveOpsLeaderboardEventBeatmapSet set) => CanGetSongAsFreeFtueSong() ? 0 : Math.Max(0, set.buyCost);

    // Tickets and the wheel

    public TieredGachaDataTO? GachaData => Data.gachaData;
    public CurrencyAmountTO? TicketCostRequiredPerPull => Template.spinTicketCost;
    /// <summary>
    /// Null when the template has no ticket cost; the handler then leaves the player's balances
    /// alone.
    /// </summary>
    public CurrencyDefinition? TicketCurrency => TicketCostRequiredPerPull?.currency;
    /// <summary>
    /// Without a cost, one ticket buys one pull. At three tickets a pull, seven tickets make two
    /// pulls, and a cost of zero or less makes none. The handler also uses this number as the
    /// minimum for a free first spin.
    /// </summary>
    public int TicketsRequiredPerPull => TicketCostRequiredPerPull?.amount ?? 1;
    public int GachaClaimTicketsLeft => currencies.GetActualValue(TicketCurrency);
    /// <summary>How often the player can spin the wheel.</summary>
    public int PullsLeft => TicketsRequiredPerPull > 0 ? GachaClaimTicketsLeft / TicketsRequiredPerPull : 0;
    public CurrencyDefinition? CurrencyUsedToBuyTickets => currencies.HardCurrencyDefinition;

    /// <summary>
    /// Calculates how many tickets the player still needs for the offered spins, and their price in gems. Tickets that the player already
    /// has lower the price. The result is never less than one ticket.
    /// </summary>
    public void CalculateBuyTicketAmounts(CountAndPrice countAndPrice, out int numTickets, out int gemCost)
    {
        // The cast to long keeps a large product from overflowing. Ten spins at three tickets need
        // 30, so a player with 12 is missing 18.
        var needed = Math.Max(1, (long)countAndPrice.count * TicketsRequiredPerPull);
        var missing = Math.Max(1, needed - GachaClaimTicketsLeft);
        numTickets = (int)Math.Min(missing, int.MaxValue);
        // The price shrinks with the share that is missing: 100 gems for 30 tickets become 100 *
        // 18 / 30 = 60 for 18. Division rounds down, but a priced offer never drops below one gem.
        // A price of zero or less is passed on unchanged.
        gemCost = countAndPrice.price <= 0 ? countAndPrice.price
            : (int)Math.Clamp(countAndPrice.price * missing / needed, 1, int.MaxValue);
    }

    /// <summary>
    /// A position without a reward tier gives no tickets.
    /// </summary>
    public int GetTicketRewardCountForPosition(int position) =>
        Math.Max(0, Template.rewardTiers.GetRewardForPosition(position)?.count ?? 0);

    public int NumUniqueRewardsClaimed => GachaData?.claimedUniqueRewardIndexes.Count ?? 0;
    public int NumAnyRewardsClaimed => GachaData?.totalClaimCount ?? 0;
    public int GetClaimsSinceLastUniqueReward() => GachaData?.claimsSinceLastUniqueReward ?? 0;
    public bool UniqueRewardClaimable(BaseRewardTemplate reward) =>
        Template.gachaRewards is { } rewards && tieredGachas.UniqueRewardClaimable(rewards, GachaData, reward);
    public BaseRewardTemplate FindRewardToShow(BaseRewardTemplate reward) =>
        Template.gachaRewards is { } rewards ? tieredGachas.FindRewardToShow(rewards, reward) : reward;
    public float GetChance(TieredGachaRewardTier tier) =>
        Template.gachaRewards is { } rewards ? tieredGachas.GetChance(rewards, GachaData, tier) : 0;
    /// <summary>
    /// Counts the unique rewards that fail the claim check, for whatever reason, so the result can
    /// be higher than NumUniqueRewardsClaimed.
    /// </summary>
    public int CalculateUniqueClaimedOrUnavailableCount() =>
        Template.gachaRewards?.uniqueTier?.rewards.Count(reward => !UniqueRewardClaimable(reward)) ?? 0;

    public void Cmd_Cheat_SetNextSpinAsGrandPrize()
    {
        if (GachaData is not { } wheel || Template.gachaRewards is not { } rewards) return;
        // If a unique reward is due every 10 spins, the counter becomes 9, one short of that
        // number.
        wheel.claimsSinceLastUniqueReward = rewards.uniqueRewardEveryN - 1;
        Logger.Log("Next spin is grand prize");
    }

    // Video ads

    public bool CanWatchAdForExtraTurn => userVideoAds.ActiveVideoAdsProfile?.liveOpsLeaderboardExtraTurnSettings is { enabled: true } ad
        && requirements.IsRequirementsMet(ad.canShowRequirement)
        && CanShowBasedOnInterval(Data.extraTurnVideoAdCounterState, ad.cooldownSettings);
    /// <summary>
    /// This ad has its own counter, so watching ads for extra turns doesn't use up its limit.
    /// </summary>
    public bool CanWatchAdToBuyPrizeToken =>
        userVideoAds.ActiveVideoAdsProfile?.liveOpsLeaderboardBuyPrizeTokenSettings is { enabled: true } ad
        && requirements.IsRequirementsMet(ad.canShowRequirement)
        && CanShowBasedOnInterval(Data.videoAdForTokenCounterState, ad.cooldownSettings);
    /// <summary>
    /// Without an interval the ad isn't offered. The state is null until the handler has created
    /// the missing records.
    /// </summary>
    public bool CanShowBasedOnInterval(CounterIntervalStateTO? state, CounterIntervalTemplate? interval) =>
        interval != null && counters.CalculateAvailableAtTime(state, interval, time.Timestamp);
}
