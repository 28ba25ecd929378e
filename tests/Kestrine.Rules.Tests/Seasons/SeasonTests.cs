/*
 * Runs a player through a season: earning points, reaching and buying levels, claiming rewards and
 * moving on to the next season. Most tests change the season's configuration first, then start a
 * session with BeginInSeason, and only after that earn points or claim. Points are an ordinary
 * currency, while the level reached and the claims are kept in the profile's season state, and the
 * two must stay consistent. Several tests compare the reward shown for a level with what the claim
 * then gives, because a reward may be replaced by another when the player already owns its
 * content.
 */
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Tests.LiveOps;

namespace Kestrine.Rules.Tests.Seasons;

public class SeasonTests : EventsTest
{
    /// <summary>
    /// Read through Profile each time, since Reload replaces the profile with a copy.
    /// </summary>
    PlayerSeasonsTO State => Profile.seasons!;

    /// <summary>
    /// Gives points through the reward system, as a real reward would, so that the level rises
    /// along with the balance.
    /// </summary>
    void EarnPoints(int points)
    {
        var rewards = Get<IRewardSystem>();
        var transaction = rewards.CreateTransaction(RewardSource.Cheat);
        rewards.AddRewardFromTemplate(Reward(SeasonPoints, points), transaction, null);
        transaction.Complete();
    }

    [Fact]
    public void Plays_earn_points_that_raise_the_season_level()
    {
        BeginInSeason();
        Win([Beatmaps[0]]);
        Play(Beatmaps[0], score: 950);
        Assert.Equal((50, 0), (Balance(SeasonPoints), State.levelIndex));
        // Drops the events of the first play, so that the level-up found below can only come from
        // what follows.
        Events.Clear();
        // A grade between bronze and gold gives the points for bronze.
        Play(Beatmaps[0], score: 800);
        EarnPoints(400);
        var levelUp = Assert.Single(Events.OfType<Season_LeveledUpEvent>());
        // 50 + 10 for bronze + 400 = 460. Three levels are gained at once, but a single event
        // reports the last of them, while the profile gets one query string for each level.
        Assert.Equal((460, 3, 3), (Balance(SeasonPoints), State.levelIndex, levelUp.LevelIndex));
        Assert.Equal(["nspl_1", "nspl_2", "nspl_3"], Profile.roosters!.queryStrings.Where(key => key.StartsWith("nspl_",
            StringComparison.Ordinal)));
    }

    /// <summary>
    /// Without the pass, 900 points are cut to 250 at level 2, the last one before the bonus
    /// levels. With it, level 4 is reached and the points beyond it are kept. The second check
    /// makes sure that a new session doesn't change this.
    /// </summary>
    [Theory]
    [InlineData(false, 2, 250)]
    [InlineData(true, 4, 900)]
    public void Players_without_the_premium_pass_cannot_get_beyond_the_last_regular_level(bool premium, int level, int points)
    {
        Season.firstBonusLevel = 4;
        BeginInSeason();
        if (premium) Get<Season_SeasonCmds>().SetPremiumPassActive(true);
        EarnPoints(900);
        Assert.Equal((level, points), (State.levelIndex, Balance(SeasonPoints)));
        Reload();
        Begin();
        Assert.Equal((level, points), (State.levelIndex, Balance(SeasonPoints)));
    }

