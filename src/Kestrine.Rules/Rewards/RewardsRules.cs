namespace Kestrine.Rules.Rewards;

/// <summary>The systems of this folder.</summary>
static class RewardsRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<IRewardSystem, RewardSystem>();
        bindings.Bind<UserCurrencies>();
        bindings.Bind<TransactionStepsMapping>();
        bindings.Bind<UserTransactions>();
        bindings.Bind<UnlockSongProcess>();
        bindings.Bind<UserDeeplinkRewards>();
        bindings.Bind<DeeplinkRewardSystem>();
        bindings.Bind<ClaimableRewardCmds>();
    }
}
