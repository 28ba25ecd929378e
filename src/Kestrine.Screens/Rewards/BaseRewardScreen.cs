namespace Kestrine.Screens.Rewards;

/// <summary>Shows steps of a transaction that have no show of their own.</summary>
public abstract class BaseRewardScreen : UIDialog
{
    public abstract void SetupForTransactionSteps(IReadOnlyList<TransactionStep> steps);
}
