/*
 * Keeps the link rewards in the player's profile, where a reward moves from a pending list to a
 * collected one. Cmd_ClaimLink adds a pending entry, and Cmd_CollectRewards later moves it over;
 * both first ask a side-effect-free check that names the reason for a refusal. OnSessionStarted
 * should run before the lookups, because it drops entries that no longer have a template.
 * Collecting here updates the record and returns the campaign id, but does not hand out the
 * reward's contents.
 */
namespace Kestrine.Rules.Giving;

/// <summary>
/// The campaign id is null for any state other than Success.
/// </summary>
public readonly record struct CollectRewardsResult(CollectRewardsState State, string? CampaignIdForAnalytics);

/// <summary>
/// The rewards of links: those that the player can still collect, and those that they have collected. Each is given only once.
/// </summary>
public sealed class UserDeeplinkRewards(MyProfileTO profileTO)
{
    const string Channel = "DeeplinkRewards";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;

    /// <summary>
    /// A missing record is created and stored in the profile at construction, so later changes land
    /// in the profile and not in a detached object.
    /// </summary>
    public DeeplinkRewardsTO Data { get; } = profileTO.deepLinkRewards ??= new(profileTO.Root);

    public void OnSessionStarted()
    {
        if (Data.debugViewerType == DeeplinkViewerType.Unknown) Data.debugViewerType = DeeplinkViewerType.OnlyLive;
        // Null entries have to go as well as those without a template: FindPending reads
        // rewardTemplate_id from an entry without a null check.
        Data.liveOpsPendingRewards.RemoveAll(entry => entry?.rewardTemplate == null);
        Data.liveOpsCollectedRewards = Data.liveOpsCollectedRewards.FindAll(template => template != null);
    }

    public DeeplinkViewerType GetViewerType() => Data.debugViewerType;
    /// <summary>
    /// Hands out the record's list without making a copy, so callers should treat it as read-only.
    /// </summary>
    public List<LiveOpsDeeplinkRewardPendingEntryTO> GetAllRewardsToBeCollected() => Data.liveOpsPendingRewards;
    public string? GetCampaignIdForReward(LiveOpsDeeplinkRewardTemplate? rewardTemplate) =>
        FindPending(rewardTemplate)?.campaignIdForAnalytics;

    /// <summary>
    /// Pending is tested before collected, so a reward found in both lists is reported as
    /// AlreadyInPendingRewards.
    /// </summary>
    public ClaimLinkResult GetClaimLinkResult(LiveOpsDeeplinkRewardTemplate? rewardTemplate) =>
        rewardTemplate == null ? ClaimLinkResult.NullObject
        : FindPending(rewardTemplate) != null ? ClaimLinkResult.AlreadyInPendingRewards
        : IsCollected(rewardTemplate) ? ClaimLinkResult.AlreadyInCollectedRewards
        : ClaimLinkResult.Success;

    /// <summary>
    /// Adds an entry on Success alone. Following the same link twice therefore gives Success, then
    /// AlreadyInPendingRewards, and the first campaign id is kept.
    /// </summary>
    public ClaimLinkResult Cmd_ClaimLink(LiveOpsDeeplinkRewardTemplate? rewardTemplate, string campaignIdForAnalytics)
    {
        var result = GetClaimLinkResult(rewardTemplate);
        if (result == ClaimLinkResult.Success)
            Data.liveOpsPendingRewards.Add(
                new(Data.Root) { rewardTemplate = rewardTemplate, campaignIdForAnalytics = campaignIdForAnalytics });
        return result;
    }

