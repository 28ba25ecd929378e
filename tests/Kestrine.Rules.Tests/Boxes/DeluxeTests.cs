/*
 * Tests which deluxe charts a player can unlock, and how each is matched to its campaign chart. A
 * deluxe chart has a variant of type Promode, lies outside the campaign and shares its SongMeta
 * with the campaign song; Pair sets up these links. The tests win campaign songs, write grades
 * straight into the profile and mostly call Reload before they ask DeluxeBeatmaps. Two of them
 * also start a session, to see how withdrawn songs are handled.
 */
namespace Kestrine.Rules.Tests.Boxes;

public class DeluxeTests : BoxesTest
{
    /// <summary>
    /// Gold is exactly the grade required for a deluxe chart, and silver is one rank below it.
    /// </summary>
    readonly Grade silver, gold;

    public DeluxeTests()
    {
        silver = new(Root) { id = 1, rank = 1 };
        gold = new(Root) { id = 2, rank = 2 };
        Config.Grades = [silver, gold];
        Config.FeatureFlags.DeluxeModeEnabled = new(Root) { matches = [new(Root)] };
        Config.DeluxeModeSettings.RequiredGradeToUnlockDeluxeBeatmap = gold;
        Songs.BeatmapVariants = [new(Root) { id = 1 }, new(Root) { id = 2, BeatmapType = BeatmapVariantType.Promode }];
        Songs.SongMetas = [new(Root) { id = 1 }, new(Root) { id = 2 }];
    }

    /// <summary>
    /// Takes indexes into Beatmaps, not ids. The shared SongMeta is what joins the two charts, so
    /// separate pairs need different values of meta, while a repeated one adds a further deluxe
    /// chart to the same song.
    /// </summary>
    void Pair(int song, int deluxe, int meta)
    {
        Beatmaps[song].BeatmapVariantReference = Songs.BeatmapVariants[0];
        Beatmaps[deluxe].BeatmapVariantReference = Songs.BeatmapVariants[1];
        Beatmaps[deluxe].availability = BeatmapAvailability.OutsideCampaign;
        Beatmaps[song].Song!.SongMeta = Beatmaps[deluxe].Song!.SongMeta = Songs.SongMetas[meta];
    }

    [Fact]
    public void A_good_grade_earns_the_deluxe_version()
    {
        Pair(song: 0, deluxe: 4, meta: 0);
        Pair(song: 1, deluxe: 5, meta: 1);
        // Song 0 already has a deluxe chart, so this further one is ignored.
        Pair(song: 0, deluxe: 6, meta: 0);
        Win(Beatmaps.Take(2));
        // The profile lists songs in the order they were won, so entries 0 and 1 are Beatmaps[0]
        // and Beatmaps[1].
        Profile.beatmaps!.beatmaps[0].HighestGrade = gold;
        Profile.beatmaps.beatmaps[1].HighestGrade = silver;
        Reload();

        var deluxe = Get<DeluxeBeatmaps>();
        Assert.Equal([Beatmaps[4], Beatmaps[5]], deluxe.DeluxeBeatmapsList);
        Assert.Equal([Beatmaps[4]], deluxe.UnlockableDeluxeBeatmaps);
        Assert.Equal([Beatmaps[5]], deluxe.DeluxeBeatmapsUnlockableInFuture);
        // The lookup goes one way only: asking for the deluxe version of a deluxe chart gives
        // null.
        Assert.Equal((Beatmaps[5], Beatmaps[1], null),
            (deluxe.GetDeluxeVersion(Beatmaps[1]), deluxe.GetCampaignVersion(Beatmaps[5]), deluxe.GetDeluxeVersion(Beatmaps[5])));
        Win([Beatmaps[4]]);
        Assert.Empty(deluxe.UnlockableDeluxeBeatmaps);
        // Of the two pairs, one is now owned. The other counts as left to unlock even though its
        // silver grade isn't enough yet.
        Assert.Equal((1, 1), (deluxe.NumOwnedDeluxeBeatmaps, deluxe.GetNumDeluxeSongsLeftToUnlock()));
    }

    [Fact]
    public void No_deluxe_songs_can_be_unlocked_without_deluxe_settings()
    {
        // Empty settings name no required grade. Even a gold grade must not pass for meeting a
        // missing requirement.
        Config.DeluxeModeSettings = new(Root);
        Pair(song: 0, deluxe: 4, meta: 0);
        Win([Beatmaps[0]]);
        Profile.beatmaps!.beatmaps[0].HighestGrade = gold;
        Reload();
        Assert.Empty(Get<DeluxeBeatmaps>().UnlockableDeluxeBeatmaps);
    }

