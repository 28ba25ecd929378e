/*
 * Checks when ads may be shown, how watched ads are counted and what the ad ladder pays out. Each
 * test first changes the configuration and then begins a session, since that is when a profile is
 * picked from it. Ads are then watched through the same three actions: offer, start and end. Later
 * sessions within a test show what is kept, reset or replaced when the profile is loaded again.
 */
using Kestrine.Rules.Ads;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Ads;

public class VideoAdTests : BoxesTest
{
    /// <summary>
    /// The constructor configures this profile, but it becomes active only in tests that also add a
    /// picker for it.
    /// </summary>
    readonly VideoAdsProfileTemplate ads;

    public VideoAdTests()
    {
        // The -1 sets no limit per interval, so the limit of one ad per session is what the tests
        // run into.
        CounterIntervalTemplate oncePerSession = new(Root) { maxNumPerInterval = -1, maxNumPerSession = 1 };
        ads = new(Root) { id = "ads", resultsSettings = new(Root) { cooldownSettings = oncePerSession } };
        Config.VideoAdsProfiles = [ads];
        // This is also the length of the list of days that the counting test compares.
        Config.VideoAdsSettings.numberOfDaysToSaveWatchedAdData = 7;
    }

    /// <summary>
    /// Looked up at each use rather than kept, because beginning a session reloads in between.
    /// </summary>
    UserVideoAds Ads => Get<UserVideoAds>();

    void BeginSession()
    {
        // Reloading comes first, so that the three systems start their session on the reloaded
        // state.
        Reload();
        Ads.Cmd_OnSessionStarted();
        Get<VideoAdsProfileSystem>().Cmd_OnSessionStarted();
        Get<AdTotaliserSystem>().Cmd_OnSessionStarted();
    }

    /// <summary>
    /// Passing false for toItsEnd ends the ad without a reward, and such an ad doesn't use up the
    /// session's limit.
    /// </summary>
    void Watch(VideoAdInProgressType type, bool toItsEnd = true)
    {
        Do(new OfferAd_MorvicAudit(Root));
        Do(new StartAdWatch_MorvicAudit(Root) { AdInProgress = new(Root) { WatchType = type } });
        Do(new EndAdWatch_MorvicAudit(Root) { adWasRewarded = toItsEnd });
    }

    [Fact]
    public void No_ads_are_offered_without_an_ad_profile()
    {
        BeginSession();
        Assert.Null(Ads.ActiveVideoAdsProfile);
        Assert.False(Ads.CanShowPostResultsAd || Ads.CanShowStartSongAd || Ads.CanShowContinueGameplayAd || Ads.CanShowCampaignBoxSpeedupAd
            || Ads.CanShowSongChoiceEventAd
            || Get<UserAdTotaliser>().ShouldShowAdTotaliser());
        // An ad watched to its end still gives no free continue while no profile is active.
        Watch(VideoAdInProgressType.ContinueGameplay);
        Assert.False(Ads.ContinueGameplayForFreeAvailable);
    }

    [Fact]
    public void The_matching_ad_profile_with_the_highest_priority_limits_how_often_ads_appear()
    {
        VideoAdsProfilePickerTemplate Picker(string id, int priority, bool enabled, VideoAdsProfileTemplate? profile, string group = "") =>
            new(Root) { id = id, priority = priority, enabled = enabled, profile = profile, abGroup = group };
        VideoAdsProfileTemplate other = new(Root) { id = "other" };
        Config.VideoAdsProfiles = [ads, other];
        Config.VideoAdsSettings.VideoAdsProfilePickerActiveABGroup = "a";
        // Only the last picker fits. "low" has a lower priority, "off" is disabled, "A" differs
        // from the active group "a" by its case, and "none" has no profile.
        Config.VideoAdsProfilePickers = [Picker("low", 5, true, other), Picker("off", 10, false, other), Picker("A", 10, true, other, "A"),
            Picker("none", 10, true, null), Picker("a", 10, true, ads, "a")];
        BeginSession();
        Assert.Equal(ads, Ads.ActiveVideoAdsProfile);
        Assert.True(Ads.CanShowPostResultsAd);
        Watch(VideoAdInProgressType.Results, toItsEnd: false);
        Assert.True(Ads.CanShowPostResultsAd);
        Watch(VideoAdInProgressType.Results);
        Assert.False(Ads.CanShowPostResultsAd || Ads.IsAdInProgress);
        // The ad has already ended, so there is nothing left to end.
        Refuses(ErrorCodes.EndAdInProgressNotInProgress, new EndAdWatch_MorvicAudit(Root));
        // A new session lifts the limit of one ad per session.
        BeginSession();
        Assert.True(Ads.CanShowPostResultsAd);
        // The second session picks the same profile again, which is no update.
        Assert.Single(Events.OfType<VideoAdsProfileUpdatedEvent>());
    }

