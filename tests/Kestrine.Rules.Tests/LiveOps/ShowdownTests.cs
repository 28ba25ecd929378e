/*
 * Tests a leaderboard event from joining a room to spending the tickets won there. The constructor
 * sets up matchmaking, bots and prices; BeginShowdown then gives the player a season, one song and
 * the running event. From there Join enters a room with a song, Play adds the player's scores, and
 * EndRoom fixes the rank and pays out tickets, which the wheel turns into rewards. Watch replays
 * the bots up to the current moment, so its ranking can be compared with the one that EndRoom
 * reports.
 */
using Kestrine.Rules.Execution;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Tools;

namespace Kestrine.Rules.Tests.LiveOps;

/// <summary>The tested showdown has two segments of a day each. Its rooms are open for an hour, and full of bots.</summary>
public class ShowdownTests : EventsTest
{
    /// <summary>
    /// Tests change this object freely; xUnit creates a new instance of the class for each test
    /// case, so no change reaches another test.
    /// </summary>
    readonly LiveOpsLeaderboardEventTemplate template;
    readonly BeatmapTemplate song;

    public ShowdownTests()
    {
        song = Beatmaps[0];
        template = Create(1, Monday, Monday.AddDays(2));
        LiveOpsEvents = [template];
        Config.LiveOpsLeaderboardMatchMakingBuckets = [.. new[] { 300, 600, 1000 }.Select((skill,
            i) => new LiveOpsLeaderboardEventMatchMakingBucket(Root)
        {
            id = (uint)i + 1, toSkill3dp = skill, numPlayersMultiplier3dp = 1000, roomOpenDuration = TimeSpan.FromMinutes(3),
                botInitialCountMin = 3, botInitialCountMax = 5, botFillRoomPercentAfterClose3dp = 1000,
        })];
        // The skill ranges overlap, so that several bots fit each skill from 0 to 1000: the first
        // covers 0 to 300, the fourth 100 to 600 and the last 700 to 1200.
        Config.ShowdownBots = [.. Enumerable.Range(0, 10).Select(i => new ShowdownBot(Root)
        {
            id = (uint)i + 1, scoreCurveStartPercent = i / 10f, scoreCurveEndPercent = i / 10f + 0.2f,
                skillSearchStart3dp = Math.Max(0, i * 100 - 200), skillSearchEnd3dp = i * 100 + 300,
            emoteChance3dp = 300, extraAttemptChance3dp = 500, activitySpeedMulti3dp = 800 + i * 50,
        })];
        Config.Emojis = [new(Root) { id = 1 }, new(Root) { id = 2 }];
        Config.EmojiSettings.StartingEmojis = Config.Emojis;
        var settings = Config.LiveOpsLeaderboardEventSettings;
        (settings.botJoinMinWaitSecs, settings.botJoinMaxWaitSecs, settings.botMaxAttempts) = (5, 40, 5);
        (settings.botMinSongDuration, settings.botMaxSongDuration, settings.wrapUpDuration) =
            (TimeSpan.FromSeconds(60), TimeSpan.FromSeconds(150), TimeSpan.FromMinutes(3));
        settings.skillRatingQuartile = 0.75f;
        settings.extraAttemptCost = CurrencyAmounts(Hard, 10);
        settings.buySpinCountAndCosts = [new(Root) { count = 1, price = 30 }, new(Root) { count = 2, price = 60 },
            new(Root) { count = 5, price = 1 }];
    }

    /// <summary>
    /// Looked up on each use, so it stays right after Reload. The event must be active, or there is
    /// nothing to find.
    /// </summary>
    LiveOpsLeaderboardEvent Showdown => Get<UserLiveOpsEvents>().FindTyped<LiveOpsLeaderboardEvent>(template)!;

    /// <summary>
    /// Twelve places less eleven bots leave one for the player. Ranks 1 to 5 give 5 down to 1
    /// tickets, and the event stays active for twelve hours after its end, until the cooloff is
    /// over.
    /// </summary>
    LiveOpsLeaderboardEventTemplate Create(uint id, DateTime start, DateTime end) => new(Root)
    {
        id = id, idLabel = $"showdown{id}", startTime = start, endTime = end, eventEndedCooloffDuration = TimeSpan.FromHours(12),
        segments = [Segment(0, 1), Segment(2, 3)], playActiveDuration = TimeSpan.FromMinutes(57), numPlayers = 12, numAiPlayers = 11,
        numAttempts = 3,
        spinTicketCost = CurrencyAmounts(Tickets, 1), rewardTiers = [.. Enumerable.Range(1, 5)
        .Select(rank => new PositionAndCount(Root) { position = rank, count = 6 - rank })],
        gachaRewards = new(Root)
        {
            uniqueRewardEveryN = 10, uniqueTier = new(Root) { weight = 5, rewards = [Reward(Soft, 1000)] },
                repeatableTiers = [new(Root) { weight = 95, rewards = [Reward(Soft, 10)] }],
        },
    };

