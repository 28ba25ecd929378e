using Kestrine.Game.Attribution;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.DeepLinks;

/// <summary>
/// Claims a link's reward as soon as there is a session, even during a song, since the game may be closed before the home screen appears.
/// Messages about it wait for the menus.
/// </summary>
public sealed class DeeplinkClaims(
    DeeplinkRewardSystem deeplinkRewardSystem, FeatureFlags featureFlags, IMorvicClient morvicClient, IDiUpdater updater)
    : IUpdatableBehaviour
{
    const string Channel = "DeeplinkRewards", UsualCampaign = "promotion";

    readonly Queue<IReadOnlyDictionary<string, object?>> links = [];

    /// <summary>Results that the player hasn't been told about yet, each with the link's state before the claim.</summary>
    public Queue<ClaimDeeplinkResult> ToBeTold { get; } = [];

    [Inject]
    void Listen() => updater.AddUpdatable(this);

    public void Update()
    {
        // Commands can't run while a request waits for the server's answer. Until it arrives, links stay queued, even if the session ends.
        while (!morvicClient.WaitingForRpcResult && RewardLinks.TryTakeRewardId(out var id))
            ClaimLink(deeplinkRewardSystem.CreateDataDictionary(id), AppAttribututionEventSource.AttributionData);
        while (!morvicClient.WaitingForRpcResult && links.TryDequeue(out var link)) Claim(link);
    }

    /// <param name="dataDictionary">The link's parameters by name.</param>
    public void ClaimLink(IReadOnlyDictionary<string, object?> dataDictionary, AppAttribututionEventSource source)
    {
        if (!featureFlags.DeeplinkRewardsEnabled) return;
        var isFirstLaunch = dataDictionary.GetValueOrDefault(deeplinkRewardSystem.GetSettings().firstLaunchParameterString) as bool?;
        Logger.LogCh(Channel, "isFirstLaunch =", isFirstLaunch, ", source =", source);
        // The attribution library repeats the conversion data at every start.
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
            // The claim was refused, since the reward's time has run out in this very frame.
            result = deeplinkRewardSystem.GetClaimLinkResult(link);
        ToBeTold.Enqueue(result);
    }
}
