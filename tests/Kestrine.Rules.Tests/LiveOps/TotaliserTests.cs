/*
 * Plays a totaliser event, in which songs on offer earn points that unlock a ladder of rewards,
 * and checks points, gems and refusals along the way. The constructor puts one event template and
 * its settings into the configuration; BeginTotaliser then wins songs, hands out 1000 gems and
 * updates the events so that the event is there. Tests send commands through Do, or expect an
 * error code through Refuses, and read the outcome from Totaliser and the balances. Tests that
 * alter the template do so before they call BeginTotaliser.
 */
using Kestrine.Rules.Rewards;

namespace Kestrine.Rules.Tests.LiveOps;

/// <summary>The tested totaliser event has eight songs, five of them on offer, and a ladder to 1000 points.</summary>
public class TotaliserTests : EventsTest
{
    readonly LiveOpsTotaliserEventTemplate template;

    public TotaliserTests()
    {
        LiveOpsEventSongSelectionGroup any = new(Root) { id = 1, weightings = [new(Root) { weighting = 1 },
            new(Root) { grade = Bronze, weighting = 2 }] };
        LiveOpsEventSongSelectionGroupSet groups = new(Root) { id = 1, selections = [new(Root) { selectionGroup = any, weighting = 1 }] };
        Config.LiveOpsEventSongSelectionGroups = [any];
        Config.LiveOpsEventSongSelectionGroupSets = [groups];
        Config.SongCurationSettings.historyLength = 20;
        Config.SongCurationSettings.repeatsAllowed = 2;
        // Each reward pays as much soft currency as the points it requires, so a balance tells
        // which rewards were given: 350 can only be the first two, and the whole ladder pays 2500.
        template = new(Root)
        {
            id = 1, idLabel = "totaliser", startTime = Monday, endTime = Monday.AddDays(2), refreshDuration = TimeSpan.FromHours(8),
                singleSongSwapGemCost = 5, refreshAllSongsGemCost = 15,
            songSelectionCriteria = new(Root) { numSongs = 5, selectionGroupSet = groups },
            rewards = [.. new[] { 100, 250, 450, 700, 1000 }.Select(points => new TotaliserReward(Root) { countRequired = points,
            reward = Reward(Soft, points) })],
        };
        LiveOpsEvents = [template];
        FtueFlag firstRefresh = new(Root) { id = 1 };
        Config.FtueFlags = [firstRefresh];
        var settings = Config.LiveOpsTotaliserEventSettings;
        (settings.pointsCurrency, settings.boostersCurrency, settings.boosterPointsMultiplier) = (EventPoints, Boosters, 1.5f);
        (settings.gemPointsBoostMultiplier, settings.gemPointsBoostCost, settings.ftueFirstSongRefreshFreeFlagUsed) = (2, 10, firstRefresh);
        // Finishing a song adds 20 points with a gold grade and 10 otherwise, on top of the points
        // from event notes. Expected balances below include this, for example 80 + 10 = 90.
        settings.songEndPoints = [new(Root) { Grade = Gold, Value = 20 }, new(Root) { Value = 10 }];
    }

    /// <summary>
    /// Looked up at each use instead of being kept in a field, so a test that reloads the game
    /// reads the current state. It is there only after BeginTotaliser.
    /// </summary>
    LiveOpsTotaliserEvent Totaliser => Get<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>()!;
    LiveOpsTotaliserEvent_RefreshBeatmaps_MorvicAudit Refresh => new() { game = template };
    LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAudit Claim(int index) => new() { game = template, rewardIndex = index };

    /// <summary>
    /// The songs are won before the events are updated, so that the offer can be filled from them.
    /// With eight songs three are left over for swaps; with five, each owned song is on offer and
    /// nothing can replace it.
    /// </summary>
    void BeginTotaliser(int songs = 8)
    {
        Begin();
        Win(Beatmaps[..songs]);
        Get<UserCurrencies>().Increase(Hard, 1000, null);
        UpdateEvents();
    }

    /// <summary>
    /// The second check catches a song that is offered twice, which the count alone would let
    /// through.
    /// </summary>
    void CheckOffer(int count)
    {
        Assert.Equal(count, Totaliser.NumPlayableBeatmaps);
        Assert.Equal(count, Totaliser.GetPlayableBeatmaps().Distinct().Count());
    }

