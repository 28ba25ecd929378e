/*
 * Holds the player's saved ad data, on which the placements, bonus cards and statistics of this
 * class all work. The constructor fills in missing records, and Cmd_OnSessionStarted clears what
 * must not outlast a session and updates the daily list. A started ad is stored with
 * Cmd_SetAdInProgress, after which the getters and analytics describe it, until
 * Cmd_SetAdNotProgress puts an empty record in its place. The methods here only change data:
 * checking a request and dispatching events is left to the audit commands.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Ads;

/// <summary>
/// The ads that the player was offered and has watched, and the rewards that are still to come for them. The active ad profile decides
/// where ads are shown. Without an ad profile, there are no ads.
/// </summary>
public sealed partial class UserVideoAds
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly CounterIntervalSystem counters = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;

    /// <summary>
    /// New records are stored in the profile itself, so later changes reach it. The rest of the
    /// class relies on these records and reads them without null checks. No ad in progress is a
    /// record of type None, not null.
    /// </summary>
    public UserVideoAds(MyProfileTO profileTO)
    {
        Data = profileTO.videoAds ??= new(profileTO.Root);
        Data.VideoAdInProgress ??= new(profileTO.Root) { WatchType = VideoAdInProgressType.None };
        Data.ResultsAdIntervalState ??= new(profileTO.Root);
        Data.ContinueGameplayAdIntervalState ??= new(profileTO.Root);
        Data.CampaignBoxSpeedupAdIntervalState ??= new(profileTO.Root);
        Data.StartSongAdIntervalState ??= new(profileTO.Root);
    }

    public VideoAdsTO Data { get; }
    public VideoAdsProfileTemplate? ActiveVideoAdsProfile => Data.ActiveVideoAdsProfile;
    public AgeProvidedStateType AgeProvidedStateType => Data.AgeProvidedState;

    public void Cmd_SetActiveVideoAdsProfile(VideoAdsProfileTemplate? profile) => Data.ActiveVideoAdsProfile = profile;
    public void Cmd_SetVideoAdsConsentGiven(AgeProvidedStateType state) => Data.AgeProvidedState = state;

    /// <summary>
    /// Each placement with a counter state must be listed here as well as in the constructor, or
    /// its counter is not told about the new session.
    /// </summary>
    public void Cmd_OnSessionStarted()
    {
        counters.Cmd_SessionStarted(Data.ResultsAdIntervalState);
        counters.Cmd_SessionStarted(Data.ContinueGameplayAdIntervalState);
        counters.Cmd_SessionStarted(Data.CampaignBoxSpeedupAdIntervalState);
        counters.Cmd_SessionStarted(Data.StartSongAdIntervalState);
        Data.continueGameplayForFreeAvailable = false;
        Data.TotaliserEventBoosterVideoAdOffered = false;
        // Gives the daily list its length. While the list is empty, offered and watched ads are
        // not counted.
        UpdateAdsWatchedAndOfferedList();
    }

    // The ad that is being watched

    public bool IsAdInProgress => WatchTypeInProgress != VideoAdInProgressType.None;
    public VideoAdInProgressType WatchTypeInProgress => Data.VideoAdInProgress!.WatchType;
    public VideoAdType VideoAdTypeInProgress => Data.VideoAdInProgress!.VideoAdType;
    public BaseLiveOpsEventTemplate? SongLeaderboardEventTemplate => Data.VideoAdInProgress!.SongLeaderboardEvent;
    public BaseLiveOpsEventTemplate? LiveOpEventTemplate => Data.VideoAdInProgress!.LiveOpEvent;
    public BaseLiveOpsEventTemplate? ShuffleEventTemplate => Data.VideoAdInProgress!.SongChoiceEvent;
    public BeatmapTemplate? Beatmap => Data.VideoAdInProgress!.Beatmap;

    /// <summary>Whether the ad in progress has run long enough to count as watched, even if its end was never reported.</summary>
    public bool HasEnoughTimePassedToProcessAdInProgress =>
        time.Timestamp >= Data.VideoAdInProgress!.Time + gameConfig.VideoAdsSettings.TimeToPassAfterAdStartToRewardOnNewSession;

    /// <summary>
    /// Keeps the given instance, so the caller must pass a copy if it may change the record later,
    /// as the command that starts an ad does.
    /// </summary>
    public void Cmd_SetAdInProgress(VideoAdInProgressTO adInProgress) => Data.VideoAdInProgress = adInProgress;
    public void Cmd_SetAdNotProgress() => Data.VideoAdInProgress = new(Data.Root) { WatchType = VideoAdInProgressType.None };

    /// <summary>
    /// Describes the stored ad, so call it after Cmd_SetAdInProgress and before
    /// Cmd_SetAdNotProgress.
    /// </summary>
    public void PopulateInProgressAnalyticParams(MorvicAnalyticEvent evt) => PopulateAnalyticParams(evt, Data.VideoAdInProgress!);

    public void PopulateAnalyticParams(MorvicAnalyticEvent evt, VideoAdInProgressTO ad)
    {
        evt.Add(Ad_Placement, ad.WatchType.ToString())
            .Add(Ad_Type, GetAdTypeForAnalytics(ad.VideoAdType));
        if (FindReward(ad) is { } reward) evt.Add(Ad_Reward, reward);
    }

    /// <summary>
    /// The first match wins: the gems item, then the box in the slot, then the chosen card. Null
    /// means that no reward is added to the event, which is also the result for a slot without a
    /// box.
    /// </summary>
    string? FindReward(VideoAdInProgressTO ad)
    {
        if (ad.FreeGemsShopItemTemplate?.idLabel is { } gems) return gems;
        if (ad.CampaignBoxSpeedupSlot is { } slot) return campaignGachaBoxesSystem.GetGachaBox(slot)?.box?.idLabel;
        if (ad.WatchType != VideoAdInProgressType.BonusCards) return null;
        return Data.BonusCardsGachaBoxInProgress.GetCardAndCountAtIndex(ad.BonusCardsSelectionIndex)?.card?.idLabel;
    }

    /// <summary>
    /// Anything but Interstitial is reported as rewarded, including types that are added later.
    /// </summary>
    public static string GetAdTypeForAnalytics(VideoAdType type) =>
        type == VideoAdType.Interstitial ? Ad_Type_Interstitial : Ad_Type_Rewarded;

    public void PopulateAdProfileAnalytics(MorvicAnalyticEvent evt) => evt.Add(AdProfile, ActiveVideoAdsProfile?.id ?? "");

    // Free gems in the shop, for watching ads

    public bool IsAllowedToCollectFreeGemsThisSession => Data.AllowFreeAdGemsThisSession;
    /// <summary>
    /// Looks only at the time, not at whether collecting is allowed. With a start at 12:00 and an
    /// expiry of 10 minutes, it is true from 12:10 on. Without shop settings the expiry is zero, so
    /// it is true from the start.
    /// </summary>
    public bool HasTimePassedToCancelFreeGemsCollection =>
        time.Timestamp >= Data.FreeGemsSessionStartTime + (ActiveVideoAdsProfile?.shopSettings?.freeGemAdSessionExpiry ?? default);

    public void Cmd_SetIsAllowedToCollectFreeGemsThisSession(bool allowed)
    {
        Data.AllowFreeAdGemsThisSession = allowed;
        // Allowing again restarts the expiry, while taking the permission away leaves the old
        // start time in place.
        if (allowed) Data.FreeGemsSessionStartTime = time.Timestamp;
    }
}
