namespace Kestrine.Rules.Shop;

/// <summary>
/// Rates songs for the special offer. Songs that were never offered come first, then those that were offered longest ago.
/// </summary>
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
