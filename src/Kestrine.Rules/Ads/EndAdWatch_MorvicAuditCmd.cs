using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Ads;

/// <summary>Ends the ad that is being watched. If the player saw it to its end, they get its reward.</summary>
sealed class EndAdWatch_MorvicAuditCmd(
    UserVideoAds userVideoAds, HardGates hardGates, UserLiveOpsEvents userLiveOpsEvents, LiveOpsEventHandlers liveOpsEventHandlers,
    IMorvicAnalytics analytics, IMorvicEventDispatcher events)
    : AuditCommand<EndAdWatch_MorvicAudit>
{
    public override MorvicResult Execute(EndAdWatch_MorvicAudit audit)
    {
        if (!userVideoAds.IsAdInProgress)
            return MorvicResult.CreateFail(ErrorCodes.EndAdInProgressNotInProgress, "EndAdWatch but not in progress");

        if (analytics.Enabled)
        {
            MorvicAnalyticEvent evt = new(AdCompleteEvent);
            userVideoAds.PopulateInProgressAnalyticParams(evt);
            userVideoAds.PopulateAdProfileAnalytics(evt);
            analytics.Track(evt.Add(Ad_Watch_Reward_Success, audit.adWasRewarded));
        }

        var ad = userVideoAds.Data.VideoAdInProgress!;
        events.Dispatch(new EndedWatchingAdEvent(ad.WatchType));
        var transaction = audit.adWasRewarded ? GiveReward(ad) : null;
        events.Dispatch(new VideoAdWatchResultEvent(ad.WatchType, transaction));
        userVideoAds.Cmd_SetAdNotProgress();
        return MorvicResult.SuccessfulResult;
    }

    /// <returns>The reward's transaction. Null for most ads, which give something else.</returns>
    Transaction? GiveReward(VideoAdInProgressTO ad)
    {
        userVideoAds.Cmd_IncrementAdsWatched(ad.VideoAdType);
        switch (ad.WatchType)
        {
            case VideoAdInProgressType.SpeedupBoxUnlock: userVideoAds.Cmd_CampaignBoxSpeedupAdWatched(); break;
            case VideoAdInProgressType.HardGateUnblock: hardGates.Cmd_WatchedAdToUnblock(); break;
            case VideoAdInProgressType.Results: userVideoAds.Cmd_PostResultsAdWatched(); break;
            case VideoAdInProgressType.ContinueGameplay: userVideoAds.Cmd_ContinueGameplayAdWatched(); break;
            case VideoAdInProgressType.StartSong: userVideoAds.Cmd_StartSongAdWatched(); break;
        }
        return GetEventHandler(ad)?.Cmd_VideoAdWatched(ad);
    }

    /// <summary>Returns the handler of the ad's event, which knows what the ad gives. Null for ads outside of events.</summary>
    public ILiveOpsEventTypeHandler? GetEventHandler(VideoAdInProgressTO ad) =>
        (ad.SongLeaderboardEvent ?? ad.SongChoiceEvent ?? ad.LiveOpEvent) is { } template
            ? liveOpsEventHandlers.GetHandler(userLiveOpsEvents.Find(template)) : null;
}