    [Fact]
    public void Watched_ads_are_counted_per_day_and_days_without_a_session_are_marked()
    {
        BeginSession();
        // No picker is configured here, so two ads can be watched in one session, and they are
        // counted without an active profile.
        Watch(VideoAdInProgressType.Results);
        Watch(VideoAdInProgressType.Results);
        Now += new TimeSpan(3, 2, 0, 0);
        BeginSession();
        // The list runs from the oldest day to today. Two ads were watched three days ago, -1
        // marks days without a session, and 0 is today's session without an ad.
        Assert.Equal([-1, -1, -1, 2, -1, -1, 0], Profile.videoAds!.AdsWatchedAndOfferedOverPeriod.Select(day => day.numberOfAdsWatched));
        // Two ads over the two days with a session give 1, and over all seven days 2/7. The last
        // call covers the two days before today, which had no session, and must give 0 instead of
        // dividing by zero.
        Assert.Equal((1f, 2 / 7f, 0f),
            (Average(7, 0, AverageType.activeSessionAverage), Average(7, 0, AverageType.dailyAverage),
                Average(2, 1, AverageType.activeSessionAverage)));
        // The gap is far longer than the list, so the old counts drop out and only today has a
        // session.
        Now = Now.AddDays(400);
        BeginSession();
        Assert.Equal([-1, -1, -1, -1, -1, -1, 0], Profile.videoAds.AdsWatchedAndOfferedOverPeriod.Select(day => day.numberOfAdsWatched));

        float Average(int days, int offset, AverageType type) =>
            Ads.GetAverageNumberOfAdsWatchedOverPeriod(days, offset, type);
    }

    [Fact]
    public void Each_ad_watched_for_the_ad_ladder_gives_the_ladders_next_reward()
    {
        Config.FeatureFlags.AdTotaliserEnabled = new(Root) { matches = [new(Root)] };
        Config.AdvertTotaliserSettings.placementDuration = TimeSpan.FromDays(1);
        Config.AdvertTotaliserSettings.cooldownDuration = TimeSpan.FromHours(1);
        // The rewards are listed with the higher count first, yet the first ad must pay the one
        // for count 1. The order of the list doesn't matter.
        TotaliserTemplate ladder = new(Root)
        {
            id = 1, totalCountRequired = 2,
            rewards = [new(Root) { countRequired = 2, reward = new GachaBoxRewardTemplate(Root) { GachaBox = SongBox } },
                new(Root) { countRequired = 1, reward = new CurrencyRewardTemplate(Root) { Currency = Hard, Amount = 3 } }],
        };
        Config.TotaliserTemplates = [ladder];
        ads.AdTotaliserSettings = new(Root) { enabled = true, totalisers = [ladder] };
        Config.VideoAdsProfilePickers = [new(Root) { id = "a", enabled = true, profile = ads }];
        BeginSession();
        var totaliser = Get<UserAdTotaliser>();
        Assert.True(totaliser.ShouldShowAdTotaliser() && totaliser.IsActive());
        Do(new WatchAdTotaliserAd_MorvicAudit(Root));
        Assert.Equal(3, Balance(Hard));
        // The player wins the song at the ladder's top elsewhere, and another song takes its place.
        var first = totaliser.TopRewardBeatmap!;
        Win([first]);
        Assert.NotEqual(first, totaliser.TopRewardBeatmap);
        var song = totaliser.TopRewardBeatmap!;
        // The second ad reaches the required count of 2. It gives the song that was announced, and
        // the currency stays at 3.
        Do(new WatchAdTotaliserAd_MorvicAudit(Root));
        Assert.True(Owns(song));
        Assert.Equal(3, Balance(Hard));
        // The ladder is complete, so it rests and refuses further ads.
        Assert.True(totaliser.IsOnCooldown());
        Refuses(ErrorCodes.AdTotaliserInInvalidState, new WatchAdTotaliserAd_MorvicAudit(Root));

        // The player's ads profile was removed from the configuration, together with its ladder. The profile that replaces it has a ladder
        // of its own.
        VideoAdsProfileTemplate next = new(Root) { id = "next", AdTotaliserSettings = ads.AdTotaliserSettings };
        // The test doesn't move the clock, so the ladder is active again because of the new
        // profile and not because the hour of cooldown has passed.
        Config.VideoAdsProfiles = [next];
        Config.VideoAdsProfilePickers = [new(Root) { id = "b", enabled = true, profile = next }];
        BeginSession();
        Assert.True(Get<UserAdTotaliser>().IsActive());

        // The player's ladder isn't configured any more, so they continue with the last one.
        next.AdTotaliserSettings = new(Root) { enabled = true, totalisers = [ladder, ladder] };
        // Index 4 lies past the two ladders, so it is brought back to 1.
        Profile.adTotaliser!.profileTotaliserIndex = 4;
        BeginSession();
        Assert.Equal((1, true), (Profile.adTotaliser!.profileTotaliserIndex, Get<UserAdTotaliser>().IsActive()));
    }
}