    LiveOpsLeaderboardEventSegement Segment(params int[] songs) =>
        new(Root) { beatmaps = [.. songs.Select(index => new LiveOpsLeaderboardEventBeatmapSet(Root) { beatmap = Beatmaps[index],
            buyCost = 20, canBuy = true })] };

    void BeginShowdown()
    {
        BeginInSeason();
        // A room can only be joined with a song that the player owns.
        Win([song]);
        UpdateEvents();
    }

    MorvicResult Join(BeatmapTemplate beatmap) => Request(new JoinShowdown_MorvicRpcReq(Root) { game = template, beatmap = beatmap });
    MorvicResult EndRoom() => Request(new EndShowdown_MorvicRpcReq(Root) { game = template });

    /// <summary>Returns the room as the player sees it at this moment.</summary>
    ShowdownTO Watch()
    {
        var room = Showdown.CreateRoom();
        ShowdownBotSimulation simulation = new(Config, Root.GetDb<LiveOpsSeasonConfig>()!, Get<AnimationCurveWeightsCache>());
        simulation.Setup(Showdown, room.bucket!, null, null);
        // Advances the simulation in small steps, as a screen does.
        for (var left = TimeSpan.FromHours(1); left > Showdown.LeaderboardEndTime - Now; left -= TimeSpan.FromSeconds(7))
            simulation.ProgressTill(left, room);
        // The loop counts the time left downwards and stops before the target; this last step
        // lands on it exactly. At the room's end that makes 515 calls, from 3600 seconds left down
        // to 2, and then one with 0.
        simulation.ProgressTill(Showdown.LeaderboardEndTime - Now, room);
        room.players.AddRange(simulation.AiPlayerEntries);
        ShowdownUtils.SortPlayersList(room, Profile.morvicData!.clide);
        return room;
    }

    static IEnumerable<(string, int)> Ranking(ShowdownTO room) =>
        room.players.Select(player => (player.clide, ShowdownUtils.GetTotalScore(player)));

    [Theory]
    [InlineData(200)]
    [InlineData(650)]
    [InlineData(1000)]
    public void A_showdown_ends_with_the_ranking_that_the_player_saw_last_and_rewards_that_rank(int score)
    {
        BeginShowdown();
        Assert.True(Join(song).IsSuccessful);
        Assert.Equal("mocked_event_songLeaderboard_1_0_1_02", Showdown.LeaderboardId);
        Now = Now.AddMinutes(10);
        // A good play raises the player's skill rating. The rivals must stay the same.
        Play(song, template, score);
        Play(song, template, score / 2);
        // Two of the three attempts are used, and the lower second score doesn't replace the
        // first.
        Assert.Equal((1, score), (Showdown.NumAttemptsLeft, Showdown.BestScoreInt));
        Reload();
        Begin();
        Refuses(ErrorCodes.SongLeaderboardEvent_CanNotPlaySong, new RhythmGameStarted_MorvicAudit(Root) { song = Beatmaps[1],
            uniqueId = "play", associatedLiveOpsEvent = template }, owned: Beatmaps[1]);
        Assert.Equal(ErrorCodes.Showdown_InvalidEndState, EndRoom().Error);

        Now = Showdown.LeaderboardEndTime;
        var shown = Watch();
        Assert.Equal(12, shown.players.Count);
        Events.Clear();
        Assert.True(EndRoom().IsSuccessful);
        Assert.Equal(Ranking(shown), Ranking(Assert.Single(Events.OfType<ShowdownEndedResultsEvent>()).ShowdownInstance));
        // FindIndex takes the first player with this score. That is also right for a tie, since
        // equal scores share the better rank.
        var rank = shown.players.FindIndex(player => ShowdownUtils.GetTotalScore(player) == score) + 1;
        // Ranks below 5 have no tier of their own but still get one ticket, hence the lower limit
        // of 1.
        Assert.Equal((rank, Math.Max(1, 6 - rank)), (Showdown.LeaderboardEndedPosition, Balance(Tickets)));
        Assert.Equal(ErrorCodes.SongLeaderboardEvent_InvalidEndState, EndRoom().Error);
        Assert.Equal(ErrorCodes.SongLeaderboardEvent_InvalidJoinState, Join(song).Error);
    }

