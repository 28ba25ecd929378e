/*
 * Decides what a link with a reward means for this player, without granting anything itself.
 * GetClaimLinkResult reads the reward's id from the link's data, and
 * GetClaimLinkResultFromRewardId runs the checks in a fixed order, where the first failure
 * determines the state. Claiming and collecting are separate: a reward may be claimed now and wait
 * until the homescreen requirement is met. The result carries both facts, and GetToasterDisplay
 * picks the message from them.
 */
namespace Kestrine.Rules.Giving;

/// <summary>
/// The numbers are written out, so a new state can be added without shifting the others. NotInit is
/// 0 and thus the state of a default ClaimDeeplinkResult.
/// </summary>
public enum DeeplinkClaimState
{
    NotInit = 0,
    NoRewardParameter = 1,
    NotInGameConfig = 2,
    CannotRewardWrongViewerStatus = 3,
    CannotRewardRequirementsFailed = 4,
    CannotRewardRequirementsFailedTimeBased = 5,
    AlreadyInPendingRewards = 6,
    AlreadyCollectedRewards = 7,
    UnknownClaimLinkResult = 8,
    CanClaimLink = 9,
    CannotRewardNotInCurrentLocalisedCampaign = 10,
}

/// <summary>The result of following a link.</summary>
/// <param name="canCollectRequirementPasses">Whether the reward could be collected at once.</param>
/// <param name="associatedRequirement">The requirement that isn't met.</param>
public readonly record struct ClaimDeeplinkResult(
    DeeplinkClaimState claimState, LiveOpsDeeplinkRewardTemplate? rewardTemplate = null, bool canCollectRequirementPasses = false,
    RequirementTemplate? associatedRequirement = null)
{
    /// <summary>
    /// An empty address counts as none, so callers need to test for null alone.
    /// </summary>
    public string? ClaimPopupLink => string.IsNullOrEmpty(rewardTemplate?.claimLinkPopupUrl) ? null : rewardTemplate.claimLinkPopupUrl;
    public bool HasClaimPopupLink => ClaimPopupLink != null;

    /// <summary>
    /// True even if the reward can't be collected yet, which canCollectRequirementPasses tells.
    /// </summary>
    public bool CanClaimLink() => claimState == DeeplinkClaimState.CanClaimLink && rewardTemplate != null;
    public bool IsWaitingToBeCollected() => claimState == DeeplinkClaimState.AlreadyInPendingRewards && rewardTemplate != null;

    /// <summary>The message to show to the player.</summary>
    public ToasterDisplayTemplate? GetToasterDisplay(DeeplinkRewardSettings? settings) => claimState switch
    {
        DeeplinkClaimState.NotInGameConfig => settings?.toasterClaim_NotInGameConfig,
        DeeplinkClaimState.CannotRewardWrongViewerStatus => settings?.toasterClaim_CannotRewardNotEnabled,
        DeeplinkClaimState.CannotRewardRequirementsFailed => settings?.toasterClaim_CannotRewardRequirementsFailed,
        DeeplinkClaimState.CannotRewardRequirementsFailedTimeBased => settings?.toasterClaim_CannotRewardRequirementsFailedTimeBased,
        DeeplinkClaimState.AlreadyInPendingRewards or DeeplinkClaimState.CanClaimLink when !canCollectRequirementPasses =>
            settings?.toasterClaim_ClaimWhenHomescreenRequirementsPass,
        DeeplinkClaimState.AlreadyInPendingRewards => settings?.toasterClaim_AlreadyInPendingRewards,
        DeeplinkClaimState.AlreadyCollectedRewards => settings?.toasterClaim_AlreadyCollectedRewards,
        DeeplinkClaimState.UnknownClaimLinkResult => settings?.toasterClaim_UnknownClaimLinkResult,
        DeeplinkClaimState.CanClaimLink => settings?.toasterClaim_CanClaimLink,
        DeeplinkClaimState.CannotRewardNotInCurrentLocalisedCampaign => settings?.toasterClaim_CannotRewardNotInCurrentLocalisedCampaign,
        _ => null,
    };

    public override string ToString() =>
        $"[ state:{claimState}, template:{rewardTemplate?.id ?? "{null}"} canCollectRequirementPasses:{canCollectRequirementPasses}]";
}

