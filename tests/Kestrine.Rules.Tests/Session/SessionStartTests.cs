namespace Kestrine.Rules.Tests.Session;

public class SessionStartTests : RulesTest
{
    readonly CurrencyDefinition soft = new() { id = 1, idLabel = "soft" };

    public SessionStartTests()
    {
        Config.Currencies = [soft];
        Config.CommonCurrencies.SoftCurrency = soft;
        Config.FtueConfig.StartingCurrencyRewards = new() { Rewards = [new CurrencyRewardTemplate { Amount = 25, Currency = soft }] };
    }

    [Fact]
    public void A_new_player_gets_a_complete_profile()
    {
        Assert.True(StartSession().IsSuccessful);
        var random = MorvicRandom.CreateFromDate(Now);
        var seeds = Profile.randoms!;
        Assert.Equal(
            [random.GetNext(), random.GetNext(), random.GetNext(), random.GetNext()],
            [seeds.songSelectorSeed, seeds.questScoreSeed, seeds.gachaSeed, seeds.shopSeed]);
        Assert.Equal(
            (33, 1, 1, Now),
            (Profile.version, Profile.morvicData!.sessionCount, Profile.morvicData.saveCount, Profile.morvicData.lastSavedTime));
        var topics = Get<SubProfilesInstaller>().SubTypes.Count;
        Assert.Equal((topics, topics), (Profile.subProfileTOs.Count, Profile.subProfileTOs.DistinctBy(record => record.GetType()).Count()));
        Assert.Empty(Profile.transactions!.unseenTransactions);
        Assert.Equal(25, Assert.Single(Profile.currencies).amount);

        Reload();
        Assert.Equal(ErrorCodes.InvalidSessionStartTimestamp, StartSession().Error);
        Reload();
        Now = Now.AddMilliseconds(1);
        Assert.True(StartSession().IsSuccessful);
        Assert.Equal(25, Assert.Single(Profile.currencies).amount);
    }

    /// <summary>If a configuration without songs were accepted, the player's songs would be treated as removed from the game.</summary>
    [Fact]
    public void A_session_is_refused_if_the_player_owns_songs_but_the_configuration_has_none()
    {
        Assert.True(StartSession().IsSuccessful);
        Profile.beatmaps!.beatmaps.Add(new(Root) { template_id = 7 });
        Reload();
        var saved = Profile.beatmaps!.ToBytes();
        Now = Now.AddDays(1);
        Assert.Equal(ErrorCodes.UsingInvalidConfig, StartSession().Error);
        Assert.Equal(saved, Profile.beatmaps.ToBytes());

        Songs.Beatmaps = [new(Root) { id = 7 }];
        Now = Now.AddDays(1);
        Assert.True(StartSession().IsSuccessful);
    }

    [Theory]
    [InlineData(1, 3, 0, 33)]
    [InlineData(1, 2, ErrorCodes.FailedToMigrateToVersion2, 1)]
    [InlineData(5, 0, 0, 33)]
    [InlineData(40, 0, 0, 40)]
    [InlineData(-1, 0, 0, -1)]
    public void An_older_profile_is_migrated_to_the_latest_version(int version, int boxesOpened, int error, int reached)
    {
        Profile.version = version;
        Profile.name = "Bo";
        Profile.numGoldDiscBoxesOpened = boxesOpened;
        Profile.beatmaps = new(Root) { removedBeatmaps = [new(Root) { PlayedCount = 9 }] };
        Assert.Equal((error, reached), (StartSession().Error, Profile.version));
        Assert.Equal(version is 1 or 5 && error == 0 ? 10 : 0, Profile.beatmaps.totalPlayedCount);
    }

    [Fact]
    public void A_session_start_raises_an_event_if_the_platform_has_changed()
    {
        Profile.morvicData = new(Root) { platform = 8 };
        StartSession();
        var changed = Assert.Single(Events.OfType<SessionStartProfileDataChangedEvent>());
        Assert.Equal((8, 11), (changed.oldPlatform, changed.newPlatform));
        Assert.Single(Events.OfType<SessionStartEvent>());
    }

    /// <summary>Only servers and developers' devices report the rules' analytics.</summary>
    [Fact]
    public void A_session_start_on_a_device_sends_no_analytics()
    {
        StartSession();
        Assert.Empty(Events.OfType<MorvicAnalyticEvent>());
    }

    /// <summary>A power failure has ended the game in the middle of a song, and set back the device's clock.</summary>
    [Fact]
    public void An_interrupted_play_cannot_be_finished_but_the_next_play_can_begin()
    {
        Songs.Songs = [new(Root) { id = 1, LegalState = LegalState.Approved }];
        Songs.Beatmaps = [new(Root) { id = 7, Song_id = 1, availability = BeatmapAvailability.InCampaign }];
        Profile.beatmaps = new(Root) { beatmaps = [new(Root) { template_id = 7 }] };
        Assert.True(StartSession().IsSuccessful);
        Do(new RhythmGameStarted_MorvicAudit(Root) { song_id = 7, uniqueId = "first" });

        Now = Now.AddDays(-1);
        Now = new ContinuingClock(this, Profile.morvicData!.lastSavedTime).Now();
        Reload();
        Assert.True(StartSession().IsSuccessful);
        Refuses(ErrorCodes.RhythmGameNotActive, new RhythmGameEnded_MorvicAudit(Root) { song_id = 7, checkpointReached = 3 });
        Do(new RhythmGameStarted_MorvicAudit(Root) { song_id = 7, uniqueId = "second" });
    }

    /// <summary>Some devices close the game while an ad runs.</summary>
    [Theory]
    [InlineData(29, 25)]
    [InlineData(30, 35)]
    public void An_interrupted_ad_gives_its_reward_at_the_next_start_if_it_ran_long_enough(int seconds, int balance)
    {
        Config.VideoAdsSettings.TimeToPassAfterAdStartToRewardOnNewSession = TimeSpan.FromSeconds(30);
        CurrencyRewardTemplate coins = new(Root) { Amount = 10, Currency = soft };
        Config.Purchasables = [new InGameCurrencyPurchasableTemplate(Root) { id = 1, Rewards = new(Root) { Rewards = [coins] } }];
        Config.ShopItems = [new(Root) { id = 1, PurchasableTemplate_id = 1 }];
        Assert.True(StartSession().IsSuccessful);
        Profile.videoAds!.VideoAdInProgress = new(Root)
        {
            WatchType = VideoAdInProgressType.DailyFreeGems, FreeGemsShopItemTemplate_id = 1, Time = Now,
        };

        Reload();
        Now = Now.AddSeconds(seconds);
        Assert.True(StartSession().IsSuccessful);
        Assert.Equal(balance, Assert.Single(Profile.currencies).amount);
        Assert.Equal(VideoAdInProgressType.None, Profile.videoAds!.VideoAdInProgress!.WatchType);
    }
}
