/*
 * Tests how songs are chosen for a box: BeatmapPickerSystem draws them from groups,
 * BeatmapFilterSystem narrows a list, and the player picks one from a box that offers options. A
 * selection keeps both the songs drawn and the pool they came from, and the pool provides
 * substitutes when the player wins one of the songs elsewhere. Most tests don't start a session,
 * as the picker and the filters work from the configuration and the owned songs.
 */
using Kestrine.Rules.Songs;

namespace Kestrine.Rules.Tests.Boxes;

public class PickerTests : BoxesTest
{
    /// <summary>
    /// Evaluates a template that exists only for this call, so no box or transaction is involved. A
    /// pull count of -1 draws every song that can be drawn.
    /// </summary>
    BeatmapSelectionTO Pick(int pullCount, params BeatmapPickerSelectionGroupTemplate[] groups) =>
        Get<BeatmapPickerSystem>().Evaluate(new(Root) { PullCount = pullCount, SelectionGroups = [.. groups] });

    [Fact]
    public void Different_unowned_songs_are_picked_at_random_from_the_configured_groups()
    {
        // Both songs share a weighting of zero.
        Beatmaps[6].Song!.SelectionWeighting = Beatmaps[7].Song!.SelectionWeighting = new(Root) { box = 0 };
        Songs.SongSelectionWeightings = [Beatmaps[6].Song!.SelectionWeighting!];
        Win([Beatmaps[0]]);
        // Asks for two songs but can give only one, as the first is owned. The other is also in
        // the group of all songs, and must still appear just once.
        BeatmapPickerSelectionGroupTemplate curated = new(Root) { CuratedSongs = [Beatmaps[0], Beatmaps[1]], BeatmapCount = 2 };
        BeatmapPickerSelectionGroupTemplate all = new(Root) { AvailableSongs = true, BeatmapCount = -1 };
        var selection = Pick(-1, curated, all);
        // A song without any weight is among the candidates, but isn't drawn.
        Assert.Equal(Beatmaps[1..6], selection.beatmaps.OrderBy(beatmap => beatmap.id));
        Assert.Equal(Beatmaps[1..], selection.beatmapPool.OrderBy(beatmap => beatmap.id));

        selection = Pick(2, all);
        // A copy is needed, because the evaluation below changes the selection itself.
        var first = selection.beatmaps.ToList();
        // Both songs are still unowned, so without forcing it nothing is drawn again.
        Get<BeatmapPickerSystem>().ReEvaluateWithFixedPullCount(selection, 2, null, false, forceReEvaluate: false);
        Assert.Equal(first, selection.beatmaps);
        Win([first[0]]);
        // One of the two is owned now, so it is exchanged and the selection keeps its size.
        Get<BeatmapPickerSystem>().ReEvaluateWithFixedPullCount(selection, 2, null, false, forceReEvaluate: false);
        Assert.Equal(2, selection.beatmaps.Distinct().Count());
        Assert.DoesNotContain(first[0], selection.beatmaps);
    }