    /// <summary>
    /// Gives the player the song first, so that the refusal can't be due to a missing song.
    /// </summary>
    void Refuses(int error, MorvicCmdAudit audit, BeatmapTemplate owned)
    {
        Win([owned]);
        Refuses(error, audit);
    }

    [Theory]
    [InlineData(-5)]
    [InlineData(9)]
    public void The_expiry_time_of_a_showdowns_song_bundle_depends_on_the_players_time_zone(int hoursFromGreenwich)
    {
        template.useLocalTime = true;
        BeginInSeason();
        Profile.morvicData!.offsetFromUTC = TimeSpan.FromHours(hoursFromGreenwich);
        var run = Assert.Single(Get<LiveOpsEventSchedules>().CalculateGamesAtTime(Now));
        // A player ahead of UTC reaches the end earlier: with 9 hours the event ends on Tuesday at
        // 15:00 UTC, with -5 on Wednesday at 05:00. The bundle expires twelve hours later.
        Assert.Equal(Monday.AddDays(2).AddHours(-hoursFromGreenwich), run.EndTime);
        Assert.Equal(
            run.EndTime + template.eventEndedCooloffDuration,
            Get<LeaderboardEventBundleBoxSystem>().GetBundleShopItem(template).ExpiryTime);
    }

    [Fact]
    public void Songs_of_a_past_or_already_played_day_cannot_be_used_to_join_a_showdown()
    {
        BeginShowdown();
        Assert.Equal(Beatmaps.Take(4), Showdown.GetSongsToJoinWith());
        Assert.True(Join(song).IsSuccessful);
        // Joining uses up both songs of the current day, not just the chosen one, while the next
        // day's songs are already listed.
        Assert.Equal(Beatmaps[2..4], Showdown.GetSongsToJoinWith());
        Now = Showdown.GetCurrentSegmentEndTime();
        UpdateEvents();
        Assert.Equal(Beatmaps[2..4], Showdown.GetSongsToJoinWith());
        // The event is over but still active during its cooloff, so Showdown can be found and has
        // an empty list.
        Now = Showdown.EventEndTime;
        UpdateEvents();
        Assert.Empty(Showdown.GetSongsToJoinWith());
    }

    [Fact]
    public void A_requirement_can_check_which_songs_of_a_showdown_the_player_owns()
    {
        const LeaderboardEventSongOwnershipStatus Any = LeaderboardEventSongOwnershipStatus.Any,
            Owned = LeaderboardEventSongOwnershipStatus.Owned, NotOwned = LeaderboardEventSongOwnershipStatus.NotOwned;
        bool IsMet(LeaderboardEventSongOwnershipStatus one, LeaderboardEventSongOwnershipStatus two) =>
            Get<Requirements>().IsRequirementsMet(new()
            {
                requirements = [new RequireEvent_SongLeaderboard { songOneOwnershipStatus = one, songTwoOwnershipStatus = two }],
            });

        BeginShowdown();
        // The player owns only the first of the day's two songs. Any accepts either state, so the
        // third check fails on the second song alone.
        Assert.Equal((true, false, false), (IsMet(Owned, NotOwned), IsMet(NotOwned, Any), IsMet(Any, Owned)));
        // The song has left the game.
        template.segments[0].beatmaps[0].beatmap = null!;
        // A song that is missing counts as not owned, although the player won it before.
        Assert.Equal((false, true), (IsMet(Owned, Any), IsMet(NotOwned, Any)));
    }

    [Fact]
    public void A_play_that_ends_in_time_counts_even_if_the_server_processes_it_late()
    {
        BeginShowdown();
        Assert.True(Join(song).IsSuccessful);
        StartPlay(song, template);
        Now = Showdown.LeaderboardEndTime.AddSeconds(-1);
        // The play ends one second before the room does and is processed three seconds after it.
        // The delay is set after the start so that it affects the end only.
        Delay = TimeSpan.FromSeconds(4);
        Do(new RhythmGameEnded_MorvicAudit(Root)
        {
            song = song, resultType = SongResultType.TotallyComplete, score = new(Root) { normalizedScore = 0.5, absoluteScore = 500 },
        });
        Assert.Equal(500, Showdown.BestScoreInt);
    }