/// <summary>Checks what following a link with a reward would do for this player now.</summary>
public sealed class DeeplinkRewardSystem
{
    const string Channel = "DeeplinkRewards";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsDeeplinkRewardConfig config = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly UserDeeplinkRewards userDeeplinkRewards = null!;
    [Inject] readonly KestrineTime time = null!;

    public DeeplinkRewardSettings GetSettings() => gameConfig.DeeplinkRewardSettings;

    /// <summary>The reward's id, when the link carries one.</summary>
    public string? GetParameterFromLink(IReadOnlyDictionary<string, object?>? dataDictionary)
    {
        var key = GetSettings().linkParameterString;
        // A missing key, a null dictionary or a value that isn't a string gives null. An empty
        // string is still returned as an id.
        return !string.IsNullOrEmpty(key) && dataDictionary?.GetValueOrDefault(key) is string id ? id : null;
    }

    public bool WillHandleDeepLink(IReadOnlyDictionary<string, object?>? dataDictionary) => GetParameterFromLink(dataDictionary) != null;

    /// <summary>
    /// The counterpart of GetParameterFromLink, which finds the id again under the same key. The
    /// setting must not be null, since a dictionary doesn't accept a null key.
    /// </summary>
    public Dictionary<string, object?> CreateDataDictionary(string deeplinkRewardId) =>
        new() { [GetSettings().linkParameterString] = deeplinkRewardId };

    public ClaimDeeplinkResult GetClaimLinkResult(IReadOnlyDictionary<string, object?>? dataDictionary) =>
        GetParameterFromLink(dataDictionary) is { } id ? GetClaimLinkResultFromRewardId(id) : new(DeeplinkClaimState.NoRewardParameter);

    /// <summary>
    /// The order matters for the message: a draft reward whose time is over shows an ordinary
    /// viewer the wrong viewer status, not the expired time. From the viewer check on, the results
    /// carry the template, so that a popup link can be shown for refused claims too.
    /// </summary>
    public ClaimDeeplinkResult GetClaimLinkResultFromRewardId(string? deeplinkRewardId)
    {
        if (config.GetLiveOpsDeeplinkRewardById(deeplinkRewardId) is not { } template) return new(DeeplinkClaimState.NotInGameConfig);
        var viewer = userDeeplinkRewards.GetViewerType();
        if (!ViewerCanClaimDeeplink(template.viewerStatus, viewer)) return new(DeeplinkClaimState.CannotRewardWrongViewerStatus, template);
        if (!TimeRequirementPasses(template.startTime, template.endTime, time.Timestamp))
            return new(DeeplinkClaimState.CannotRewardRequirementsFailedTimeBased, template);

        // Requirements are tested one after the other, and the first that fails is reported. The
        // time window above applies to viewers who skip the requirements as well.
        if (!ViewerShouldProcessRequirements(viewer)) Logger.LogCh(Channel, "Skipping requirements because of the viewer type.");
        else
            foreach (var requirement in template.claimRequirements)
                if (FindFailedItem(requirement) is { } failed)
                    return new(GetFailedState(failed), template, false, requirement);

        // A failed homescreen requirement doesn't prevent the claim. It is passed along so that
        // the player can be told what the reward is waiting for.
        var canCollect = CanCollectRequirementPasses();
        var blocking = canCollect ? null : GetSettings().claimOnHomescreenRequirement;
        // Asked last, so a reward that was already collected is reported as such only while the
        // checks above still pass.
        return userDeeplinkRewards.GetClaimLinkResult(template) switch
        {
            ClaimLinkResult.Success => new(DeeplinkClaimState.CanClaimLink, template, canCollect, blocking),
            ClaimLinkResult.AlreadyInPendingRewards => new(DeeplinkClaimState.AlreadyInPendingRewards, template, canCollect, blocking),
            ClaimLinkResult.AlreadyInCollectedRewards => new(DeeplinkClaimState.AlreadyCollectedRewards, template),
            _ => new(DeeplinkClaimState.UnknownClaimLinkResult, template),
        };
    }

