/*
 * Builds three events for a session's start: the start itself, the campaign's locations and the
 * player's balances. The last two return early while analytics is off, which saves resolving the
 * systems and adding up the numbers. Systems are resolved when a method needs them, so creating
 * this class requires only the analytics and the container.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Session;

/// <summary>Reports the player's location, platform and possessions when a session starts.</summary>
sealed class SessionAnalytics(IMorvicAnalytics analytics, IMorvicDiContainer container)
{
    public void TrackSessionStart(StartMorvicSessionRequest request) => analytics.Track(new MorvicAnalyticEvent(Event_SessionStart)
    {
        AttributionBlock = request.analytics_attribution, DeviceBlock = request.analytics_device, TestingBlocks = request.analytics_testing,
    });

    public void TrackCampaign()
    {
        if (!analytics.Enabled) return;
        // Null when no localised campaign is active. The event is sent all the same, with
        // "unknown" for both locations and "null" for the campaign. An empty location is reported
        // as "unknown", too.
        var data = Get<UserLocalisedCampaigns>().Data.activeLocalisedCampaignData;
        analytics.Track(new MorvicAnalyticEvent(CampaignSessionEvent)
            .Add(LocCampaignBaseLocation, string.IsNullOrEmpty(data?.baseLocation) ? "unknown" : data.baseLocation)
            .Add(LocCampaignActiveLocation, string.IsNullOrEmpty(data?.activeLocation) ? "unknown" : data.activeLocation)
            .Add(LocCampaignLocalisedCampaign, data?.localisedCampaign?.id.ToString() ?? "null"));
    }

    public void TrackBalances()
    {
        if (!analytics.Enabled) return;
        var beatmaps = Get<UserBeatmaps>();
        var leaderboards = Get<LeaderboardNaming>();
        // Counted twice below: with 40 beatmaps in the campaign, 15 of them owned, the event
        // carries 40 and 15.
        var campaign = Get<CampaignSongsSystem>().AllBeatmapsInUserCampaign;

        var evt = new MorvicAnalyticEvent(UserBalances)
            .Add(LeaderboardRegularScoreTotal, beatmaps.CalculateTotalSongsScore(BeatmapVariantType.Regular).absoluteScore)
            .Add(LeaderboardDeluxeScoreTotal, beatmaps.CalculateTotalSongsScore(BeatmapVariantType.Promode).absoluteScore)
            .Add(LeaderboardId, leaderboards.GetGlobalLeaderboardName(BeatmapVariantType.Regular))
            .Add(DeluxeLeaderboardId, leaderboards.GetGlobalLeaderboardName(BeatmapVariantType.Promode))
            .Add(WishlistBeatmapTotal, Get<UserLikedBeatmaps>().GetTotalLikedBeatmapsForAnalytics())
            .Add(AllBeatmapsInUserCampaign, campaign.Length)
            .Add(OwnedBeatmapsInUserCampaign, campaign.Count(beatmaps.IsOwned));

        // Each of these calls adds its own values to the same event, so a new one belongs before
        // Track at the end.
        Get<UserVideoAds>().PopulateAdProfileAnalytics(evt);
        Get<UserCurrencies>().AddCommonCurrenciesToAnalyticEvent(evt);
        Get<UserGrades>().PopulateTotalMedalAnalytics(evt);
        Get<UserSeasons>().PopulateFullBalanceSeasonAnalytics(evt);
        Get<DeluxeBeatmaps>().PopulateFullBalanceAnalytics(evt);
        Get<UserLiveOpsEvents>().PopulateFullBalanceAnalytics(evt);
        // 0 means that the player has no current venue.
        evt.Add(Venue_ID, Get<UserStarMilestones>().CurrentVenue?.id ?? 0);
        Get<CampaignGachaBoxesSystem>().AddBoxIdsIntoAnalytic(evt);
        analytics.Track(evt);
    }

    T Get<T>() where T : class => container.Resolve<T>();
}