    [Fact]
    public void Each_reward_can_be_claimed_only_once()
    {
        BeginInSeason();
        EarnPoints(120);
        Do(new Season_ClaimLevel_MorvicAudit { levelIndex = 1 });
        Assert.Equal(1, Balance(Hard));
        Refuses(ErrorCodes.Season_LevelAlreadyClaimed, new Season_ClaimLevel_MorvicAudit { levelIndex = 1 });
        // Without the pass, a premium reward counts as not reached, even though the free reward of
        // the same level could be claimed.
        Refuses(ErrorCodes.Season_LevelNotReached, new Season_ClaimLevel_MorvicAudit { levelIndex = 1, premiumReward = true });
        Refuses(ErrorCodes.Season_LevelNotReached, new Season_ClaimLevel_MorvicAudit { levelIndex = 2 });
        // The last level has index 4, so there is no level 5. The command must answer with an
        // error code and not throw.
        Refuses(ErrorCodes.NullRef, new Season_ClaimLevel_MorvicAudit { levelIndex = 5 });
        // In saved profiles, claimed free levels are listed as premium ones, and claimed premium levels as free ones.
        Assert.Equal([1u], State.claimedPremiumLevels);
        Assert.Empty(State.claimedFreeLevels);

        // The pass names no season and takes effect in the current one. The premium reward of
        // level 1 then adds 10 to the 1 from the free reward.
        Get<Season_SeasonCmds>().ClaimPremiumPass(new(Root), null, null, RewardSource.Unknown);
        Do(new Season_ClaimLevel_MorvicAudit { levelIndex = 1, premiumReward = true });
        Assert.Equal(11, Balance(Hard));
    }

    [Fact]
    public void No_season_levels_are_for_sale_without_a_season() =>
        Refuses(ErrorCodes.Season_InvalidBuyLevel, new Season_BuyLevel_MorvicAudit());

    [Fact]
    public void A_player_who_buys_a_level_keeps_the_points_earned_towards_the_next_level()
    {
        BeginInSeason();
        EarnPoints(470);
        Refuses(ErrorCodes.CanNotAfford, new Season_BuyLevel_MorvicAudit());
        Get<UserCurrencies>().Increase(Hard, 60, null);
        Do(new Season_BuyLevel_MorvicAudit());
        // Level 3 needs 450 points and level 4 needs 700. The 20 points beyond level 3 are kept,
        // which gives 720, and the price of 30 is taken from the 60.
        Assert.Equal((30, 4, 720), (Balance(Hard), State.levelIndex, Balance(SeasonPoints)));
        // Level 4 is the last one, so there is nothing left to buy.
        Refuses(ErrorCodes.Season_InvalidLevelItem, new Season_BuyLevel_MorvicAudit());
    }

    /// <summary>
    /// Points beyond the current level are carried over: 120 is 20 beyond level 1, and two levels
    /// later 450 + 20 = 470. In the second case level 0 needs 20 points and isn't reached yet, so
    /// it uses up one of the two levels given. In the third, five levels are given but only one is
    /// left, which ends at 700 + 10.
    /// </summary>
    [Theory]
    [InlineData(0, 120, 2, 3, 470)]
    [InlineData(20, 0, 2, 1, 100)]
    [InlineData(0, 460, 5, 4, 710)]
    public void A_reward_can_give_several_season_levels_but_not_more_than_the_season_has(
        int pointsForFirst, int points, int gift, int level, int pointsAfter)
    {
        Season.levels[0].pointsRequired = pointsForFirst;
        BeginInSeason();
        if (points > 0) EarnPoints(points);
        var transaction = Get<IRewardSystem>().CreateTransaction(RewardSource.Cheat);
        // The transaction is never completed: level and points change as soon as the reward is
        // added.
        Get<IRewardSystem>().AddRewardFromTemplate(new SeasonLevelRewardTemplate(Root) { NumLevels = gift }, transaction, null);
        Assert.Equal((level, pointsAfter), (State.levelIndex, Balance(SeasonPoints)));
    }

    [Fact]
    public void A_season_reward_that_the_player_already_owns_is_compensated()
    {
        EmojiTemplate emoji = new(Root) { id = 1 };
        // A starting emoji belongs to the player from the beginning, so the reward of level 1 is
        // already owned.
        Config.Emojis = Config.EmojiSettings.StartingEmojis = [emoji];
        Season.levels[1].freeReward = new EmojiRewardTemplate(Root) { emoji = emoji };
        Config.CosmeticSettings.secondaryCompensationReward = Reward(Hard, 25);
        BeginInSeason();
        EarnPoints(120);
        // The level stays claimable although its emoji is owned, or the player would miss the
        // compensation.
        Assert.Contains(Get<UserSeasons>().GetAllClaimableRewards(), level => level.LevelIndex == 1);
        Do(new Season_ClaimLevel_MorvicAudit { levelIndex = 1 });
        Assert.Equal(25, Balance(Hard));
    }