    /// <summary>
    /// Live rewards are open to the known viewer types, drafts to the two types that may claim
    /// drafts. An Unknown viewer is refused in both cases, and a status other than these two
    /// refuses everyone and logs a warning.
    /// </summary>
    public static bool ViewerCanClaimDeeplink(DeeplinkViewerStatus rewardStatus, DeeplinkViewerType userViewerType)
    {
        switch (rewardStatus)
        {
            case DeeplinkViewerStatus.Live: return userViewerType != DeeplinkViewerType.Unknown;
            case DeeplinkViewerStatus.Draft:
                return userViewerType is DeeplinkViewerType.CanClaimDraft or DeeplinkViewerType.CanClaimDraftAndIgnoreRequirements;
            default:
                Logger.WarnWithCode(Channel, ErrorCodes.DeeplinkRewards_ViewerStatusUnknown, "Deeplink has bad viewer status.");
                return false;
        }
    }

    /// <summary>
    /// Both ends are included: a reward that runs from 10:00 to 12:00 can be claimed at exactly
    /// 12:00. DateTime comparison ignores the kind, so the three times must use the same time zone.
    /// </summary>
    public static bool TimeRequirementPasses(DateTime startTime, DateTime endTime, DateTime timeNow) =>
        startTime <= timeNow && timeNow <= endTime;

    /// <summary>
    /// Of the viewer types that ViewerCanClaimDeeplink lets through,
    /// CanClaimDraftAndIgnoreRequirements is the one meant to skip them. Unknown gives false as
    /// well, but is refused before this is asked.
    /// </summary>
    public static bool ViewerShouldProcessRequirements(DeeplinkViewerType userViewerType) =>
        userViewerType is DeeplinkViewerType.OnlyLive or DeeplinkViewerType.CanClaimDraft;

    public bool CanCollectRequirementPasses() => requirements.IsRequirementsMet(GetSettings().claimOnHomescreenRequirement);
    public CollectRewardsState GetCollectRewardsResult(LiveOpsDeeplinkRewardTemplate? reward) =>
        userDeeplinkRewards.GetCollectRewardsResult(reward);
    /// <summary>
    /// Null means that the homescreen requirement isn't met yet, which differs from having no
    /// rewards to collect.
    /// </summary>
    public List<LiveOpsDeeplinkRewardPendingEntryTO>? GetAllRewardsToBeCollected() =>
        CanCollectRequirementPasses() ? userDeeplinkRewards.GetAllRewardsToBeCollected() : null;

    /// <summary>
    /// A failed time requirement gets the same state as a missed time window, so the player sees
    /// the same message for both.
    /// </summary>
    static DeeplinkClaimState GetFailedState(RequirementItem failed) =>
        failed is RequireCurrentTime
            ? DeeplinkClaimState.CannotRewardRequirementsFailedTimeBased : DeeplinkClaimState.CannotRewardRequirementsFailed;

    /// <summary>
    /// Returns null if the requirement is met or there is none, so any other result means failure.
    /// </summary>
    RequirementItem? FindFailedItem(RequirementTemplate? requirement)
    {
        if (requirement == null) return null;
        var context = requirements.GetContextFor(requirement);
        requirements.ProcessRequirement(context);
        // If the context names no failed item, an empty one takes its place, since null would read
        // as success. GetFailedState then reports the general failure. The item is read before the
        // context is handed back.
        var failed = context.ResultFailed ? context.FailedItem ?? new() : null;
        requirements.ReturnContext(context);
        return failed;
    }
}
