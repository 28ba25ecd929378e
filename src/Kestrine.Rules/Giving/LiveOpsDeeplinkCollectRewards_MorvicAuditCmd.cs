namespace Kestrine.Rules.Giving;

public readonly record struct LiveOpsDeeplinkRewardCollectEvent(
    LiveOpsDeeplinkRewardTemplate LiveOpsRewardTemplate, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);

/// <summary>Gives the reward of a link.</summary>
sealed class LiveOpsDeeplinkCollectRewards_MorvicAuditCmd(
    GameConfig gameConfig, LiveOpsDeeplinkRewardConfig config, UserDeeplinkRewards userDeeplinkRewards, IRewardSystem rewardSystem,
    SongLegalStatusUtils legalStatus, IMorvicPlayerData playerData, IMorvicEventDispatcher events)
    : AuditCommand<LiveOpsDeeplinkCollectRewards_MorvicAudit>
{
    const int FirstVersionWithStepForEachReward = 1700;

    public override MorvicResult Execute(LiveOpsDeeplinkCollectRewards_MorvicAudit audit)
    {
        // Takes the configured reward, since the command's own record could promise anything.
        var template = config.GetLiveOpsDeeplinkRewardById(audit.liveOpsDeeplinkReward?.id);
        var collected = userDeeplinkRewards.Cmd_CollectRewards(template);
        if (collected.State != CollectRewardsState.Success || template == null)
            return MorvicResult.CreateFail(
                ErrorCodes.DeeplinkRewards_CollectRewardsFailed, "Deeplink collect rewards failed. result:" + collected.State);

        var transaction = rewardSystem.CreateTransaction(RewardSource.DeeplinkReward);
        transaction.Analytics_RewardSourceString = collected.CampaignIdForAnalytics;
        transaction.Analytics_PromoId = template.id;
        transaction.Analytics_TransactionStepOptions =
            [(typeof(SongAddedTransactionStep), new(true, null)), (typeof(CardsClaimedTransactionStep), new(true, null))];
        transaction.Analytics_RewardSourcesToIgnore = [RewardSource.DeeplinkReward];
        IEnumerable<BaseRewardTemplate?> rewards = legalStatus.CheckRewardsLegalState(template.rewards)?.SanitisedRewardList
            ?? [.. template.rewards!.Rewards];
        if (playerData.GameLogicVersion < FirstVersionWithStepForEachReward)
            rewardSystem.AddRewardsFromTemplate(rewards, transaction, parentStep: null);
        else
            foreach (var reward in rewards)
            {
                if (reward == null) continue;
                DeepLinkRewardCollectionTransactionStep step = new(gameConfig.Root, template, [reward]);
                transaction.AddStep(step);
                rewardSystem.AddRewardFromTemplate(reward, transaction, step);
            }
        transaction.Complete();
        events.Dispatch(new LiveOpsDeeplinkRewardCollectEvent(template, AuditHelpers.GetBalanceChanges(transaction)));
        return MorvicResult.SuccessfulResult;
    }
}