    /// <summary>
    /// Two levels promise a song and the season has three. The number is the smaller of two and the
    /// songs not yet owned: with one owned it is still 2, with two owned it is 1.
    /// </summary>
    [Theory]
    [InlineData(0, 2)]
    [InlineData(1, 2)]
    [InlineData(2, 1)]
    [InlineData(3, 0)]
    public void The_number_of_songs_promised_by_the_pass_matches_its_displayed_rewards(int owned, int promised)
    {
        Config.CosmeticSettings.secondaryCompensationReward = Reward(Hard, 25);
        foreach (var level in new[] { 0, 2 }) Season.levels[level].premiumReward = new SeasonSongRewardTemplate(Root);
        Season.beatmaps = [.. Beatmaps.Take(3)];
        BeginInSeason();
        Win([.. Beatmaps.Take(owned)]);
        var seasons = Get<UserSeasons>();
        Assert.Equal(promised, seasons.CountSongsFromPass());
        // Counts the levels whose displayed premium reward is still a song and not the
        // compensation, which must match the count used to advertise the pass.
        Assert.Equal(promised, Season.levels.Index().Count(level => seasons.FindRewardToShow(
            seasons.CreateRewardPointer(level.Index, UserSeasons.RewardType.Premium)) is SeasonSongRewardTemplate));
    }

    /// <summary>Two songs are left for three levels.</summary>
    [Theory]
    [InlineData(0, 1, 2)]
    [InlineData(2, 1, 0)]
    [InlineData(1, 2, 0)]
    [InlineData(2, 0, 1)]
    public void Each_level_gives_the_reward_that_it_shows_whatever_the_order_of_claims(params int[] order)
    {
        Config.CosmeticSettings.secondaryCompensationReward = Reward(Hard, 25);
        foreach (var level in Season.levels.Take(3)) level.premiumReward = new SeasonSongRewardTemplate(Root);
        Season.beatmaps = [.. Beatmaps.Take(3)];
        BeginInSeason();
        Win([Beatmaps[0]]);
        EarnPoints(300);
        Get<Season_SeasonCmds>().SetPremiumPassActive(true);
        foreach (var level in order)
        {
            // Taken before each claim, so that the check below sees only what this claim adds.
            var (songs, gems) = (Get<UserBeatmaps>().Songs.Count, Balance(Hard));
            var showsSong = Get<UserSeasons>().FindRewardToShow(
                Get<UserSeasons>().CreateRewardPointer(level, UserSeasons.RewardType.Premium)) is SeasonSongRewardTemplate;
            // The two remaining songs belong to the first two levels. Level 2 shows gems even when
            // it is claimed first, while two songs are still to be had.
            Assert.Equal(level < 2, showsSong);
            Do(new Season_ClaimLevel_MorvicAudit { levelIndex = level, premiumReward = true });
            Assert.Equal(showsSong ? (1, 0) : (0, 25), (Get<UserBeatmaps>().Songs.Count - songs, Balance(Hard) - gems));
        }
    }