    /// <summary>Two songs of the player's venue are left to win. The next venue adds three more.</summary>
    [Theory, InlineData(1, 2), InlineData(2, 2), InlineData(3, 5), InlineData(-1, 5)]
    public void Songs_of_later_venues_are_picked_only_if_the_current_venue_has_too_few(int pullCount, int expected)
    {
        FirstVenue.numCampaignSongs = 5;
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }), (10, new VenueRewardTemplate(Root) { Venue = SecondVenue }));
        Win(Beatmaps.Take(3));
        // Songs 4 and 5 are left in the first venue, enough to pull one or two. Pulling three, or
        // all, adds songs 6 to 8 and makes a pool of five.
        var selection = Pick(
            pullCount, new(Root) { AvailableSongs = true, BeatmapCount = -1 }, new(Root) { LockedSongs = true, BeatmapCount = -1 });
        Assert.Equal(Beatmaps.Skip(3).Take(expected), selection.beatmapPool.OrderBy(static beatmap => beatmap.id));
    }

    [Fact]
    public void A_box_configured_with_a_certain_song_can_still_pick_songs_of_later_venues()
    {
        FirstVenue.numCampaignSongs = 5;
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }), (10, new VenueRewardTemplate(Root) { Venue = SecondVenue }));
        BeatmapPickerSelectionGroupTemplate named = new(Root) { CuratedSongs = [Beatmaps[0]], BeatmapCount = 1 };
        // The named song alone would satisfy a pull count of 1, yet the locked songs must join the
        // pool as well.
        var selection = Pick(1, named, new(Root) { LockedSongs = true, BeatmapCount = -1 });
        Assert.Equal([Beatmaps[0], .. Beatmaps[5..]], selection.beatmapPool.OrderBy(static beatmap => beatmap.id));
    }

    /// <summary>
    /// The member is static and can't use the songs of a test instance, so filters and expected
    /// results name songs by id. An empty list of genres or difficulties lets everything through,
    /// whereas an AnyOf without filters and the plain base filter let nothing through.
    /// </summary>
    public static TheoryData<BaseBeatmapFilter, string> Filters => new()
    {
        { new GenreBeatmapFilter(), "1 2 3" },
        { new GenreBeatmapFilter { genres_id = [7] }, "2" },
        { new CuratedBeatmapsFilter { beatmaps_id = [1, 3] }, "1 3" },
        { new AnyOfBeatmapFilter { anyOf = [new GenreBeatmapFilter { genres_id = [7] }, new CuratedBeatmapsFilter { beatmaps_id = [3] }] },
            "2 3" },
        { new AnyOfBeatmapFilter(), "" },
        { new DifficultyBeatmapFilter(), "1 2 3" },
        { new DifficultyBeatmapFilter { difficilities_id = [1] }, "" },
        { new BaseBeatmapFilter(), "" },
    };

    [Theory]
    [MemberData(nameof(Filters))]
    public void Filters_can_select_songs_by_genre_or_difficulty_or_from_a_list(BaseBeatmapFilter filter, string left)
    {
        // Only song 2 gets genre 7. The filter compares ids, so no tag with this id has to exist.
        Beatmaps[1].Song!.GenreTags_id = [7];
        Assert.Equal(left, string.Join(" ", Get<BeatmapFilterSystem>().Where(Beatmaps.Take(3), [filter]).Select(beatmap => beatmap.id)));
    }

    /// <summary>Two boxes offer the same songs, and the player gets one of them elsewhere before they choose.</summary>
    [Fact]
    public void A_box_with_a_choice_of_songs_gives_one_song_that_the_player_does_not_own()
    {
        int first = AddOptions(), second = AddOptions();
        Reload();
        // Beatmaps[7] is neither an option nor in the pool.
        Refuses(ErrorCodes.ChooseBeatmapOptionNull, Choose(first, Beatmaps[7]));
        Win([Beatmaps[0]]);
        // The song has been won in the meantime. The request succeeds but gives nothing: the owned
        // option is exchanged for Beatmaps[2] from the pool, and the player can choose again.
        Do(Choose(first, Beatmaps[0]));
        Assert.Equal([Beatmaps[1], Beatmaps[2]], Options(first).OrderBy(beatmap => beatmap.id));
        Do(Choose(first, Beatmaps[1]));
        Assert.True(Owns(Beatmaps[1]));
        // The box is used up after one song, even though the other option was never taken.
        Refuses(ErrorCodes.ChooseBeatmapOptionCouldNotFindTransaction, Choose(first, Beatmaps[2]));

        // The player has won the last song of the second box elsewhere, too, so the box gives gems.
        Assert.Equal([Beatmaps[2]], Options(second));
        Win([Beatmaps[2]]);
        // All three songs of the pool are owned by now, so the choice ends in the replacement gems
        // and the step is removed.
        Do(Choose(second, Beatmaps[2]));
        Assert.Equal(7, Balance(Hard));
        Assert.Null(Get<UserTransactions>().FindStepByUid(second));

        // Puts a box with two options and a pool of three into a completed transaction and returns
        // the Uid for choosing later. PullCount is raised to 2 to match the number of options, so
        // a new evaluation offers two songs again as long as the pool has them.
        int AddOptions()
        {
            var transaction = Get<IRewardSystem>().CreateTransaction(RewardSource.CampaignGachaBox);
            GachaBoxTransactionStep step = new(new(Root)
            {
                box = SongBox, beatmapSelection = new(Root) { beatmapsAreOptions = true, beatmaps = [Beatmaps[0], Beatmaps[1]],
                    beatmapPool = [.. Beatmaps.Take(3)], seed = 1 },
            });
            SongBox.BeatmapPicker!.PullCount = 2;
            transaction.AddStep(step);
            transaction.Complete();
            return step.Uid;
        }

        ChooseBeatmapOption_MorvicAudit Choose(int uid, BeatmapTemplate beatmap) =>
            new(Root) { transactionId = uid, beatmapId = beatmap.id };
        // Finds the step anew on each call, and works only while the box is still waiting for a
        // choice.
        List<BeatmapTemplate> Options(int uid) =>
            ((GachaBoxTransactionStep)Get<UserTransactions>().FindStepByUid(uid)!).GachaBox!.beatmapSelection!.beatmaps;
    }
}