    /// <summary>
    /// Follows one player up the whole ladder: 90 points after the first song, 180 after the boost,
    /// and the top at 1000 after the last one. Purchases are tried both where they help and where
    /// they would change nothing.
    /// </summary>
    [Fact]
    public void A_player_can_earn_every_reward_of_the_event_but_cannot_make_useless_purchases()
    {
        BeginTotaliser();
        CheckOffer(5);
        var played = Totaliser.GetPlayableBeatmaps()[0];
        Play(played, template, eventPoints: 80);
        // 80 points from notes and 10 for finishing make 90, just short of the first reward at
        // 100.
        Assert.Equal((90, 0), (Balance(EventPoints), Totaliser.GetClaimableRewards().Count));
        CheckOffer(4);

        // Songs are swapped for others that weren't on offer, as long as there are any.
        for (var swap = 0; swap < 20; swap++)
        {
            // Four songs are on offer, one was played and three are spare. Twenty swaps are far
            // more than three, so songs that were swapped out must be able to return.
            var song = Totaliser.GetPlayableBeatmaps()[swap % 4];
            var before = Balance(Hard);
            Do(new LiveOpsTotaliserEvent_SwapBeatmap_MorvicAudit { game = template, beatmap = song });
            Assert.Equal((false, before - 5), (Totaliser.IsBeatmapActive(song), Balance(Hard)));
            CheckOffer(4);
        }
        Assert.Equal(4, Totaliser.GetPlayableBeatmaps().Count);
        // The song chosen here is not on offer, so there is nothing to swap.
        Refuses(ErrorCodes.TotaliserEvent_PayToSwapSongState, new LiveOpsTotaliserEvent_SwapBeatmap_MorvicAudit
        {
            game = template, beatmap = Beatmaps.First(song => !Totaliser.IsBeatmapActive(song)),
        });

        LiveOpsTotaliserEvent_BoostSongPoints_MorvicAudit boost = new() { game = template, beatmap = played };
        // Earlier events are cleared so that the single unlocked reward found below must come from
        // the boost.
        Events.Clear();
        Do(boost);
        // The boost doubles the 90 points of the song to 180. That passes 100 but not 250, so only
        // the reward with index 0 is unlocked.
        Assert.Equal((180, 0), (Balance(EventPoints), Assert.Single(Events.OfType<TotaliserEventRewardUnlockedEvent>()).RewardIndex));
        // The points of a song can be boosted only once, even though the ladder still has room.
        Refuses(ErrorCodes.TotaliserEvent_PayToSwapSongState, boost);

        Do(Refresh);
        // A refresh fills the offer up to five songs again, whereas swaps left it at four.
        CheckOffer(5);
        Refuses(ErrorCodes.TotaliserEvent_ClaimReward, Claim(1));
        var last = Totaliser.GetPlayableBeatmaps()[1];
        Play(last, template, eventPoints: 900);
        // 180 + 900 + 10 would be 1090, but the balance stops at the last step of the ladder.
        Assert.Equal(1000, Balance(EventPoints));
        Assert.Equal([0, 1, 2, 3, 4], Totaliser.GetClaimableRewards());
        for (var index = 0; index < 5; index++)
        {
            Do(Claim(index));
            Refuses(ErrorCodes.TotaliserEvent_ClaimReward, Claim(index));
        }
        Assert.Equal(2500, Balance(Soft));
        // At the top of the ladder, further points have no use, so no booster is spent.
        Get<UserCurrencies>().Increase(Boosters, 1, null);
        Play(Totaliser.GetPlayableBeatmaps()[0], template, eventPoints: 50);
        Assert.Equal(1, Balance(Boosters));
        // This song has not been boosted yet, so the refusal comes from the full ladder and not
        // from an earlier boost.
        Refuses(ErrorCodes.TotaliserEvent_PayToSwapSongState, new LiveOpsTotaliserEvent_BoostSongPoints_MorvicAudit { game = template,
            beatmap = last });
    }

    /// <summary>
    /// Refreshes and swaps are refused as long as the five owned songs are the five on offer, and
    /// become possible with a sixth.
    /// </summary>
    [Fact]
    public void The_songs_on_offer_cannot_be_refreshed_for_gems_if_no_other_songs_are_available()
    {
        BeginTotaliser(songs: 5);
        // The first refresh is free, even if it brings no other songs.
        Do(Refresh);
        CheckOffer(5);
        Refuses(ErrorCodes.TotaliserEvent_RefreshSongsState, Refresh);
        // Beatmaps[0] is on offer here, as all five owned songs are, so only the lack of a
        // replacement can stop the swap.
        Refuses(ErrorCodes.TotaliserEvent_PayToSwapSongState, new LiveOpsTotaliserEvent_SwapBeatmap_MorvicAudit { game = template,
            beatmap = Beatmaps[0] });
        Win([Beatmaps[5]]);
        Do(Refresh);
        // One paid refresh takes 15 of the 1000 gems, which also shows that the first one was free
        // and the refused one cost nothing. The sixth song must have come in.
        Assert.Equal((985, true), (Balance(Hard), Totaliser.IsBeatmapActive(Beatmaps[5])));
    }

    [Fact]
    public void Paid_or_late_song_refreshes_do_not_shift_the_times_of_scheduled_refreshes()
    {
        BeginTotaliser();
        Do(Refresh);
        Assert.Equal(Now.AddHours(8), Totaliser.NextRefreshTime);
        Config.LiveOpsTotaliserEventSettings.keepSongRefreshTimeWhenSkipping = true;
        Do(Refresh);
        Assert.Equal((Now.AddHours(8), 985), (Totaliser.NextRefreshTime, Balance(Hard)));
        // By hour 23 the refreshes of hours 8 and 16 have been missed. One command makes up for
        // both: the next time is hour 24, not 23 + 8 = 31, and the balance stays at 985 because a
        // refresh that is due costs nothing.
        var next = Now.AddHours(24);
        Now = Now.AddHours(23);
        Do(Refresh);
        Assert.Equal((next, 985), (Totaliser.NextRefreshTime, Balance(Hard)));
    }

