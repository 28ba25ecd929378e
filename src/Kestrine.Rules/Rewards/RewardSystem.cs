/*
 * Supplies transactions for rewards and answers questions about their content. The methods for a
 * single reward return the given transaction or create one through CreateTransaction, and the
 * methods for lists return what they were given. The content checks answer false, and the methods
 * that derive a reward return null.
 */
namespace Kestrine.Rules.Rewards;

public sealed class RewardSystem : IRewardSystem
{
    [Inject] readonly IMorvicDiContainer container = null!;

    // empty yet
    public Transaction? AddRewardsFromTO(
        IEnumerable<BaseRewardTO?>? rewardTOs, Transaction? transaction, TransactionStep? parentStep, RewardSystemOptions options, RewardSource? overrideRewardSource) => transaction;
    /// <summary>
    /// A null transaction stays null here, so the caller must check the result before completing
    /// it.
    /// </summary>
    public Transaction? AddRewardsFromTemplate(
        IEnumerable<BaseRewardTemplate?>? rewardTemplates, Transaction? transaction, TransactionStep? parentStep, RewardSystemOptions options, RewardSource? overrideRewardSource) => transaction;
    /// <summary>
    /// The override source counts only if a transaction has to be created; a given transaction
    /// keeps its own. Without an override, the new one gets the default value of RewardSource.
    /// </summary>
    public Transaction AddRewardFromTemplate(
        BaseRewardTemplate? rewardTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSystemOptions options, RewardSource? overrideRewardSource) =>
        transaction ?? CreateTransaction(overrideRewardSource ?? default);
    public Transaction AddRewardFromTO(
        BaseRewardTO rewardTO, Transaction? transaction, TransactionStep? parentStep, RewardSystemOptions options, RewardSource? overrideRewardSource) =>
        transaction ?? CreateTransaction(overrideRewardSource ?? default);
    public BaseRewardTO? CalculateRewardTOFromTemplate(BaseRewardTemplate? rewardTemplate) => null;
    public bool HasContentToBeRewarded(BaseRewardTemplate? rewardTemplate) => false;
    public bool HasContentToBeRewarded(BaseRewardTO? rewardTO) => false;
    public bool HasReplacementReward(BaseRewardTemplate? rewardTemplate) => false;
    public BaseRewardTemplate? TryCreateReplacementRewardTemplate(BaseRewardTemplate? rewardTemplate) => null;

    public Transaction CreateTransaction(RewardSource source)
    {
        // Created by the container and not with new, so that it can receive injected members.
        // Setup must run before the transaction is handed out, as it passes on the source.
        var transaction = container.CreateInstance<Transaction>();
        transaction.Setup(source);
        return transaction;
    }
}