    [Fact]
    public void Each_spin_of_the_wheel_uses_up_one_ticket()
    {
        BeginShowdown();
        Refuses(ErrorCodes.SongLeaderboardEvent_CanNotAffordToClaim, new ClaimLeaderboardEventReward_MorvicAudit { game = template });
        Get<UserCurrencies>().Increase(Tickets, 40, null);
        for (var left = 39; left >= 0; left--)
        {
            Do(new ClaimLeaderboardEventReward_MorvicAudit { game = template });
            Assert.Equal(left, Balance(Tickets));
        }
        // The unique reward of 1000 comes once within the forty spins, and the other 39 give 10
        // each. The total is therefore the same in whatever order the wheel draws.
        Assert.Equal(1000 + 390, Balance(Soft));

        // With the unique reward already won and no repeatable tier, nothing is left to win, so
        // having a ticket isn't enough.
        template.gachaRewards!.repeatableTiers = [];
        Get<UserCurrencies>().Increase(Tickets, 1, null);
        Refuses(ErrorCodes.SongLeaderboardEvent_InvalidClaimState, new ClaimLeaderboardEventReward_MorvicAudit { game = template });
    }

    [Fact]
    public void A_player_who_returns_after_a_showdown_sees_their_rank_and_loses_the_remaining_tickets()
    {
        BeginShowdown();
        Assert.True(Join(song).IsSuccessful);
        Play(song, template, 1000);
        Get<UserCurrencies>().Increase(Tickets, 2, null);
        Now = template.endTime.AddDays(30);
        Reload();
        Begin();
        UpdateEvents();
        Assert.Equal((1, 0), (Assert.Single(Events.OfType<ShowdownEndedEvent>()).Rank, Balance(Tickets)));
        // The leftover tickets aren't exchanged for spins, and their loss isn't shown to the
        // player as a transaction either.
        Assert.Equal(0, Balance(Soft));
        Assert.DoesNotContain(Get<UserTransactions>().GetUnseenSteps<CurrencyTransactionStep>(), step => step.Currency == Tickets);
    }

    [Fact]
    public void Tickets_are_kept_when_another_event_uses_the_same_kind_of_tickets()
    {
        template.initialTickets = 2;
        var next = Create(2, Monday.AddDays(1), Monday.AddDays(3));
        next.initialTickets = 1;
        LiveOpsEvents = [template, next];
        BeginShowdown();
        Get<UserCurrencies>().Increase(Tickets, 5, null);
        Now = Monday.AddDays(1);
        UpdateEvents();
        // Two initial tickets and five added ones make 7. The second showdown adds none, because
        // the player already has some.
        Assert.Equal(7, Balance(Tickets));
        // This is 14.4 hours after the first showdown's end and so past its twelve hours of
        // cooloff. It is removed, but the tickets stay because the second showdown still uses
        // them.
        Now = Monday.AddDays(2.6);
        UpdateEvents();
        Assert.Equal((1, 7), (Get<UserLiveOpsEvents>().ActiveEvents.Count, Balance(Tickets)));
    }

    [Fact]
    public void An_overlapping_showdown_gives_its_initial_tickets_only_to_players_who_have_none()
    {
        var next = Create(2, Monday.AddDays(1), Monday.AddDays(3));
        next.initialTickets = 1;
        LiveOpsEvents = [template, next];
        BeginShowdown();
        Now = Monday.AddDays(1);
        UpdateEvents();
        // The first showdown gives no tickets here, so the balance is 0 when the second starts,
        // and its one ticket is added.
        Assert.Equal((2, 1), (Get<UserLiveOpsEvents>().ActiveEvents.Count, Balance(Tickets)));
    }

    [Fact]
    public void Attempts_are_sold_only_for_a_room_that_is_still_open()
    {
        BeginShowdown();
        Get<UserCurrencies>().Increase(Hard, 100, null);
        BuyAttemptForLeaderboardEvent_MorvicAudit buy = new() { game = template };
        Refuses(ErrorCodes.SongLeaderboardEvent_BuyTicketState, buy);
        Assert.True(Join(song).IsSuccessful);
        Do(buy);
        Assert.Equal((90, 4), (Balance(Hard), Showdown.NumAttemptsLeft));
        // Selling stops as soon as the wrap-up starts, though 90 gems are left.
        Now = Showdown.LeaderboardWrapUpStartTime;
        Refuses(ErrorCodes.SongLeaderboardEvent_BuyTicketState, buy);
    }

