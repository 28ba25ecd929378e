/*
 * Sorts a season's rewards once, in the constructor, and keeps the results in lists. It first
 * splits the levels into regular and bonus ones, then derives the emojis, calling cards, beatmaps
 * and collated rewards from the lists filled so far. Rewards of bonus levels go to bonusRewards
 * and are left out of those derived lists.
 */
namespace Kestrine.Rules.Seasons;

/// <summary>All rewards of a season, sorted for the screens that show them.</summary>
public sealed class SeasonRewardInfo
{
    public SeasonRewardInfo(LiveOpsSeasonTemplate? season, LiveOpsSeasonLevel[] levels, int? firstBonusLevel,
        IEnumerable<BaseRewardTemplate>? extraRewards = null)
    {
        // firstBonusLevel counts from 1: with 31, the 30 levels at indexes 0 to 29 are regular.
        // With null, the subtraction gives null too, and all levels are regular.
        var regularLevels = firstBonusLevel - 1 ?? levels.Length;
        for (var i = 0; i < levels.Length; i++)
        {
            levels[i].GetAllRewards(i < regularLevels ? allRewards : bonusRewards);
            if (i < regularLevels && levels[i].premiumReward is { } premium) premiumRewards.Add(premium);
        }

        // Added before the loop below, so the extra rewards also count for emojis, calling cards
        // and collated rewards, but not as premium.
        allRewards.AddRange(extraRewards ?? []);
        foreach (var reward in allRewards)
        {
            reward.GetEmojiRewarded(emojisRewarded);
            reward.GetCallingCardRewarded(callingCardsRewarded);
            reward.AddToWrappers(allCollatedRewards, collate: true);
        }

        foreach (var beatmap in season?.beatmaps ?? []) premiumBeatmapsRewarded.AddBeatmap(beatmap);
        foreach (var reward in premiumRewards)
        {
            reward.GetBeatmapRewards(premiumBeatmapsRewarded);
            reward.AddToWrappers(premiumCollatedRewards, collate: true);
        }
    }

    /// <summary>The free and premium rewards of the regular levels, and the extra rewards.</summary>
    public List<BaseRewardTemplate> allRewards { get; } = [];
    public List<BaseRewardTemplate> premiumRewards { get; } = [];
    public List<BaseRewardTemplate> bonusRewards { get; } = [];
    public BeatmapUsageData premiumBeatmapsRewarded { get; } = new();
    public List<EmojiTemplate> emojisRewarded { get; } = [];
    public List<CallingCardTemplate> callingCardsRewarded { get; } = [];
    public List<RewardTemplateWrapper> allCollatedRewards { get; } = [];
    public List<RewardTemplateWrapper> premiumCollatedRewards { get; } = [];
}