    [Fact]
    public void The_deluxe_version_of_a_withdrawn_song_becomes_available_again_with_the_song()
    {
        Pair(song: 0, deluxe: 4, meta: 0);
        Songs.BanGroups = [new(Root) { id = "withdrawn", blanketBanned = true }];
        // The case for this card looks up deluxe songs early in the session's start.
        GenreCase.card!.GiveDeluxeSong = true;
        // Everything but the deluxe chart is owned, so the list of unlockable charts can only be
        // that chart or empty.
        Win(Beatmaps.Except([Beatmaps[4]]));
        Profile.beatmaps!.beatmaps[0].HighestGrade = gold;
        foreach (var group in (SongBanGroup?[])[Songs.BanGroups[0], null])
        {
            // The campaign song is withdrawn, not the deluxe one, and still the deluxe chart must
            // disappear. The second round clears the group, and the chart must come back.
            Beatmaps[0].Song!.banGroup = group;
            Now = Now.AddDays(1);
            Reload();
            Assert.True(StartSession().IsSuccessful);
            Assert.Equal(group == null ? [Beatmaps[4]] : [], Get<DeluxeBeatmaps>().UnlockableDeluxeBeatmaps);
        }
    }

    /// <summary>A box exchanges a withdrawn song for another one, but never for a song that it already holds.</summary>
    [Theory]
    [InlineData(false, 4)]
    [InlineData(true, 4, 5)]
    public void A_box_never_contains_the_same_deluxe_song_twice(bool hasOther, params int[] expected)
    {
        Pair(song: 0, deluxe: 4, meta: 0);
        Pair(song: 1, deluxe: 5, meta: 1);
        // A deluxe chart whose own song is withdrawn, so the box below can't keep it.
        Beatmaps[6].BeatmapVariantReference = Songs.BeatmapVariants[1];
        Songs.BanGroups = [new(Root) { id = "withdrawn", blanketBanned = true }];
        Beatmaps[6].Song!.banGroup = Songs.BanGroups[0];
        Win(Beatmaps.Take(2));
        Profile.beatmaps!.beatmaps[0].HighestGrade = gold;
        // With silver, Beatmaps[4] is the only unlockable chart, and as the box already holds it,
        // the withdrawn one is dropped without a substitute. With gold, Beatmaps[5] takes its
        // place.
        Profile.beatmaps.beatmaps[1].HighestGrade = hasOther ? gold : silver;
        GachaBoxTO box = new(Root) { box = SongBox, beatmapSelection = new(Root) { beatmaps = [Beatmaps[4], Beatmaps[6]] } };
        var transaction = Get<IRewardSystem>().CreateTransaction(RewardSource.Cheat);
        // The step is built by hand, so the box holds exactly these two charts. It is still unseen
        // after the session starts, and that is where its songs are checked.
        transaction.AddStep(new GachaBoxTransactionStep(box));
        transaction.Complete();
        Reload();
        Assert.True(StartSession().IsSuccessful);
        var step = Assert.Single(Get<UserTransactions>().GetUnseenSteps<GachaBoxTransactionStep>());
        Assert.Equal(expected.Select(i => Beatmaps[i]), step.GachaBox!.beatmapSelection!.beatmaps);
    }

    [Fact]
    public void A_deluxe_chart_is_matched_to_the_campaign_chart_of_the_same_difficulty()
    {
        SongDifficulty easy = new(Root) { id = 1 }, hard = new(Root) { id = 2 };
        Songs.SongDifficulties = [easy, hard];
        Songs.SongMetas = [new(Root) { id = 1 }];
        Songs.BeatmapVariants =
        [
            new(Root) { id = 1, Difficulty = easy }, new(Root) { id = 2, Difficulty = hard },
            new(Root) { id = 3, Difficulty = hard, BeatmapType = BeatmapVariantType.Promode },
        ];
        // All three charts share one SongMeta, so only the difficulty can tell which campaign
        // chart belongs to the deluxe one: index 2 is hard, and so is index 1.
        for (var i = 0; i < 3; i++)
        {
            Beatmaps[i].BeatmapVariantReference = Songs.BeatmapVariants[i];
            Beatmaps[i].Song!.SongMeta = Songs.SongMetas[0];
        }
        Beatmaps[2].availability = BeatmapAvailability.OutsideCampaign;
        Assert.Equal(Beatmaps[1], Get<DeluxeBeatmaps>().GetCampaignVersion(Beatmaps[2]));

        // With two charts of the same difficulty, the deluxe chart could belong to either.
        Songs.BeatmapVariants[0].Difficulty = hard;
        // An ambiguous match has to be reported as an error rather than settled by taking the
        // first chart.
        Assert.Equal(
            ErrorCodes.DeluxeModeMultipleSongsAssignedToSameBeatmap, DeluxeBeatmapDataUsage.GetDeluxeData(Beatmaps, Beatmaps[2]).ErrorCode);
    }
}
