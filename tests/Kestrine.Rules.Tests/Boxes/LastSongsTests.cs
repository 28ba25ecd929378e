/*
 * Tests what boxes do when songs run short: no two of them may promise the same song, and a box
 * that can't keep its promise gets another song, becomes another kind of box or turns into gems.
 * Songs are won with Win, which stands for any source outside the slots, and Earn fills the slots
 * one after another. The eight songs are split between two venues where a test needs songs that
 * are still locked.
 */
namespace Kestrine.Rules.Tests.Boxes;

public class LastSongsTests : BoxesTest
{
    /// <summary>Earlier, each kind of box could promise a song that another box gave to the player.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Every_box_gives_something_even_when_hardly_any_songs_are_left(int order)
    {
        GachaBoxTemplate venueBox = new(Root)
        {
            id = 8, idLabel = "venue", PopulationSetting = GachaBoxPopulationSettingType.WhenOpened, Cadence = [new(Root)],
            BeatmapPicker = new(Root) { PullCount = 1, SelectionGroups = [new() { CurrentVenueSongs = true, BeatmapCount = -1 }] },
        };
        Config.GachaBoxTemplates = [.. Config.GachaBoxTemplates, venueBox];
        CampaignGachaBoxSlotTemplate fourth = new(Root) { id = 4, idLabel = "slot4" };
        CampaignGachaBoxSlotTemplate[] slots = [.. Slots, fourth];
        Config.CampaignGachaBoxSlots = Config.CampaignGachaBoxesSettings.slots = slots;
        // One liked song is enough for a wishlist box, as only two songs will be left.
        Config.WishlistSettings.minimumNumLikedBeatmapsToOpenWishlistBox = 1;
        FirstVenue.numCampaignSongs = 4;
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }), (10, new VenueRewardTemplate(Root) { Venue = SecondVenue }));

        Begin();
        // Moves the player on without earning stars. The first six songs are then won, so the two
        // that are left belong to the second venue, and both are on the wishlist.
        Get<UserStarMilestones>().OnVenueReached(SecondVenue);
        Win(Beatmaps.Take(6));
        Get<UserLikedBeatmaps>().Cmd_AddBeatmaps(Beatmaps.TakeLast(2));
        GachaBoxTemplate[] boxes = [SongBox, venueBox, CardBox, WishlistBox];
        for (var i = 0; i < slots.Length; i++)
        {
            // The box must be set before the coins are earned, as it is the one that goes into the
            // slot filled next. The order shifts the list: with 1, the slots get venueBox,
            // CardBox, WishlistBox and SongBox, so each kind is filled first once.
            Profile.campaignGachaBoxSlots!.nextGachaBoxForSlot = Get<GachaBoxSystem>().GenerateGachaBox(boxes[(i + order) % boxes.Length]);
            Earn(SlotAmount);
        }
        // With two songs left for three boxes, one box is replaced by gems, unless it can contain something other than songs.
        Assert.Equal(slots.Length, SlotState.slots.Count(slot => slot.gachaBox != null) + Balance(Hard) / 7);

        Reload();
        for (var i = 0; i < slots.Length; i++)
        {
            // This box was replaced by gems when its slot filled, so there is nothing to open.
            if (SlotState.slots[i].gachaBox == null) continue;
            var before = GetWealth();
            Do(new StartCountdownOnCampaignGachaBox_MorvicAudit { slotTemplate = slots[i] });
            // As long as the longest countdown, that of CardBox.
            Now += TimeSpan.FromMinutes(10);
            Reload();
            Do(new OpenCampaignGachaBox_MorvicAudit { slotTemplate = slots[i] });
            Assert.True(GetWealth() > before, $"{SlotState.slots[i].template!.idLabel}");
        }
        // The boxes gave both remaining songs, and neither was lost to a replacement.
        Assert.Equal(Beatmaps.Length, Get<UserBeatmaps>().Songs.Count);

        // All songs are won, so boxes contain coins from now on.
        Earn(SlotAmount);
        // Read after the slot is filled, so the coins earned for it don't count towards the three
        // that the box gives.
        var coins = Balance(Soft);
        var full = SlotState.slots.Find(slot => slot.gachaBox != null)!.template;
        Do(new StartCountdownOnCampaignGachaBox_MorvicAudit { slotTemplate = full });
        Now += TimeSpan.FromMinutes(10);
        Reload();
        Do(new OpenCampaignGachaBox_MorvicAudit { slotTemplate = full });
        Assert.Equal(coins + 3, Balance(Soft));
    }

    [Fact]
    public void A_box_without_any_song_left_to_give_is_replaced_by_gems()
    {
        // Without CardBox in the list, no box of cards can take the place of one without songs.
        Config.GachaBoxSettings.GachaBoxPriority = [SongBox];
        Begin();
        // Three songs remain, exactly one for each slot.
        Win(Beatmaps.Take(5));
        Earn(3 * SlotAmount);
        Assert.All(SlotState.slots, slot => Assert.Equal(SongBox, slot.gachaBox!.box));
        // Winning the promised songs empties the slots at once, and each lost box pays 7 gems.
        Win(Beatmaps.Except(Get<UserBeatmaps>().Songs.Select(song => song.template!)).ToList());
        Assert.All(SlotState.slots, slot => Assert.Null(slot.gachaBox));
        Assert.Equal(3 * 7, Balance(Hard));
    }

    /// <summary>
    /// Earlier, a box whose song was won elsewhere took the song of another slot, and turned into a wishlist box when that slot was opened.
    /// </summary>
    [Fact]
    public void A_box_gets_another_song_if_the_player_wins_its_song_elsewhere()
    {
        // Draws from songs of venues that the player hasn't reached.
        GachaBoxTemplate preview = new(Root)
        {
            id = 8, idLabel = "preview", Cadence = [new(Root)],
            BeatmapPicker = new(Root) { PullCount = 1, SelectionGroups = [new() { LockedSongs = true, BeatmapCount = -1 }] },
        };
        Config.GachaBoxTemplates = [.. Config.GachaBoxTemplates, preview];
        Config.GachaBoxSettings.GachaBoxPriority = [SongBox];
        // The first venue has five songs and the second three. Three go into the slots, which
        // leaves two spare ones in the first venue.
        FirstVenue.numCampaignSongs = 5;
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }), (10, new VenueRewardTemplate(Root) { Venue = SecondVenue }));
        Begin();
        Earn(3 * SlotAmount);
        // Changed only after the slots are filled. If a box were chosen afresh instead of just
        // getting a new song, it would now be a different kind.
        Config.GachaBoxSettings.GachaBoxPriority = [WishlistBox, CardBox, SongBox, preview];

        // The first two purchases are made good with the spare songs of the first venue, and from
        // the third on only locked songs are free, so the slot turns into a preview box. After
        // five, the last three songs just fill the three slots.
        for (var bought = 1; bought <= 5; bought++)
        {
            Win([SlotState.slots[0].gachaBox!.beatmapSelection!.beatmaps[0]]);
            var songs = SlotState.slots.ConvertAll(slot => slot.gachaBox!.beatmapSelection!.beatmaps.Single());
            Assert.Equal(3, songs.Distinct().Count());
            Assert.DoesNotContain(songs, Owns);
            // The box keeps its kind as long as the venue has a song for it.
            Assert.Equal(bought <= 2 ? SongBox : preview, SlotState.slots[0].gachaBox!.box);
        }
    }

    /// <summary>
    /// Songs weigh far more than anything else, because opening a case spends cards: a won song has
    /// to count as a gain even when the card count drops.
    /// </summary>
    int GetWealth() =>
        1000 * Get<UserBeatmaps>().Songs.Count + Balance(Soft) + Balance(Hard) + Get<UserCases>().GetCardCountForCase(GenreCase);
}
