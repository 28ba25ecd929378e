/*
 * Finds, totals and describes configured rewards by matching on their type. Lookups return the
 * first match in the list, or null. The song, emoji and calling card queries can add to a
 * collection that the caller passes, so that several rewards are gathered in one. GetAmount,
 * GetTypeString and IsValid treat null separately and end in a default case, which a new reward
 * type falls into until it gets a case of its own. GetAmount relies on TryExtractFixedCards for
 * boxes: 25 fixed cards of one kind give 25, other boxes 1.
 */
namespace Kestrine.Rules.Rewards;

/// <summary>Queries for configured rewards.</summary>
public static class BaseRewardTemplateExtensions
{
    /// <summary>
    /// Compares ids, not objects. Without a definition, the first currency reward matches, whatever
    /// its currency.
    /// </summary>
    public static CurrencyRewardTemplate? TryGetCurrencyReward(
        this IEnumerable<BaseRewardTemplate?>? rewards, CurrencyDefinition? currencyDefinition = null) =>
        rewards?.OfType<CurrencyRewardTemplate>().FirstOrDefault(
            reward => currencyDefinition == null || reward.Currency_id == currencyDefinition.id);

    /// <summary>Returns the first currency reward, skipping the ignored ones.</summary>
    public static CurrencyRewardTemplate? TryGetCurrencyRewardWithIgnores(
        this BaseRewardTemplate?[]? rewards, BaseRewardTemplate? optionalRewardToIgnore, CurrencyDefinition? optionalCurrencyDefinition) =>
        rewards?.OfType<CurrencyRewardTemplate>().FirstOrDefault(
            reward => reward != optionalRewardToIgnore && reward.Currency?.id != optionalCurrencyDefinition?.id);

    /// <summary>
    /// OfType drops null entries along with other types, so the list may contain gaps.
    /// </summary>
    public static HardGatePassRewardTemplate? TryGetHardGateReward(this BaseRewardTemplate?[]? rewards) =>
        rewards?.OfType<HardGatePassRewardTemplate>().FirstOrDefault();

    /// <summary>
    /// Amounts of 50 and 20 in the currency with a null entry between them give 70, since the
    /// overload below returns 0 for null. A null list gives 0; a total beyond the range of int
    /// makes Sum throw.
    /// </summary>
    public static int GetCurrencyAmount(this IEnumerable<BaseRewardTemplate?>? rewards, CurrencyDefinition? currencyDefinition) =>
        rewards?.Sum(reward => reward.GetCurrencyAmount(currencyDefinition)) ?? 0;

    /// <summary>
    /// A null definition gives 0 here, whereas TryGetCurrencyReward takes it as any currency.
    /// </summary>
    public static int GetCurrencyAmount(this BaseRewardTemplate? reward, CurrencyDefinition? currencyDefinition) =>
        currencyDefinition != null && reward is CurrencyRewardTemplate currency && currency.Currency_id == currencyDefinition.id
            ? currency.Amount : 0;

    /// <summary>
    /// Returns the emoji and also adds it to the list, if one is given. Null is not added, so a
    /// caller can pass the same list for rewards of mixed types; an emoji that occurs twice is
    /// added twice.
    /// </summary>
    public static EmojiTemplate? GetEmojiRewarded(this BaseRewardTemplate? reward, List<EmojiTemplate>? listToAddTo = null)
    {
        var emoji = (reward as EmojiRewardTemplate)?.emoji;
        if (emoji != null) listToAddTo?.Add(emoji);
        return emoji;
    }

    /// <summary>
    /// Works like GetEmojiRewarded: a reward of another type, or one without a card, returns null
    /// and leaves the list as it is.
    /// </summary>
    public static CallingCardTemplate? GetCallingCardRewarded(
        this BaseRewardTemplate? reward, List<CallingCardTemplate>? listToAddTo = null)
    {
        var card = (reward as CallingCardRewardTemplate)?.callingCard;
        if (card != null) listToAddTo?.Add(card);
        return card;
    }

    public static BeatmapUsageData GetAllBeatmapRewards(this BaseRewardTemplate?[] baseRewards, BeatmapUsageData? beatmapUsageData = null)
    {
        // Must be created before the loop: GetBeatmapRewards adds to the collection it is given,
        // and with null each call would fill one of its own, whose songs would be lost here.
        beatmapUsageData ??= new();
        foreach (var reward in baseRewards) reward.GetBeatmapRewards(beatmapUsageData);
        return beatmapUsageData;
    }

    /// <summary>The songs that the configuration names. Songs that will be drawn by a rule aren't known yet.</summary>
    public static BeatmapUsageData GetBeatmapRewards(this BaseRewardTemplate? reward, BeatmapUsageData? beatmapUsageData = null)
    {
        beatmapUsageData ??= new();
        if (reward is BeatmapRewardTemplate song) beatmapUsageData.AddBeatmap(song.Beatmap);
        // Other types, and a box without a GachaBox, leave the picker null, so the loop below adds
        // nothing.
        var picker = reward switch
        {
            FeaturedSongRewardTemplate songs => songs.BeatmapPicker, GachaBoxRewardTemplate box => box.GachaBox?.BeatmapPicker, _ => null,
        };
        // Adds the curated songs of all selection groups, without drawing among them.
        foreach (var curated in picker?.SelectionGroups.SelectMany(group => group.CuratedSongs) ?? []) beatmapUsageData.AddBeatmap(curated);
        return beatmapUsageData;
    }

    /// <summary>The number shown beside the reward. For a pass, this is the duration in seconds.</summary>
    public static int GetAmount(this BaseRewardTemplate? reward) => reward switch
    {
        null => 0,
        CurrencyRewardTemplate currency => currency.Amount,
        GachaBoxRewardTemplate box => box.TryExtractFixedCards()?.count ?? 1,
        CardRewardTemplate card => card.amount,
        HardGatePassRewardTemplate pass => (int)pass.duration.TotalSeconds,
        _ => 1,
    };

    /// <summary>Returns the box's cards if it always gives a single kind of cards, otherwise null.</summary>
    public static CardAndCountTO? TryExtractFixedCards(this GachaBoxRewardTemplate gachaBoxRewardTemplate) =>
        gachaBoxRewardTemplate.GachaBox?.DropCards?.fixedCards is [{ card: not null } cards] ? cards : null;

    /// <summary>
    /// Types without a label of their own return their class name, so renaming such a class changes
    /// this string.
    /// </summary>
    public static string GetTypeString(this BaseRewardTemplate? reward) => reward switch
    {
        null => "",
        CurrencyRewardTemplate => "Currency Reward",
        GachaBoxRewardTemplate => "GachaBox Reward",
        CardRewardTemplate => "Card Reward",
        EmojiRewardTemplate => "Emoji Reward",
        CosmeticGachaBoxRewardTemplate => "Cosmetic Reward",
        TrackSkinRewardTemplate => "Track Skin Reward",
        ProfileIconRewardTemplate => "Profile Icon Reward",
        CallingCardRewardTemplate => "Calling Card Reward",
        _ => reward.GetType().Name,
    };

    /// <summary>Whether the reward's content is configured.</summary>
    public static bool IsValid(this BaseRewardTemplate? reward) => reward switch
    {
        null => false,
        CurrencyRewardTemplate currency => currency.Currency != null,
        GachaBoxRewardTemplate box => box.GachaBox != null,
        CardRewardTemplate card => card is { card: not null, amount: > 0 },
        _ => true,
    };
}
