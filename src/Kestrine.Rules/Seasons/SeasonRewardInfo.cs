namespace Kestrine.Rules.Seasons;

/// <summary>What a season has to give, sorted for those who show it.</summary>
public sealed class SeasonRewardInfo
{
    public SeasonRewardInfo(LiveOpsSeasonTemplate? season, LiveOpsSeasonLevel[] levels, int? firstBonusLevel,
        IEnumerable<BaseRewardTemplate>? extraRewards = null)
    {
        var regularLevels = firstBonusLevel - 1 ?? levels.Length;
        for (var i = 0; i < levels.Length; i++)
        {
            levels[i].GetAllRewards(i < regularLevels ? allRewards : bonusRewards);
            if (i < regularLevels && levels[i].premiumReward is { } premium) premiumRewards.Add(premium);
        }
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

    /// <summary>Of the regular levels.</summary>
    public List<BaseRewardTemplate> allRewards { get; } = [];
    public List<BaseRewardTemplate> premiumRewards { get; } = [];
    public List<BaseRewardTemplate> bonusRewards { get; } = [];
    public BeatmapUsageData premiumBeatmapsRewarded { get; } = new();
    public List<EmojiTemplate> emojisRewarded { get; } = [];
    public List<CallingCardTemplate> callingCardsRewarded { get; } = [];
    public List<RewardTemplateWrapper> allCollatedRewards { get; } = [];
    public List<RewardTemplateWrapper> premiumCollatedRewards { get; } = [];
}
