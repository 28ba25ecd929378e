namespace Kestrine.Rules.Seasons;

/// <param name="UsedGems">Whether the player has bought the level.</param>
public readonly record struct Season_LeveledUpEvent(
    LiveOpsSeasonTemplate SeasonTemplate, int LevelIndex, bool UsedGems, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);

/// <param name="RewardTemplate">The reward that was given. It differs from the level's reward if that had nothing left to give.</param>
public readonly record struct Season_LevelRewardClaimedEvent(
    UserSeasons.LevelRewardPointer LevelRewardPointer, Transaction Transaction, LiveOpsSeasonTemplate SeasonTemplate, int LevelIndex,
    BaseRewardTemplate RewardTemplate, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges)
{
    public bool IsPremiumReward => LevelRewardPointer.RewardType == UserSeasons.RewardType.Premium;
}

public readonly record struct Season_SeasonChangedEvent(LiveOpsSeasonTemplate? LastSeason, LiveOpsSeasonTemplate? NewSeason);
public readonly record struct Season_PremiumPassClaimed;
