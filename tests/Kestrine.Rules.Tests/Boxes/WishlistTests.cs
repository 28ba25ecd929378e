namespace Kestrine.Rules.Tests.Boxes;

public class WishlistTests : BoxesTest
{
    public WishlistTests() => Config.WishlistSettings = new(Root)
    {
        minimumNumLikedBeatmapsToOpenWishlistBox = 5, numberOfBeatmapsLeftBeforeRequireLessLiked = 8,
        numberOfBeatmapsLeftBeforeRequireJustOne = 3, requireLessLikedBeatmapsDivisor = 2,
    };

    [Theory]
    [InlineData(0, 5)]
    [InlineData(1, 3)]
    [InlineData(5, 1)]
    [InlineData(6, 1)]
    [InlineData(8, 0)]
    public void A_wishlist_box_needs_fewer_liked_songs_when_few_songs_are_left_to_win(int owned, int required)
    {
        Win(Beatmaps.Take(owned));
        var system = Get<LikedBeatmapsSystem>();
        Assert.Equal(required, system.GetTotalRequiredLikedBeatmapsForBoxSlot());
        Assert.False(system.HasEnoughLikedSongsToOpen());
        if (system.CreateAuditToAutoFillWishlistSongs(new MorvicRandom(1)) is { } fill) Do(fill);
        Assert.Equal(required > 0, system.HasEnoughLikedSongsToOpen());
        Assert.Equal(required, Profile.likedBeatmaps!.likedBeatmaps.Count);
    }

    /// <summary>If another box contains the only liked song and is opened first, a wishlist box has no liked song left to give.</summary>
    [Fact]
    public void A_liked_song_does_not_count_for_a_wishlist_box_while_another_closed_box_contains_it()
    {
        Win(Beatmaps.Take(6));
        Begin();
        Earn(SlotAmount);
        var system = Get<LikedBeatmapsSystem>();
        Do(new UpdateLikedBeatmaps_MorvicAudit(Root) { toAdd = [SlotState.slots[0].gachaBox!.beatmapSelection!.beatmaps[0]] });
        // The song still counts as liked, since players don't know what a closed box holds.
        Assert.Equal((1, true), (system.GetTotalNumLikedAndUnownedBeatmaps(), system.AreAllWishesInBoxes()));
        Assert.False(system.HasEnoughLikedSongsToOpen());
        Do(system.CreateAuditToAutoFillWishlistSongs(new MorvicRandom(1))!);
        Assert.True(system.HasEnoughLikedSongsToOpen());
    }

    [Fact]
    public void A_change_of_the_wishlist_is_refused_completely_if_any_part_of_it_is_invalid()
    {
        Do(Update([0, 1], []));
        Refuses(ErrorCodes.LikedBeatmapsAddingFailed, Update([2, 0], []));
        Refuses(ErrorCodes.LikedBeatmapsRemovingFailed, Update([], [1, 2]));
        Refuses(ErrorCodes.NullObject, Update([], []));
        Do(Update([2], [0]));
        Assert.Equal([2, 3], Profile.likedBeatmaps!.likedBeatmaps_id);
        Assert.Equal((false, true),
            (Get<UserLikedBeatmaps>().IsLikedBeatmap(Beatmaps[0]), Get<UserLikedBeatmaps>().IsLikedBeatmap(Beatmaps[2])));

        // A song that has left the game is removed from the wishlist.
        Beatmaps[1].Song!.LegalState = LegalState.Internal;
        Reload();
        Get<UserLikedBeatmaps>().Cmd_ClearAnyRemovedBeatmaps(null, Beatmaps);
        Assert.Equal([3], Profile.likedBeatmaps!.likedBeatmaps_id);

        UpdateLikedBeatmaps_MorvicAudit Update(int[] add, int[] remove) =>
            new(Root) { toAdd = [.. add.Select(i => Beatmaps[i])], toRemove = [.. remove.Select(i => Beatmaps[i])] };
    }
}
