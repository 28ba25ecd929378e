using Kestrine.Game.Commands;

namespace Kestrine.Screens.DeepLinks;

/// <summary>
/// Writes down what a link promises as soon as there is a player to promise it to, also during a song: the game may be closed before home
/// shows. What is to be said about it waits for the menus.
/// </summary>
public sealed class DeeplinkClaims(
    DeeplinkRewardSystem deeplinkRewardSystem, FeatureFlags featureFlags, IMorvicClient morvicClient, IDiUpdater updater)
    : IUpdatableBehaviour
{
    /// <summary>How each was before it was claimed.</summary>
    public Queue<ClaimDeeplinkResult> ToBeTold { get; } = [];

    [Inject]
    void Listen() => updater.AddUpdatable(this);

    public void Update()
    {
        // No command can run while a server is asked something.
        while (!morvicClient.WaitingForRpcResult && DeepLinkManager.TryTakeRewardId(out var id)) Claim(id);
    }

    void Claim(string deeplinkRewardId)
    {
        if (!featureFlags.DeeplinkRewardsEnabled) return;
        var result = deeplinkRewardSystem.GetClaimLinkResultFromRewardId(deeplinkRewardId);
        Logger.LogCh("DeeplinkRewards", "Deeplink claim link result:", result);
        if (result.CanClaimLink())
            morvicClient.Execute(new LiveOpsDeeplinkClaimLink_MorvicAudit(
                result.rewardTemplate!.Root) { liveOpsDeeplinkReward = result.rewardTemplate, campaignIdForAnalytics = "promotion" });
        ToBeTold.Enqueue(result);
    }
}
