using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Ads;

/// <summary>Records the ad that begins, and drops an earlier one that never ended.</summary>
sealed class StartAdWatch_MorvicAuditCmd(
    UserVideoAds userVideoAds, KestrineTime time, IMorvicAnalytics analytics, IMorvicEventDispatcher events)
    : AuditCommand<StartAdWatch_MorvicAudit>
{
    public override MorvicResult Execute(StartAdWatch_MorvicAudit audit)
    {
        if (audit.AdInProgress is not { } ad)
            return MorvicResult.CreateFail(ErrorCodes.StartAdInProgressNullProgress, "StartAdWatch with null AdInProgress");
        if (ad.WatchType == VideoAdInProgressType.None)
            return MorvicResult.CreateFail(ErrorCodes.StartAdInProgressNoneWatchType, "StartAdWatch with WatchType of None");

        // Stores a copy, since later changes to the command's record must not change the profile.
        ad = (VideoAdInProgressTO)ad.DeepCopy();
        ad.Time = time.Timestamp;
        userVideoAds.Cmd_SetAdInProgress(ad);

        if (analytics.Enabled)
        {
            MorvicAnalyticEvent evt = new(AdStartEvent);
            userVideoAds.PopulateInProgressAnalyticParams(evt);
            userVideoAds.PopulateAdProfileAnalytics(evt);
            analytics.Track(evt);
        }
        events.Dispatch(new StartedWatchingAdEvent(ad.WatchType));
        return MorvicResult.SuccessfulResult;
    }
}