    [Fact]
    public void A_scheduled_refresh_does_not_use_up_the_free_refresh()
    {
        BeginTotaliser();
        Now = Now.AddHours(8);
        // The first refresh is due after eight hours, the second uses up the free one, and only
        // the third costs 15 gems.
        Do(Refresh);
        Do(Refresh);
        Assert.Equal(1000, Balance(Hard));
        Do(Refresh);
        Assert.Equal(985, Balance(Hard));
    }

    /// <summary>If an event refreshes its songs every millisecond, calculating the refreshes one by one would take for ever.</summary>
    [Fact]
    public void The_next_refresh_time_is_calculated_quickly_even_for_a_tiny_interval()
    {
        template.refreshDuration = TimeSpan.FromMilliseconds(1);
        // A hundred years hold about three trillion intervals of a millisecond, far too many to
        // step through.
        template.startTime = Monday.AddYears(-100);
        BeginTotaliser();
        Assert.Equal(Now, Totaliser.NextRefreshTime);
    }

    [Fact]
    public void An_already_owned_reward_can_be_claimed_only_if_a_fallback_reward_replaces_it()
    {
        // BeginTotaliser wins Beatmaps[0], so the player owns this reward before reaching it.
        template.rewards[0].reward = new BeatmapRewardTemplate(Root) { Beatmap = Beatmaps[0] };
        BeginTotaliser();
        Play(Totaliser.GetPlayableBeatmaps()[0], template, eventPoints: 100);
        // The 110 points are enough for the first reward at 100, so it is missing only because the
        // song is already owned.
        Assert.Empty(Totaliser.GetClaimableRewards());
        Refuses(ErrorCodes.TotaliserEvent_ClaimReward, Claim(0));
        Config.LiveOpsTotaliserEventSettings.secondaryCosmeticsFallbackReward = Reward(Soft, 33);
        Do(Claim(0));
        Assert.Equal(33, Balance(Soft));
    }

    [Fact]
    public void Unclaimed_rewards_are_given_at_the_end_of_the_event()
    {
        BeginTotaliser();
        Play(Totaliser.GetPlayableBeatmaps()[0], template, eventPoints: 260);
        Do(Claim(0));
        Now = template.endTime.AddDays(90);
        Reload();
        Begin();
        UpdateEvents();
        // 260 + 10 = 270 points reach the rewards of 100 and 250. The first was claimed by hand
        // and the second is given at the end, which makes 350; the event counts both.
        Assert.Equal((350, 2), (Balance(Soft), Assert.Single(Events.OfType<TotaliserEventEndedEvent>()).RewardsClaimed));
    }

    [Fact]
    public void A_booster_multiplies_the_note_points_of_one_play()
    {
        BeginTotaliser();
        Get<UserCurrencies>().Increase(Boosters, 1, null);
        // The booster applies to the points from notes only: 5 × 1.5 = 7.5, rounded to 8, plus 20
        // for a gold grade gives 28.
        Play(Totaliser.GetPlayableBeatmaps()[0], template, score: 950, eventPoints: 5);
        // 7.5 points are rounded to 8.
        Assert.Equal((28, 0), (Balance(EventPoints), Balance(Boosters)));
        // Without points from event notes, finishing the song gives none either.
        Play(Totaliser.GetPlayableBeatmaps()[0], template, eventPoints: 0);
        Assert.Equal(28, Balance(EventPoints));
        Refuses(ErrorCodes.TotaliserEvent_NotPlayableBeatmap, new RhythmGameStarted_MorvicAudit(Root)
        {
            song = Beatmaps.First(song => !Totaliser.IsBeatmapActive(song)), uniqueId = "play", associatedLiveOpsEvent = template,
        });
    }

    /// <summary>
    /// The four cases withdraw each of the songs that are left on offer after one was played.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void A_withdrawn_song_is_replaced_by_a_song_that_was_not_played_in_the_event_yet(int index)
    {
        BeginTotaliser();
        var played = Totaliser.GetPlayableBeatmaps()[0];
        Play(played, template, eventPoints: 10);
        var gone = Totaliser.GetPlayableBeatmaps()[index];
        Songs.BanGroups = [new(Root) { id = "withdrawn", blanketBanned = true }];
        gone.Song!.banGroup = Songs.BanGroups[0];
        // The ban is set while the event is running, and the offer is looked at only after the
        // game was loaded and begun again.
        Reload();
        Begin();
        CheckOffer(4);
        // Of the eight songs, three were neither played nor on offer, so the gap can be filled
        // without bringing back the played one.
        Assert.Equal((false, false), (Totaliser.IsBeatmapActive(gone), Totaliser.IsBeatmapActive(played)));
    }
}