    /// <summary>
    /// If a season's box gave no songs of later venues, it would turn into gems when the current venue has none left, and back into a box
    /// at the next venue.
    /// </summary>
    [Fact]
    public void A_season_box_gives_songs_of_later_venues_when_the_current_venue_has_none_left()
    {
        FirstVenue.numCampaignSongs = 5;
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }), (10, new VenueRewardTemplate(Root) { Venue = SecondVenue }));
        SongBox.BeatmapPicker!.SelectionGroups.Add(new(Root) { LockedSongs = true, BeatmapCount = -1 });
        Season.levels[1].freeReward = Season.levels[2].freeReward = new GachaBoxRewardTemplate(Root) { GachaBox = SongBox };
        BeginInSeason();
        Win(Beatmaps.Take(4));
        GachaBoxTO box = new(Root) { box = SongBox };
        Get<GachaBoxSystem>().EvaluateGachaBoxBeatmaps(box, new MorvicRandom(1));
        // Outside a season reward, the box draws from the five songs of the first venue, four of
        // which are won by now.
        Assert.Equal(Beatmaps.Take(5), Get<GachaBoxSystem>().CalculateFullBeatmapPool(box));
        EarnPoints(250);
        Claim(1);
        // One song of the current venue is left, so the first box has to give it. The second box
        // then has to turn to a later venue.
        Assert.True(Get<UserBeatmaps>().IsOwned(Beatmaps[4]));
        Claim(2);
        // Four songs won and one from each box.
        Assert.Equal(6, Profile.beatmaps!.beatmaps.Count);

        void Claim(int level)
        {
            // The box itself must be shown, not a replacement, right before it is claimed.
            Assert.Same(Season.levels[level].freeReward,
                Get<UserSeasons>().FindRewardToShow(Get<UserSeasons>().CreateRewardPointer(level, UserSeasons.RewardType.Free)));
            Do(new Season_ClaimLevel_MorvicAudit { levelIndex = level });
        }
    }

    [Fact]
    public void A_season_replaces_a_song_box_with_another_reward_if_the_player_has_won_all_songs()
    {
        Season.levels[2].freeReward = new GachaBoxRewardTemplate(Root) { GachaBox = SongBox };
        BeginInSeason();
        Win(Beatmaps);
        // The replacement must be what the player sees beforehand and also what the claim pays
        // out, here 7 gems.
        Assert.Same(Config.CaseSettings.songRewardReplacements[0], Get<UserSeasons>().FindRewardToShow(
            Get<UserSeasons>().CreateRewardPointer(2, UserSeasons.RewardType.Free)));
        EarnPoints(250);
        Do(new Season_ClaimLevel_MorvicAudit { levelIndex = 2 });
        Assert.Equal(7, Balance(Hard));
    }

    [Fact]
    public void A_replacement_box_leaves_out_the_cosmetics_that_the_season_gives_anyway()
    {
        CosmeticRewardTag spare = new(Root) { id = 1 };
        Config.CosmeticRewardTags = Config.CosmeticSettings.fallbackRewardTags = [spare];
        Config.CosmeticSettings.secondaryCompensationReward = Reward(Hard, 25);
        // Creates three cosmetics of a kind, each with a fixed part to play: the first is owned,
        // the second is promised by the season, and the third is left for the replacement box.
        T[] Three<T>(Func<uint, T> create) => [create(1), create(2), create(3)];
        var emojis = Config.Emojis = Three(id => new EmojiTemplate(Root) { id = id, rewardTags = [spare] });
        var cards = Root.GetDb<LiveOpsCallingCardsConfig>()!.CallingCards =
            Three(id => new CallingCardTemplate(Root) { id = id, rewardTags = [spare] });
        var icons = Root.GetDb<LiveOpsProfileIconConfig>()!.LiveOpsProfileIcons =
            Three(id => new LiveOpsProfileIconTemplate(Root) { id = id, rewardTags = [spare] });
        var skins = Root.GetDb<LiveOpsTrackSkinConfig>()!.LiveOpsTrackSkins =
            Three(id => new LiveOpsTrackSkinTemplate(Root) { id = id, rewardTags = [spare] });
        // One reward of every kind for the same index. The expected array in the loop below relies
        // on this order of kinds.
        BaseRewardTemplate[] Each(int i) =>
        [
            new EmojiRewardTemplate(Root) { emoji = emojis[i] }, new CallingCardRewardTemplate(Root) { callingCard = cards[i] },
            new ProfileIconRewardTemplate(Root) { profileIcon = icons[i] }, new TrackSkinRewardTemplate(Root) { trackSkin = skins[i] },
        ];
        // Four levels, one for each kind, with the first cosmetic as free reward and the second as
        // premium reward.
        Season.levels = [.. Each(0).Zip(Each(1), (owned, promised) =>
            new LiveOpsSeasonLevel(Root) { freeReward = owned, premiumReward = promised })];
        BeginInSeason();
        foreach (var owned in Each(0)) Get<IRewardSystem>().AddRewardFromTemplate(owned, null, null);

        foreach (var (kind, owned) in Each(0).Index())
        {
            // The first cosmetic is already owned, so a box takes its place. It must hold the
            // third cosmetic of the same kind and nothing else: the second is left out although
            // the player doesn't own it yet.
            var surprise = Assert.IsType<CosmeticGachaBoxRewardTemplate>(Get<UserSeasons>().FindRewardToGive(owned));
            Assert.Equal([new object[] { emojis[2], cards[2], icons[2], skins[2] }[kind]],
                (object[])[.. surprise.emotes, .. surprise.banners, .. surprise.profileIcons, .. surprise.trackSkins]);
            // With the third one owned as well, the box would be empty, so the compensation is
            // given instead.
            Get<IRewardSystem>().AddRewardFromTemplate(Each(2)[kind], null, null);
            Assert.Same(Config.CosmeticSettings.secondaryCompensationReward, Get<UserSeasons>().FindRewardToGive(owned));
        }
    }

    [Fact]
    public void A_new_season_starts_at_zero_points_and_gives_the_unclaimed_rewards_of_the_previous_season()
    {
        // The next season begins at the very moment the first one ends, which makes that moment
        // the boundary to test.
        var next = CreateSeason(2, Season.endTime, Season.endTime.AddDays(28));
        Root.GetDb<LiveOpsSeasonConfig>()!.Seasons = [Season, next];
        BeginInSeason();
        // The season can't be changed while the current one is still running.
        Refuses(ErrorCodes.Season_InvalidSeasonChange, new Season_UpdateSeason_MorvicAudit());
        EarnPoints(300);
        Do(new Season_ClaimLevel_MorvicAudit { levelIndex = 0 });

        Now = Season.endTime;
        Reload();
        BeginInSeason();
        // Of the three levels reached, only level 0 was claimed. The rewards of levels 1 and 2 are
        // paid out at the change and bring the gems to 3.
        Assert.Equal((next, 0, 0, 3), (State.season, State.levelIndex, Balance(SeasonPoints), Balance(Hard)));
        Assert.Empty(State.claimedFreeLevels.Concat(State.claimedPremiumLevels));
        // A pass for the old season has no effect any more.
        Get<Season_SeasonCmds>().ClaimPremiumPass(new(Root) { season = Season }, null, null, RewardSource.Unknown);
        // The old pass is remembered as unclaimable and doesn't activate the pass of the new
        // season.
        Assert.Equal((false, 1), (State.premiumPassActive, State.unclaimablePremiumPassSeasons.Count));
    }

    [Fact]
    public void Reached_levels_stay_reached_when_their_required_points_change()
    {
        BeginInSeason();
        EarnPoints(260);
        Season.levels[2].pointsRequired = 300;
        Reload();
        Begin();
        // 260 points no longer suffice for level 2, so they are raised to the new requirement of
        // 300 and the level is kept.
        Assert.Equal((2, 300), (State.levelIndex, Balance(SeasonPoints)));
        Season.levels[3].pointsRequired = 280;
        // Level 2 has to need fewer points than level 3, which now needs 280.
        Season.levels[2].pointsRequired = 200;
        Reload();
        Begin();
        // The 300 points would now reach level 3. They are cut to 279, one below it, so that the
        // change gives no level away.
        Assert.Equal((2, 279), (State.levelIndex, Balance(SeasonPoints)));
    }
}
