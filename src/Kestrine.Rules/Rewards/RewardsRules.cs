namespace Kestrine.Rules.Rewards;

/// <summary>The systems of this folder.</summary>
static class RewardsRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<MarkTransactionSeen_MorvicAudit, MarkTransactionSeen_MorvicAuditCmd>();
        registry.Register<MarkTransactionStepSeen_MorvicAudit, MarkTransactionStepSeen_MorvicAuditCmd>();
        registry.Register<ClaimClaimableReward_MorvicRpcReq, ClaimClaimableReward_MorvicRpcResp, ClaimClaimableReward_MorvicRpcCmd>();
        registry.Register<LiveOpsDeeplinkClaimLink_MorvicAudit, LiveOpsDeeplinkClaimLink_MorvicAuditCmd>();
        registry.Register<LiveOpsDeeplinkCollectRewards_MorvicAudit, LiveOpsDeeplinkCollectRewards_MorvicAuditCmd>();
    }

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
