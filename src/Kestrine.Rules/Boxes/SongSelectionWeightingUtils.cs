/*
 * Picks one entry from a list of songs, beatmaps or owned beatmaps by weight. The three public
 * overloads differ only in how they reach the song of an entry; Choose then looks up its weight
 * through GetWeight and leaves the draw to WeightedRandoms.
 */
namespace Kestrine.Rules.Boxes;

/// <summary>Draws songs at random. Each song has a weight for each kind of draw.</summary>
public static class SongSelectionWeightingUtils
{
    public enum WeightedSelectionType { totaliser, easyQueue, gacha, dailyShuffle }

    /// <summary>
    /// A song without weighting counts as 1. For a gacha draw, a song whose box weight is 3 thus
    /// gets 3, and one without weighting gets 1.
    /// </summary>
    public static int GetWeight(SongSelectionWeighting? weighting, WeightedSelectionType type) => weighting == null ? 1 : type switch
    {
        WeightedSelectionType.totaliser => weighting.totaliser,
        WeightedSelectionType.easyQueue => weighting.easyQueue,
        WeightedSelectionType.gacha => weighting.box,
        WeightedSelectionType.dailyShuffle => weighting.shuffle,
        _ => 1,
    };

    public static SongTemplate? ChooseWeightedTemplate(
        IReadOnlyList<SongTemplate>? songs, WeightedSelectionType type, MorvicRandom? random) =>
        Choose(songs, static song => song, type, random);

    public static BeatmapTemplate? ChooseWeightedTemplate(
        IReadOnlyList<BeatmapTemplate>? songs, WeightedSelectionType type, MorvicRandom? random) =>
        Choose(songs, static beatmap => beatmap?.Song, type, random);

    public static BeatmapTO? ChooseWeightedTemplate(
        IReadOnlyList<BeatmapTO>? songs, WeightedSelectionType type, MorvicRandom? random) =>
        Choose(songs, static owned => owned?.template?.Song, type, random);

    /// <summary>
    /// A null or empty list gives null. Without a random, one is created from the number of songs,
    /// so two lists of 5 start from the same value.
    /// </summary>
    static T? Choose<T>(IReadOnlyList<T>? songs, Func<T, SongTemplate?> getSong, WeightedSelectionType type, MorvicRandom? random)
        where T : class =>
        songs is { Count: > 0 }
            ? WeightedRandoms.ChooseFromWeight(
                songs, song => GetWeight(getSong(song)?.SelectionWeighting, type), random ?? new(songs.Count))
            : null;
}
