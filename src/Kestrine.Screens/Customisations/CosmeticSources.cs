using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Rules.LiveOps;

namespace Kestrine.Screens.Customisations;

/// <summary>Where something to wear can be had.</summary>
public sealed class CosmeticSources(
    ShopSystem shopSystem, CosmeticRewardsSystem cosmeticRewards, UserSeasons userSeasons, LiveOpsEventSchedules liveOpsEventSchedules,
    KestrineTime time)
{
    /// <summary>What surely gives it comes before what may give it.</summary>
    public LegacyShopItem? FindOffer(TesselItem cosmetic)
    {
        var offers = shopSystem.GetCurrentShopItems().FindAll(static item => item.WithinMaxPurchases());
        return offers.Find(item => GetRewards(item).Any(reward => Gives(reward, cosmetic)))
            ?? offers.Find(item => GetRewards(item).Any(reward => MayGive(reward, cosmetic)));
    }

    /// <summary>What is open now comes before a season that has yet to begin. Null when nothing is known to have it.</summary>
    public string? Describe(TesselItem cosmetic)
    {
        if (FindOffer(cosmetic) is { } offer) return DescribeOffer(offer, cosmetic);
        var now = time.Timestamp;
        var season = userSeasons.Seasons.Where(season => season.endTime > now && FindLevel(season, cosmetic) >= 0)
            .MinBy(static season => season.startTime);
        if (season?.startTime <= now) return DescribeLevel(season, cosmetic);
        if (liveOpsEventSchedules.CalculateGamesAtTime(now).Exists(run => IsOnWheel(run.Game, cosmetic)))
            return Lang.Tran("cosmetic-on-wheel");
        if (season == null) return null;
        var left = TimeElement.GenerateTextForTimeSpan(season.startTime - now).ToString();
        return $"{DescribeLevel(season, cosmetic)}\n{TamberLang.GetTranslator("cosmetic-season-begins").Bind("time", left)}";
    }

    string DescribeOffer(LegacyShopItem offer, TesselItem cosmetic)
    {
        var where = GetRewards(offer).Any(reward => Gives(reward, cosmetic)) ? Lang.Tran("cosmetic-in-shop")
            : TamberLang.GetTranslator("cosmetic-in-shop-surprise").Bind("offer", offer.GetTemplate()?.TitleLoc).ToString();
        return offer.GetPurchasable()?.GetCost() is { currency: { } currency } cost
            ? $"{where}\n<sprite={currency.SpriteIndex}> {Lang.Number(cost.amount)}" : where;
    }

    static string DescribeLevel(LiveOpsSeasonTemplate season, TesselItem cosmetic)
    {
        var index = FindLevel(season, cosmetic);
        return TamberLang.GetTranslator(Gives(season.levels[index].freeReward, cosmetic) ? "cosmetic-in-season" : "cosmetic-in-season-pass")
            .Bind("season", season.nameLoc).Bind("level", index + 1).ToString();
    }

    static int FindLevel(LiveOpsSeasonTemplate season, TesselItem cosmetic) =>
        Array.FindIndex(season.levels, level => Gives(level.freeReward, cosmetic) || Gives(level.premiumReward, cosmetic));

    static bool IsOnWheel(BaseLiveOpsEventTemplate game, TesselItem cosmetic) =>
        game is LiveOpsLeaderboardEventTemplate { gachaRewards.uniqueTier.rewards: { } prizes }
            && Array.Exists(prizes, prize => Gives(prize, cosmetic));

    static IEnumerable<BaseRewardTemplate> GetRewards(LegacyShopItem offer) => offer.GetPurchasable()?.GetRewards()?.Rewards ?? [];

    bool MayGive(BaseRewardTemplate reward, TesselItem cosmetic) =>
        reward is CosmeticGachaBoxRewardTemplate surprise && cosmeticRewards.MayGive(surprise, cosmetic);

    static bool Gives(BaseRewardTemplate? reward, TesselItem cosmetic) => cosmetic == reward switch
    {
        TrackSkinRewardTemplate skin => skin.trackSkin,
        ProfileIconRewardTemplate icon => icon.profileIcon,
        CallingCardRewardTemplate card => card.callingCard,
        EmojiRewardTemplate emoji => emoji.emoji,
        _ => (TesselItem?)null,
    };
}
