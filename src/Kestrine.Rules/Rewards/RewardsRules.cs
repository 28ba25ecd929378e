namespace Kestrine.Rules.Rewards;

/// <summary>The systems of this folder.</summary>
static class RewardsRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserCurrencies>();
        bindings.Bind<TransactionStepsMapping>();
        bindings.Bind<UserTransactions>();
    }
}
