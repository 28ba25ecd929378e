namespace Kestrine.Game.Social;

/// <summary>
/// Generates the names and looks of a room's bots. The seed is the time at which the room closes, so that every device shows the same bots,
/// in whatever order it requests them.
/// </summary>
public sealed class BotProfileGen(
    NameGen nameGen, LiveOpsCallingCardsConfig callingCards, LiveOpsProfileIconConfig profileIcons, LiveOpsSeasonConfig seasons,
    FeatureFlags featureFlags, DateTime endTime)
{
    const int MaxRedraws = 5;

    readonly MorvicRandom tempRandom = MorvicRandom.CreateFromDate(endTime), nameRandom = MorvicRandom.CreateFromDate(endTime);
    readonly List<int> prefixIndexesUsed = [], suffixIndexesUsed = [];
    List<CallingCardTemplate>? previousSeasonCallingCards;

    public void PopulatePlayerTO(PlayerTO player, ShowdownBot botTemplate, int botIndex)
    {
        player.name = GetBotName(botIndex);
        tempRandom.SetSeedFromLong(unchecked(endTime.Ticks + botIndex * 369693 + 86172));
        player.totalStars = tempRandom.Range(botTemplate.minStars, botTemplate.maxStars + 1);

        var visuals = player.visuals ??= new(player.Root);
        IReadOnlyList<CallingCardTemplate> cards = FixedNumberUtils.Chance3dp(tempRandom, botTemplate.seasonCallingCardChance3dp)
            ? PreviousSeasonCallingCards : [];
        if (cards.Count == 0) cards = callingCards.CallingCardSettings?.StartingCallingCards ?? [];
        visuals.callingCard = new(player.Root)
        {
            template = cards.Count == 0 ? null : cards[tempRandom.Range(0, cards.Count)],
            seasonLevel = tempRandom.Range(30, 35),
        };

        if (profileIcons.ProfileIconSettings?.startingProfileIcons is { Length: > 0 } icons)
            visuals.profileIcon = icons[tempRandom.Range(0, icons.Length)];
        if (featureFlags.UseFakeBotProfilePictures) player.qlCustomImageKey = "";
    }

    public string GetBotName(int index)
    {
        var maxPrefix = nameGen.GetMaxPrefix();
        var maxSuffix = nameGen.GetMaxSuffix();
        while (prefixIndexesUsed.Count <= index && prefixIndexesUsed.Count < maxPrefix && suffixIndexesUsed.Count < maxSuffix)
        {
            prefixIndexesUsed.Add(DrawUnused(prefixIndexesUsed, maxPrefix));
            suffixIndexesUsed.Add(DrawUnused(suffixIndexesUsed, maxSuffix));
        }
        if (index < prefixIndexesUsed.Count && nameGen.GetPrefixString(prefixIndexesUsed[index]) is { Length: > 0 } prefix
            && nameGen.GetSuffixString(suffixIndexesUsed[index]) is { Length: > 0 } suffix) return prefix + suffix;
        return nameGen.GetName(unchecked(index + (int)(long)DateUtils.ToUnixSecs(endTime)));
    }

    /// <summary>Returns null, since bots have no pictures.</summary>
    public string? GetBotProfileKey(int botIndex) => null;

    /// <summary>Returns a random number that isn't used yet. After a few attempts, a repetition is accepted.</summary>
    int DrawUnused(List<int> used, int max)
    {
        var draw = nameRandom.Range(0, max);
        for (var redraws = 0; redraws < MaxRedraws && used.Contains(draw); redraws++) draw = nameRandom.Range(0, max);
        return draw;
    }

    /// <summary>Calling cards that players could win in earlier seasons.</summary>
    List<CallingCardTemplate> PreviousSeasonCallingCards => previousSeasonCallingCards ??= [.. seasons.Seasons
        .Where(season => season.enabled && season.endTime < endTime)
        .SelectMany(static season => season.levels)
        .SelectMany(static level => new[] { level.premiumReward, level.freeReward })
        .Select(static reward => reward.GetCallingCardRewarded())
        .OfType<CallingCardTemplate>()];
}
