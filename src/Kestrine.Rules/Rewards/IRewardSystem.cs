namespace Kestrine.Rules.Rewards;

public readonly record struct RewardSystemOptions(bool allowNegativeCurrencyRewards, bool capCurrenciesAtZero)
{
    /// <param name="allowNegativeCurrencyRewards">A currency reward below 0 takes currency away instead of being ignored.</param>
    /// <param name="capCurrenciesAtZero">Whether such a reward takes at most what the player has.</param>
    public static RewardSystemOptions Create(bool allowNegativeCurrencyRewards, bool capCurrenciesAtZero) =>
        new(allowNegativeCurrencyRewards, capCurrenciesAtZero);
}

/// <summary>
/// Gives rewards: changes the profile at once, and adds a step for each change to the transaction. Without one, the first grant creates it.
/// The caller completes it.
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
    /// <summary>A reward that can be kept and given later, with its songs drawn now.</summary>
    BaseRewardTO? CalculateRewardTOFromTemplate(BaseRewardTemplate? rewardTemplate);
    /// <summary>Whether the player would get anything.</summary>
    bool HasContentToBeRewarded(BaseRewardTemplate? rewardTemplate);
    bool HasContentToBeRewarded(BaseRewardTO? rewardTO);
    bool HasReplacementReward(BaseRewardTemplate? rewardTemplate);
    /// <summary>What to give in place of a reward that has nothing left to give.</summary>
    BaseRewardTemplate? TryCreateReplacementRewardTemplate(BaseRewardTemplate? rewardTemplate);
}
