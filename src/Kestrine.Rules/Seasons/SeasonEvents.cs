namespace Kestrine.Rules.Seasons;

/// <param name="UsedGems">The level was bought.</param>
public readonly record struct Season_LeveledUpEvent(
    LiveOpsSeasonTemplate SeasonTemplate, int LevelIndex, bool UsedGems, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);

/// <param name="RewardTemplate">What was given: another reward, when the level's own had nothing left to give.</param>
public readonly record struct Season_LevelRewardClaimedEvent(
    UserSeasons.LevelRewardPointer LevelRewardPointer, Transaction Transaction, LiveOpsSeasonTemplate SeasonTemplate, int LevelIndex,
    BaseRewardTemplate RewardTemplate, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges)
{
    public bool IsPremiumReward => LevelRewardPointer.RewardType == UserSeasons.RewardType.Premium;
}

public readonly record struct Season_SeasonChangedEvent(LiveOpsSeasonTemplate? LastSeason, LiveOpsSeasonTemplate? NewSeason);
public readonly record struct Season_PremiumPassClaimed;