    /// <summary>
    /// The order decides which reason is reported: a reward that is collected and no longer pending
    /// gives NotInPendingRewards, while one in both lists gives AlreadyInCollectedRewards.
    /// </summary>
    public CollectRewardsState GetCollectRewardsResult(LiveOpsDeeplinkRewardTemplate? rewardTemplate)
    {
        if (rewardTemplate == null) return CollectRewardsState.NullObject;
        if (rewardTemplate.rewards is not { Rewards.Length: > 0 }) return CollectRewardsState.InvalidRewardCollection;
        if (FindPending(rewardTemplate) == null) return CollectRewardsState.NotInPendingRewards;
        if (IsCollected(rewardTemplate)) return CollectRewardsState.AlreadyInCollectedRewards;
        // Validates this one template against the songs that the player can play now. A refusal
        // leaves the entry pending, so collecting can be tried again later.
        if (LiveOpsDeeplinkValidation.ValidateLiveDeeplinks([rewardTemplate], gameConfig, campaignSongs.AllUserPlayableBeatmaps).Pass)
            return CollectRewardsState.Success;
        Logger.LogCh(Channel, "Beatmap not available to the player, rewardTemplate:", rewardTemplate.id);
        return CollectRewardsState.BeatmapNotAvailableToPlayer;
    }

    public CollectRewardsResult Cmd_CollectRewards(LiveOpsDeeplinkRewardTemplate? rewardTemplate)
    {
        var state = GetCollectRewardsResult(rewardTemplate);
        if (state != CollectRewardsState.Success) return new(state, null);
        // Must be read before the removal below, as the id is stored in the pending entry.
        var campaignId = GetCampaignIdForReward(rewardTemplate);
        Data.liveOpsPendingRewards.RemoveAll(entry => entry.rewardTemplate_id == rewardTemplate!.id);
        Data.liveOpsCollectedRewards.Add(rewardTemplate!);
        // IsCollected looks in this id list, so this is what blocks a second claim of the same
        // reward.
        Data.liveOpsCollectedRewards_id.Add(rewardTemplate!.id);
        return new(state, campaignId);
    }

    /// <summary>Removes the reward, or all rewards if there is no id.</summary>
    public void Cmd_Cheat_ClearRewards(string? templateId)
    {
        var all = string.IsNullOrEmpty(templateId);
        Data.liveOpsPendingRewards.RemoveAll(entry => all || entry.rewardTemplate_id == templateId);
        Data.liveOpsCollectedRewards = Data.liveOpsCollectedRewards.FindAll(template => !all && template?.id != templateId);
    }

    public void Cmd_Cheat_SetViewerType(int index)
    {
        // An index outside the range is ignored and the present type stays. The upper bound is a
        // named value, so a viewer type added after it needs a new bound here.
        if (index is >= 0 and <= (int)DeeplinkViewerType.CanClaimDraftAndIgnoreRequirements)
            Data.debugViewerType = (DeeplinkViewerType)index;
    }

    /// <summary>
    /// An undefined type maps to int.MaxValue, an index that Cmd_Cheat_SetViewerType ignores.
    /// </summary>
    public static int GetCheatViewerTypeIndex(DeeplinkViewerType viewerType) => Enum.IsDefined(viewerType) ? (int)viewerType : int.MaxValue;

    public void DebugInfo()
    {
        Logger.LogCh(Channel, "UserDeeplinkRewards:");
        Logger.LogCh(Channel, "pendingRewards (", Data.liveOpsPendingRewards.Count, ")");
        foreach (var entry in Data.liveOpsPendingRewards)
            Logger.LogCh(Channel, " ->", entry.rewardTemplate?.id ?? "{null}", " = ", entry.rewardTemplate?.idLabel ?? "{null}",
                " -> campaignIdForAnalytics:", entry.campaignIdForAnalytics);
        Logger.LogCh(Channel, "collectedRewards (", Data.liveOpsCollectedRewards.Count, ")");
        foreach (var template in Data.liveOpsCollectedRewards)
            Logger.LogCh(Channel, " ->", template?.id ?? "{null}", " = ", template?.idLabel ?? "{null}");
    }

    /// <summary>
    /// Compares ids and not references, so another template object with the same id also matches.
    /// Returns the first match, or null.
    /// </summary>
    LiveOpsDeeplinkRewardPendingEntryTO? FindPending(LiveOpsDeeplinkRewardTemplate? template) =>
        template == null ? null : Data.liveOpsPendingRewards.Find(entry => entry.rewardTemplate_id == template.id);

    bool IsCollected(LiveOpsDeeplinkRewardTemplate template) => Data.liveOpsCollectedRewards_id.Contains(template.id);
}
