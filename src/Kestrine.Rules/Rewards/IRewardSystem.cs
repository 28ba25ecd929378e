namespace Kestrine.Rules.Rewards;

public readonly record struct RewardSystemOptions(bool allowNegativeCurrencyRewards, bool capCurrenciesAtZero)
{
    /// <param name="allowNegativeCurrencyRewards">Whether a negative currency reward takes currency away. Otherwise, it is ignored.</param>
    /// <param name="capCurrenciesAtZero">Whether a negative currency reward takes at most what the player has.</param>
    public static RewardSystemOptions Create(bool allowNegativeCurrencyRewards, bool capCurrenciesAtZero) =>
        new(allowNegativeCurrencyRewards, capCurrenciesAtZero);
}

/// <summary>
/// Gives rewards: changes the profile at once, and adds a step for each change to the transaction. If no transaction is passed, the first
/// reward creates one. The caller completes it.
/// </summary>
public interface IRewardSystem
{
    Transaction? AddRewardsFromTO(
        IEnumerable<BaseRewardTO?>? rewardTOs, Transaction? transaction, TransactionStep? parentStep,
        RewardSystemOptions options = default, RewardSource? overrideRewardSource = null);
    Transaction? AddRewardsFromTemplate(
        IEnumerable<BaseRewardTemplate?>? rewardTemplates, Transaction? transaction, TransactionStep? parentStep,
        RewardSystemOptions options = default, RewardSource? overrideRewardSource = null);
    Transaction AddRewardFromTemplate(
        BaseRewardTemplate? rewardTemplate, Transaction? transaction, TransactionStep? parentStep,
        RewardSystemOptions options = default, RewardSource? overrideRewardSource = null);
    Transaction AddRewardFromTO(
        BaseRewardTO rewardTO, Transaction? transaction, TransactionStep? parentStep,
        RewardSystemOptions options = default, RewardSource? overrideRewardSource = null);
    Transaction CreateTransaction(RewardSource source);
    /// <summary>Creates a reward that can be stored and given later. Its songs are drawn now.</summary>
    BaseRewardTO? CalculateRewardTOFromTemplate(BaseRewardTemplate? rewardTemplate);
    /// <summary>Whether the reward would give the player anything.</summary>
    bool HasContentToBeRewarded(BaseRewardTemplate? rewardTemplate);
    bool HasContentToBeRewarded(BaseRewardTO? rewardTO);
    bool HasReplacementReward(BaseRewardTemplate? rewardTemplate);
    /// <summary>Returns the reward to give instead if this one has nothing left to give.</summary>
    BaseRewardTemplate? TryCreateReplacementRewardTemplate(BaseRewardTemplate? rewardTemplate);
}
