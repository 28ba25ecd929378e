/*
 * Totals currency and unlimited play and gathers songs from stored rewards. Amounts and durations
 * go down into bundles and add up what they find at each level. The song queries share Collect,
 * which turns to the first bundle it meets and returns that bundle's songs alone; they differ in
 * which songs they read from a box. Several single-reward overloads wrap the reward in an array of
 * one, so that it follows the rules for lists.
 */
namespace Kestrine.Rules.Rewards;

/// <summary>Queries for stored rewards. The rewards inside bundles are included.</summary>
public static class BaseRewardTOExtensions
{
    /// <summary>
    /// Looks at the list's own entries and doesn't open bundles, so it can return null where
    /// GetCurrencyAmount finds an amount. Without a definition, the first reward that has a
    /// Currency matches.
    /// </summary>
    public static CurrencyRewardTO? GetCurrencyReward(
        this IEnumerable<BaseRewardTO?>? rewards, CurrencyDefinition? currencyDefinition = null) =>
        rewards?.OfType<CurrencyRewardTO>().FirstOrDefault(reward =>
            reward.Currency != null && (currencyDefinition == null || reward.Currency.currency_id == currencyDefinition.id));

    /// <summary>
    /// A reward of 50 beside a bundle with 30 and 20 of the same currency gives 100. A null list
    /// gives 0, and so does a null entry through the overload below.
    /// </summary>
    public static int GetCurrencyAmount(this IEnumerable<BaseRewardTO?>? rewards, CurrencyDefinition? currencyDefinition) =>
        rewards?.Sum(reward => reward.GetCurrencyAmount(currencyDefinition)) ?? 0;

    /// <summary>
    /// A null definition matches no currency and gives 0, whereas GetCurrencyReward takes null as
    /// any currency. Bundles go back through the list overload, so nested ones are counted too.
    /// </summary>
    public static int GetCurrencyAmount(this BaseRewardTO? reward, CurrencyDefinition? currencyDefinition) => reward switch
    {
        CurrencyRewardTO { Currency: { } currency } when currencyDefinition != null && currency.currency_id == currencyDefinition.id =>
            currency.amount,
        LiveOpsBundleRewardTO bundle => bundle.rewards.GetCurrencyAmount(currencyDefinition),
        _ => 0,
    };

    /// <summary>
    /// Uses Aggregate because LINQ's Sum has no overload for TimeSpan. A null list gives zero.
    /// </summary>
    public static TimeSpan GetUnlimitedPlayDuration(this IEnumerable<BaseRewardTO?>? rewards) =>
        rewards?.Aggregate(TimeSpan.Zero, (sum, reward) => sum + reward.GetUnlimitedPlayDuration()) ?? default;

    /// <summary>
    /// Both kinds of pass count: a hard gate pass of 30 minutes and a bundle with one hour of
    /// unlimited play total 90 minutes.
    /// </summary>
    public static TimeSpan GetUnlimitedPlayDuration(this BaseRewardTO? reward) => reward switch
    {
        BasicTemplateRewardTO { rewardTemplate: HardGatePassRewardTemplate pass } => pass.duration,
        LiveOpsBundleRewardTO bundle => bundle.rewards.GetUnlimitedPlayDuration(),
        UnlimitedPlayRewardTO pass => pass.unlimitedPlayTime,
        _ => default,
    };

    // If the list contains a bundle, these methods ignore songs outside it.

    /// <summary>The songs that the rewards give.</summary>
    public static BeatmapUsageData GetBeatmapRewards(
        this IEnumerable<BaseRewardTO?> baseRewards, BeatmapUsageData? beatmapUsageData = null) =>
        Collect(baseRewards, beatmapUsageData, box => box.beatmapSelection?.beatmaps);

    /// <summary>Returns all songs that were available when the songs of the rewards were drawn.</summary>
    public static BeatmapUsageData GetBeatmapRewardPool(
        this IEnumerable<BaseRewardTO?> baseRewards, BeatmapUsageData? beatmapUsageData = null) =>
        Collect(baseRewards, beatmapUsageData, box => box.beatmapSelection?.beatmapPool);

    /// <summary>Returns all songs that the boxes in the rewards could contain, including songs that the player already owns.</summary>
    public static BeatmapUsageData GetFullBeatmapPool(
        this IEnumerable<BaseRewardTO?> baseRewards, GachaBoxSystem gachaBoxSystem, BeatmapUsageData? beatmapUsageData = null) =>
        Collect(baseRewards, beatmapUsageData, gachaBoxSystem.CalculateFullBeatmapPool);

    /// <summary>Whether the player chooses among the songs instead of getting them all.</summary>
    public static bool GetBeatmapsAreOptions(this IEnumerable<BaseRewardTO?> baseRewards)
    {
        foreach (var reward in baseRewards)
        {
            // The first bundle's answer is final, so entries after it aren't looked at.
            if (reward is LiveOpsBundleRewardTO bundle) return bundle.rewards.GetBeatmapsAreOptions();
            if (reward is GachaBoxRewardTO { GachaBox.beatmapSelection.beatmapsAreOptions: true }) return true;
        }
        return false;
    }

    // For a single reward

    public static CurrencyRewardTO? GetCurrencyReward(this BaseRewardTO? reward, CurrencyDefinition? currencyDefinition = null) =>
        new[] { reward }.GetCurrencyReward(currencyDefinition);

    /// <summary>
    /// A null reward becomes a list with one null entry, which matches no case in Collect, so no
    /// songs are added.
    /// </summary>
    public static BeatmapUsageData GetBeatmapRewards(this BaseRewardTO? reward, BeatmapUsageData? beatmapUsageData = null) =>
        new[] { reward }.GetBeatmapRewards(beatmapUsageData);

    public static BeatmapUsageData GetBeatmapRewardPool(this BaseRewardTO? reward, BeatmapUsageData? beatmapUsageData = null) =>
        new[] { reward }.GetBeatmapRewardPool(beatmapUsageData);

    public static BeatmapUsageData GetFullBeatmapPool(
        this BaseRewardTO? reward, GachaBoxSystem gachaBoxSystem, BeatmapUsageData? beatmapUsageData = null) =>
        new[] { reward }.GetFullBeatmapPool(gachaBoxSystem, beatmapUsageData);

    public static bool GetBeatmapsAreOptions(this BaseRewardTO? reward) => new[] { reward }.GetBeatmapsAreOptions();

    /// <summary>
    /// Callers should use the returned collection, since with a bundle it is not the one they
    /// passed in.
    /// </summary>
    static BeatmapUsageData Collect(
        IEnumerable<BaseRewardTO?> rewards, BeatmapUsageData? songs, Func<GachaBoxTO, IEnumerable<BeatmapTemplate>?> getSongs)
    {
        songs ??= new();
        foreach (var reward in rewards)
        {
            // Passing null starts a fresh collection, which keeps songs added before the bundle
            // out of the result: song A, a bundle of B and C, then song D gives B and C.
            if (reward is LiveOpsBundleRewardTO bundle) return Collect(bundle.rewards, null, getSongs);
            // Songs given directly are added whatever getSongs reads, so they also appear in both
            // pool queries.
            if (reward is BeatmapRewardTO song) songs.AddBeatmap(song.Beatmap);
            // getSongs may return null, as for a box without a beatmapSelection; that counts as no
            // songs.
            if (reward is GachaBoxRewardTO { GachaBox: { } box })
                foreach (var inBox in getSongs(box) ?? []) songs.AddBeatmap(inBox);
        }
        return songs;
    }
}
