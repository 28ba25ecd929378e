using Kestrine.Game.Attribution;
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
    const string Channel = "DeeplinkRewards", UsualCampaign = "promotion";

    readonly Queue<IReadOnlyDictionary<string, object?>> links = [];

    /// <summary>How each was before it was claimed.</summary>
    public Queue<ClaimDeeplinkResult> ToBeTold { get; } = [];

    [Inject]
    void Listen() => updater.AddUpdatable(this);

    public void Update()
    {
        // No command can run while a server is asked something. Until then a link outlives the session.
        while (!morvicClient.WaitingForRpcResult && RewardLinks.TryTakeRewardId(out var id))
            ClaimLink(deeplinkRewardSystem.CreateDataDictionary(id), AppAttribututionEventSource.AttributionData);
        while (!morvicClient.WaitingForRpcResult && links.TryDequeue(out var link)) Claim(link);
    }

    /// <param name="dataDictionary">What stands in the link, by name.</param>
    public void ClaimLink(IReadOnlyDictionary<string, object?> dataDictionary, AppAttribututionEventSource source)
    {
        if (!featureFlags.DeeplinkRewardsEnabled) return;
        var isFirstLaunch = dataDictionary.GetValueOrDefault(deeplinkRewardSystem.GetSettings().firstLaunchParameterString) as bool?;
        Logger.LogCh(Channel, "isFirstLaunch =", isFirstLaunch, ", source =", source);
        // The library tells it at every start.
        if (isFirstLaunch == false && source == AppAttribututionEventSource.ConversionData)
            Logger.LogCh(Channel, "Not processing conversion data because it's not the first launch.");
        else links.Enqueue(dataDictionary);
    }

    void Claim(IReadOnlyDictionary<string, object?> link)
    {
        var result = deeplinkRewardSystem.GetClaimLinkResult(link);
        Logger.LogCh(Channel, "Deeplink claim link result:", result);
        if (result.CanClaimLink()
            && !morvicClient.ExecuteAndCaptureEvent<LiveOpsDeeplinkRewardClaimedEvent>(
                new LiveOpsDeeplinkClaimLink_MorvicAudit(result.rewardTemplate!.Root)
                {
                    liveOpsDeeplinkReward = result.rewardTemplate,
                    campaignIdForAnalytics = link.GetValueOrDefault(
                        deeplinkRewardSystem.GetSettings().campaignIdForAnalyticsParameterString)?.ToString() ?? UsualCampaign,
                }).HasValue)
            // Its time has run out in this very frame.
            result = deeplinkRewardSystem.GetClaimLinkResult(link);
        ToBeTold.Enqueue(result);
    }
}
