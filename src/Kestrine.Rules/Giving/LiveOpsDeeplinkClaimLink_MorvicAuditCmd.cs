namespace Kestrine.Rules.Giving;

public readonly record struct LiveOpsDeeplinkRewardClaimedEvent(LiveOpsDeeplinkRewardTemplate LiveOpsRewardTemplate);

/// <summary>Stores the reward of a link that the player has opened, until they collect it.</summary>
sealed class LiveOpsDeeplinkClaimLink_MorvicAuditCmd(
    DeeplinkRewardSystem deeplinkRewardSystem, UserDeeplinkRewards userDeeplinkRewards, IMorvicEventDispatcher events)
    : AuditCommand<LiveOpsDeeplinkClaimLink_MorvicAudit>
{
    public override MorvicResult Execute(LiveOpsDeeplinkClaimLink_MorvicAudit audit)
    {
        // Whatever the link's record says, the configured reward is the one that counts.
        var check = deeplinkRewardSystem.GetClaimLinkResultFromRewardId(audit.liveOpsDeeplinkReward?.id);
        if (!check.CanClaimLink())
            return MorvicResult.CreateFail(
                ErrorCodes.DeeplinkRewards_ClaimLinkFailed, "Claim link failed. result:" + GetReason(check.claimState));
        userDeeplinkRewards.Cmd_ClaimLink(check.rewardTemplate, audit.campaignIdForAnalytics);
        events.Dispatch(new LiveOpsDeeplinkRewardClaimedEvent(check.rewardTemplate!));
        return MorvicResult.SuccessfulResult;
    }

    static string GetReason(DeeplinkClaimState state) => state switch
    {
        DeeplinkClaimState.AlreadyCollectedRewards => nameof(ClaimLinkResult.AlreadyInCollectedRewards),
        DeeplinkClaimState.NotInGameConfig => nameof(ClaimLinkResult.NullObject),
        _ => state.ToString(),
    };
}