    /// <summary>
    /// The columns are tickets per spin, tickets owned, spins, tickets sold and price. Two spins
    /// need 6 tickets; with 1 owned, 5 are missing, and 5/6 of 60 gems is 50. With nothing missing
    /// one ticket is still sold, for 60/6 = 10. For five spins, 2/15 of 1 gem is charged as 1.
    /// </summary>
    [Theory]
    [InlineData(3, 2, 1, 1, 10)]
    [InlineData(3, 1, 2, 5, 50)]
    [InlineData(3, 6, 2, 1, 10)]
    [InlineData(3, 13, 5, 2, 1)]
    [InlineData(3, 14, 5, 1, 1)]
    public void A_spin_offer_sells_the_missing_tickets_but_at_least_one(int cost, int owned, int spins, int sold, int price)
    {
        template.spinTicketCost!.amount = cost;
        BeginShowdown();
        Get<UserCurrencies>().Increase(Hard, 100, null);
        Get<UserCurrencies>().Increase(Tickets, owned, null);
        Do(new BuyTicketForLeaderboardEvent_MorvicAudit { game = template, spinCount = spins });
        Assert.Equal((owned + sold, 100 - price), (Balance(Tickets), Balance(Hard)));
        Refuses(ErrorCodes.SongLeaderboardEvent_BuyTicketState, new BuyTicketForLeaderboardEvent_MorvicAudit { game = template,
            spinCount = 3 });
    }

    [Fact]
    public void The_first_song_for_a_showdown_is_free_and_further_songs_cost_gems()
    {
        FtueFlag given = new(Root) { id = 1 };
        Config.FtueFlags = [given];
        Config.LiveOpsLeaderboardEventSettings.ftureFirstFreeSongGivenFlag = given;
        BeginInSeason();
        // BeginShowdown isn't used here because it would give the player the song.
        UpdateEvents();
        Assert.Equal(ErrorCodes.SongNotOwned, Join(song).Error);
        Do(new BuySongForLeaderboardEvent_MorvicAudit { beatmap = song });
        Refuses(ErrorCodes.SongLeaderboardEvent_InvalidSongToBuy, new BuySongForLeaderboardEvent_MorvicAudit { beatmap = song });
        // Song 2 belongs to the second day. Song 1 is on sale today, but the free purchase has
        // been used up and the player has no gems for its price of 20.
        Refuses(ErrorCodes.SongLeaderboardEvent_InvalidSongToBuy, new BuySongForLeaderboardEvent_MorvicAudit { beatmap = Beatmaps[2] });
        Refuses(ErrorCodes.SongLeaderboardEvent_CanNotAfford, new BuySongForLeaderboardEvent_MorvicAudit { beatmap = Beatmaps[1] });
        Assert.True(Join(song).IsSuccessful);
    }

    [Fact]
    public void A_box_of_event_songs_can_only_be_bought_while_it_has_songs_to_give()
    {
        Config.FeatureFlags.LeaderboardEventGachaPurchaseFlowEnabled = new(Root) { matches = [new(Root)] };
        Config.ShopSettings.LeaderboardEventBundleSettings =
            new(Root) { songCount = 3, boxPurchaseCurrency = Hard, additionalRewards = [Reward(Soft, 5)] };
        template.playlistBundleGemCost = 40;
        BeginShowdown();
        Get<UserCurrencies>().Increase(Hard, 100, null);
        Do(new BuyLeaderboardEventBundleBox_MorvicAudit { eventTemplate = template });
        // The box gives three songs and the player already owns one of the four, so it completes
        // the set. The second purchase then fails for lack of songs, not gems, as 60 are left for
        // a price of 40.
        Assert.Equal((60, 5, true), (Balance(Hard), Balance(Soft), Beatmaps[..4].All(Owns)));
        Refuses(ErrorCodes.ShopThemedBoxes_NoMatches, new BuyLeaderboardEventBundleBox_MorvicAudit { eventTemplate = template });
    }

    [Fact]
    public void Players_with_equal_scores_share_a_rank()
    {
        ShowdownTO room = new(Root) { players = [.. new[] { ("a", 400), ("b", 100), ("me", 400),
            ("c", 500) }.Select(player => new ShowdownPlayerEntry(Root) { clide = player.Item1,
            scores = [new(Root) { score = player.Item2 }] })] };
        // Among equal scores the given player comes first, though "a" was listed earlier. The rank
        // after a tie skips ahead: two players at 2 are followed by 4.
        ShowdownUtils.SortPlayersList(room, "me");
        Assert.Equal(["c", "me", "a", "b"], room.players.Select(player => player.clide));
        Assert.Equal([1, 2, 2, 4], room.players.Select(player => ShowdownUtils.FindPositionOfClide(room, player.clide)));
    }
}
