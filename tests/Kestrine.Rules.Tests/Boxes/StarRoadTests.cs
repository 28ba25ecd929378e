namespace Kestrine.Rules.Tests.Boxes;

public class StarRoadTests : BoxesTest
{
    public StarRoadTests()
    {
        FirstVenue.numCampaignSongs = 4;
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }), (100, new VenueRewardTemplate(Root) { Venue = SecondVenue }),
            (110, new CurrencyRewardTemplate(Root) { Currency = Hard, Amount = 5 }),
            (120, new GachaBoxRewardTemplate(Root) { GachaBox = SongBox }));
    }

    StarMilestoneTemplate BoxMilestone => Config.StarMilestones[3];

    /// <summary>Changes the player's stars as the end of a play does.</summary>
    Transaction SetStars(int stars)
    {
        var before = Balance(Stars);
        var transaction = Get<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);
        Get<UserCurrencies>().Set(Stars, stars, null);
        if (stars > before)
        {
            Get<UserStarMilestones>().Cmd_CalculateMilestoneChanges(transaction, before, stars);
            Get<UserStarMilestones>().Cmd_EnsureMilestoneGachaBoxesAreGenerated();
        }
        else Get<StarMilestonesSystem>().Cmd_RecalculateMilesStonesDueToStarLoss();
        transaction.Complete();
        return transaction;
    }

    [Fact]
    public void A_venue_opens_as_soon_as_the_player_has_enough_stars_but_a_milestones_box_must_be_claimed()
    {
        Begin();
        SetStars(95);
        Assert.Equal(FirstVenue, Get<UserStarMilestones>().CurrentVenue);
        Assert.Equal(4, Get<CampaignSongsSystem>().NumCampaignSongsInUserRank);

        var play = SetStars(130);
        Assert.Equal(SecondVenue, play.FindAllStepsOfType<VenueUnlockedTransactionStep>().Single().Venue);
        Assert.Equal(SecondVenue, Get<UserStarMilestones>().CurrentVenue);
        Assert.Equal(8, Get<CampaignSongsSystem>().NumCampaignSongsInUserRank);
        Assert.True(Get<StarMilestonesSystem>().HasAnyRewardToClaim(130));
        Assert.Empty(Get<UserBeatmaps>().Songs);

        Reload();
        Do(new ClaimStarMilestone_MorvicAudit { milestone = BoxMilestone });
        Assert.Single(Get<UserBeatmaps>().Songs);
        Refuses(2952, new ClaimStarMilestone_MorvicAudit { milestone = BoxMilestone });
        Assert.False(Get<StarMilestonesSystem>().HasAnyRewardToClaim(130));
    }

    /// <summary>Two boxes must change: one in a slot, and one that waits for a free slot.</summary>
    [Fact]
    public void Boxes_for_songs_of_the_current_venue_get_new_songs_when_the_venue_changes()
    {
        VenueTemplate third = new(Root) { id = 3, idLabel = "third", numCampaignSongs = 8 };
        (FirstVenue.numCampaignSongs, SecondVenue.numCampaignSongs) = (2, 5);
        Config.Venues = [.. Config.Venues, third];
        SetMilestones([.. Config.Venues
            .Select((venue, i) => (i * 100, (BaseRewardTemplate)new VenueRewardTemplate(Root) { Venue = venue }))]);
        SongBox.BeatmapPicker!.SelectionGroups = [new() { CurrentVenueSongs = true, BeatmapCount = -1 }];
        Begin();
        SetStars(100);
        Get<UserCampaignGachaBoxSlots>().Cmd_RefreshNextGachaBox();
        Earn(SlotAmount);
        Assert.Equal([true, true], AreFrom(Beatmaps[2..5]));
        SetStars(200);
        Assert.Equal([true, true], AreFrom(Beatmaps[5..]));

        IEnumerable<bool> AreFrom(BeatmapTemplate[] songs) =>
            new[] { SlotState.slots[0].gachaBox, SlotState.nextGachaBoxForSlot }.Select(
                box => box?.beatmapSelection is { beatmaps: [{ } song] } && songs.Contains(song));
    }

    /// <summary>When songs are added to the game, the same venues need more stars.</summary>
    [Fact]
    public void A_reached_venue_stays_open_when_it_later_requires_more_stars()
    {
        Begin();
        SetStars(105);
        Config.StarMilestones[1].starsRequired = 115;
        Reload();
        Begin();
        Assert.Equal(SecondVenue, Get<UserStarMilestones>().CurrentVenue);
        Assert.Equal(8, Get<CampaignSongsSystem>().NumCampaignSongsInUserRank);

        // When the player reaches the venue's new number of stars, the venue isn't unlocked again.
        Assert.Empty(SetStars(130).FindAllStepsOfType<VenueUnlockedTransactionStep>());
        Assert.Equal(SecondVenue, Get<UserStarMilestones>().CurrentVenue);
    }

    [Fact]
    public void Milestone_rewards_are_not_given_again_when_lost_stars_are_regained()
    {
        Begin();
        SetStars(130);
        Do(new ClaimStarMilestone_MorvicAudit { milestone = BoxMilestone });
        Reload();
        // Currency from milestones is given automatically at the next start.
        Begin();
        Assert.Equal(5, Balance(Hard));

        SetStars(60);
        Assert.Equal(FirstVenue, Get<UserStarMilestones>().CurrentVenue);
        Refuses(2951, new ClaimStarMilestone_MorvicAudit { milestone = BoxMilestone });
        SetStars(130);
        Assert.Equal(SecondVenue, Get<UserStarMilestones>().CurrentVenue);
        Refuses(2952, new ClaimStarMilestone_MorvicAudit { milestone = BoxMilestone });
        Reload();
        Begin();
        Assert.Equal((5, 1), (Balance(Hard), Get<UserBeatmaps>().Songs.Count));
        Assert.Empty(Profile.starMilestoneGachaBoxesData!.gachaBoxes);
    }

    /// <summary>Earlier, a milestone for which no song was left counted as claimed, but the player got nothing.</summary>
    [Fact]
    public void A_milestone_gives_a_replacement_when_no_song_is_left()
    {
        Begin();
        Win(Beatmaps);
        SetStars(130);
        Assert.True(Get<StarMilestonesSystem>().HasAnyRewardToClaim(130));
        Do(new ClaimStarMilestone_MorvicAudit { milestone = BoxMilestone });
        Assert.Equal(7, Balance(Hard));

        Config.CaseSettings.songRewardReplacements = [];
        Get<UserStarMilestones>();
        Profile.starMilestoneData!.claimedMilestones = [];
        Refuses(2513, new ClaimStarMilestone_MorvicAudit { milestone = BoxMilestone });
    }

    /// <summary>Earlier, a milestone could show a box with a song, and then give something of less value.</summary>
    [Fact]
    public void A_milestone_shows_its_song_box_until_no_song_is_left_for_it_and_then_a_card_box()
    {
        Config.StarMilestoneConfig.VenueGachaBoxFallbackBox = CardBox;
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }), (50, new GachaBoxRewardTemplate(Root) { GachaBox = SongBox }),
            (100, new VenueRewardTemplate(Root) { Venue = SecondVenue }), (120, new GachaBoxRewardTemplate(Root) { GachaBox = SongBox }));
        Begin();
        // The venue's last song is in a slot's box, but a milestone's box may still take it from there.
        Win(Beatmaps[..3]);
        Earn(SlotAmount);
        Assert.Contains(Beatmaps[3], Get<CampaignGachaBoxesSystem>().GetBeatmapsFromActiveSlots());
        Assert.Equal([null, null], FindInstead());
        Win(Beatmaps[3..4]);
        Assert.Equal([CardBox, null], FindInstead());
        Win(Beatmaps[4..]);
        Assert.Equal([CardBox, CardBox], FindInstead());
        SetStars(50);
        Assert.Equal([CardBox, CardBox], FindInstead());
        Do(new ClaimStarMilestone_MorvicAudit { milestone = Config.StarMilestones[1] });
        Assert.Equal(CardBox, Get<UserTransactions>().GetUnseenSteps<GachaBoxTransactionStep>().Single().GachaBox!.box);

        GachaBoxTemplate?[] FindInstead() => [.. new[] { 1, 3 }.Select(milestone =>
            (Get<StarMilestoneGachaBoxSystem>().FindReplacement(Config.StarMilestones[milestone]) as GachaBoxRewardTemplate)?.GachaBox)];
    }

    [Theory]
    [InlineData(new int[0], new[] { 100 })]
    [InlineData(new[] { 30 }, new[] { 30, 60 })]
    [InlineData(new[] { 10, 10, 25, 40 }, new[] { 10, 25, 40, 55 })]
    public void The_star_road_ends_with_an_extra_group_beyond_its_last_milestone(int[] milestones, int[] groups)
    {
        SetMilestones([.. milestones.Select(stars => (stars, (BaseRewardTemplate)new CurrencyRewardTemplate(Root)))]);
        var road = Get<StarMilestonesSystem>().MilestoneGroups;
        Assert.Equal(groups, road.Select(group => group.StarsRequired));
        Assert.True(road[^1].IsLastMilestoneGroup);
    }
}
