namespace Kestrine.Rules.Tests.Boxes;

public class WholeCampaignTests() : BoxesTest(songCount: 24)
{
    /// <summary>
    /// Plays until long after the last song is won: earns coins, sometimes likes a song, and opens boxes. Whatever happens, each box must
    /// open after its countdown, and no slot may stay blocked.
    /// </summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void Every_player_can_win_all_songs_of_the_campaign(int seed, bool autoQueue)
    {
        GachaBoxTemplate venueBox = new(Root)
        {
            id = 8, idLabel = "venue", PopulationSetting = GachaBoxPopulationSettingType.WhenOpened,
            CampaignBoxCountdownDuration = TimeSpan.FromMinutes(20), Cadence = [new(Root) { Cadence = 3 }], BeatmapPicker = new(Root)
            {
                PullCount = 1, SelectionGroups = [new() { CurrentVenueSongs = true, BeatmapCount = -1 }],
            },
        };
        WishlistBox.Cadence[0].Cadence = 6;
        CardBox.Cadence[0].Cadence = 1;
        Config.GachaBoxTemplates = [.. Config.GachaBoxTemplates, venueBox];
        Config.GachaBoxSettings.GachaBoxPriority = [WishlistBox, venueBox, CardBox, SongBox, LateBox];
        Config.WishlistSettings.minimumNumLikedBeatmapsToOpenWishlistBox = 2;
        Config.FeatureFlags.AutoQueueEnabled = autoQueue ? new(Root) { id = "all", matches = [new(Root)] } : null;
        FirstVenue.numCampaignSongs = 10;
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }), (4, new GachaBoxRewardTemplate(Root) { GachaBox = SongBox }),
            (8, new VenueRewardTemplate(Root) { Venue = SecondVenue }), (15, new GachaBoxRewardTemplate(Root) { GachaBox = LateBox }),
            (25, new GachaBoxRewardTemplate(Root) { GachaBox = CardBox }),
            (40, new GachaBoxRewardTemplate(Root) { GachaBox = WishlistBox }));

        MorvicRandom chance = new(seed);
        Begin();
        Get<UserRandoms>().RandomizeAll(chance);
        var opened = 0;
        for (var day = 0; day < 120; day++)
        {
            Now += TimeSpan.FromHours(1);
            Reload();
            Begin();
            Earn(chance.Range(20, 260));
            if (day % 3 == 0) WinStars(1);
            while (Get<StarMilestonesSystem>().GetFirstClaimableMilestone(Balance(Stars)) is { } milestone)
                Do(new ClaimStarMilestone_MorvicAudit { milestone = milestone });
            Like(chance.Range(0, 4));
            foreach (var slot in SlotState.slots.FindAll(slot => slot is { gachaBox: not null, countingDown: false }))
            {
                if (Get<CampaignGachaBoxesSystem>().HasWishlistBoxWithoutEnoughLikes(slot.template)) Like(Beatmaps.Length);
                if (Get<CampaignGachaBoxesSystem>().CanCountdownBegin(slot.template, Now))
                    Do(new StartCountdownOnCampaignGachaBox_MorvicAudit { slotTemplate = slot.template });
            }
            Now += TimeSpan.FromHours(2);
            Reload();
            foreach (var slot in SlotState.slots.FindAll(slot => slot.countingDown))
            {
                if (!slot.countingDown) continue;
                if (Get<CampaignGachaBoxesSystem>().HasWishlistBoxWithoutEnoughLikes(slot.template)) Like(Beatmaps.Length);
                Do(new OpenCampaignGachaBox_MorvicAudit { slotTemplate = slot.template });
                opened++;
            }
        }
        Assert.Equal(Beatmaps.Length, Get<UserBeatmaps>().Songs.DistinctBy(song => song.template_id).Count());
        Assert.Equal(Beatmaps.Length, Get<UserBeatmaps>().Songs.Count);
        Assert.InRange(opened, 80, 360);
    }

    void WinStars(int stars)
    {
        var before = Balance(Stars);
        Get<UserCurrencies>().Increase(Stars, stars, null);
        var transaction = Get<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);
        Get<UserStarMilestones>().Cmd_CalculateMilestoneChanges(transaction, before, before + stars);
        Get<UserStarMilestones>().Cmd_EnsureMilestoneGachaBoxesAreGenerated();
        transaction.Complete();
    }

    void Like(int songs)
    {
        var liked = Get<UserLikedBeatmaps>();
        liked.Cmd_AddBeatmaps(Beatmaps.Where(beatmap => !Owns(beatmap) && !liked.IsLikedBeatmap(beatmap)).Take(songs).ToList());
    }
}
