namespace Kestrine.Rules.Rewards;

/// <summary>Binds the systems for currencies and transactions.</summary>
static class RewardsRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserCurrencies>();
        bindings.Bind<TransactionStepsMapping>();
        bindings.Bind<UserTransactions>();
    }
}
