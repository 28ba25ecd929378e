namespace Kestrine.Rules.Shop;

/// <summary>Songs that were never on special offer come first, then those whose turn is longest ago.</summary>
public sealed class FeaturedSongBeatmapRatingEvaluator : IBeatmapRatingEvaluator
{
    [Inject] readonly UserShopItems userShopItems = null!;

    public int GetBeatmapRating(BeatmapTemplate beatmap)
    {
        var featured = userShopItems.GetPreviouslyFeaturedSongs();
        var index = featured.FindIndex(other => other?.id == beatmap.id);
        return index < 0 ? 0 : featured.Count - index;
    }
}
