namespace Kestrine.Rules.Ads;

/// <summary>The ads that the player was offered and watched, and what they still have coming for it.</summary>
public sealed class UserVideoAds
{
    public enum AverageType : byte { activeSessionAverage, dailyAverage }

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
    public bool IsAdInProgress => WatchTypeInProgress != VideoAdInProgressType.None;
    public VideoAdInProgressType WatchTypeInProgress => Data.VideoAdInProgress!.WatchType;
    public VideoAdType VideoAdTypeInProgress => Data.VideoAdInProgress!.VideoAdType;
    public BaseLiveOpsEventTemplate? SongLeaderboardEventTemplate => Data.VideoAdInProgress!.SongLeaderboardEvent;
    public BaseLiveOpsEventTemplate? LiveOpEventTemplate => Data.VideoAdInProgress!.LiveOpEvent;
    public BaseLiveOpsEventTemplate? ShuffleEventTemplate => Data.VideoAdInProgress!.SongChoiceEvent;
    public BeatmapTemplate? Beatmap => Data.VideoAdInProgress!.Beatmap;
    public bool IsAllowedToCollectFreeGemsThisSession => Data.AllowFreeAdGemsThisSession;
    public bool ContinueGameplayForFreeAvailable => Data.continueGameplayForFreeAvailable;
    public bool TotaliserEventBoosterVideoAdOffered() => Data.TotaliserEventBoosterVideoAdOffered;
    public int NumberOfInterstitialAdsWatchedTotal => Data.NumberOfInterstitialAdsWatchedTotal;
    public int NumberOfRewardedAdsWatchedTotal => Data.NumberOfRewardedAdsWatchedTotal;
    public int NumberOfAdsWatchedTotal => NumberOfInterstitialAdsWatchedTotal + NumberOfRewardedAdsWatchedTotal;

    // empty yet: all from here on
    public bool HasEnoughTimePassedToProcessAdInProgress => false;
    public bool HasTimePassedToCancelFreeGemsCollection => true;
    public bool CanShowCampaignBoxSpeedupAd => false;
    public void Cmd_OnSessionStarted() { }
    public void Cmd_SongEnded(bool videoAdsSystemActive) { }
    public void Cmd_SetAdInProgress(VideoAdInProgressTO adInProgress) { }
    public void Cmd_SetAdNotProgress() { }
    public bool IsContinueGameplayAvailableForBeatmapType(BeatmapVariantType type) => true;
    public void Cmd_UseContinueGameplayForFree() => Data.continueGameplayForFreeAvailable = false;
    public bool Cmd_CampaignBoxSpeedupAdWatched() => false;
    public void Cmd_SetIsAllowedToCollectFreeGemsThisSession(bool allowed) { }
    public void Cmd_SetActiveVideoAdsProfile(VideoAdsProfileTemplate? profile) { }
    public void Cmd_ExpireBonusCardsSystem() { }
    public void Cmd_SkippedBonusCardsSystem() { }
    public bool CanChangeToCollectable => false;
    public bool CanCollectBonusRewards => false;
    public bool HasBonusCardsCollectableBoxInProgress => Data.BonusCardsGachaBoxInProgress != null;
    public bool CanRewardGiveBonusCardsRewards() => false;
    public void Cmd_SetHasSeenBonusCardsReward() { }
    public void Cmd_GenerateCollectable() { }
    public void Cmd_RefreshBonusCardsRewardState() { }
    public float GetAverageNumberOfAdsWatchedOverPeriod(int dayDuration, int dayOffset, AverageType type) => 0;
    public float GetAverageNumberOfAdsOfferedOverPeriod(int dayDuration, int dayOffset, AverageType type) => 0;
    public void PopulateInProgressAnalyticParams(MorvicAnalyticEvent evt) { }
    public void PopulateAdProfileAnalytics(MorvicAnalyticEvent evt) { }
}
