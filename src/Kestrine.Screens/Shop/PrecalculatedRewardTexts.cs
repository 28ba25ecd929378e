/*
 * Turns the precalculated rewards of a shop item into plain text, one block per reward, worded by
 * the reward's runtime type.
 */
namespace Kestrine.Screens.Shop;

/// <summary>Lists the rewards of an offer that are determined before it is bought. For developers.</summary>
static class PrecalculatedRewardTexts
{
    /// <summary>
    /// Without precalculated rewards, whether null or empty, only the heading is returned.
    /// </summary>
    public static string DescribePrecalculatedRewards(this LegacyShopItem item) =>
        "PreCalculated rewards:\n\n"
        + string.Concat(item.GetPrecalculatedRewards()?.Rewards.Select(static reward => Describe(reward) + "\n\n") ?? []);

    /// <summary>
    /// Arms are tried from the top, so each pattern that needs a filled property stands before the
    /// bare type, which then catches only null. For example, 50 of a currency with the id "gems"
    /// gives "CurrencyRewardTO: 50x gems".
    /// </summary>
    static string Describe(BaseRewardTO reward) => reward switch
    {
        BeatmapRewardTO { Beatmap: { } beatmap } => $"BeatmapRewardTO: {beatmap.id}",
        BeatmapRewardTO => "beatmapReward.Beatmap is null!",
        CurrencyRewardTO { Currency: { } money } => $"CurrencyRewardTO: {money.amount}x {money.currency?.id}",
        CurrencyRewardTO => "currencyReward.Currency is null!",
        GachaBoxRewardTO { GachaBox: { } box } => "GachaBoxRewardTO: "
            + "\n -> beatmapPool: " + List("   * ", box.beatmapSelection?.beatmapPool)
            + "\n\n -> beatmaps (rewarded to player): " + List("   * ", box.beatmapSelection?.beatmaps),
        GachaBoxRewardTO => "gachaReward.GachaBox is null!",
        FeaturedSongRewardTO { BeatmapSelection: { } songs } => "FeaturedSongRewardTO: " + List(" * ", songs.beatmaps),
        FeaturedSongRewardTO => "featuredSongReward.BeatmapSelection is null!",
        _ => reward.GetType().Name,
    };

    /// <summary>
    /// Each entry begins with its own line break, so a null or empty list adds nothing after the
    /// caller's label.
    /// </summary>
    static string List(string mark, List<BeatmapTemplate>? beatmaps) =>
        string.Concat(beatmaps?.Select(beatmap => $"\n{mark}{beatmap.idLabel}") ?? []);
}
