namespace Kestrine.Model.Songs;

/// <summary>An ordered set of beatmaps, which can quickly check whether it contains a certain beatmap.</summary>
public class BeatmapUsageData
{
    readonly List<BeatmapTemplate> beatmaps = [];
    readonly Dictionary<uint, BeatmapTemplate> beatmapsById = [];

    public IReadOnlyList<BeatmapTemplate> Beatmaps => beatmaps;

    public virtual void AddBeatmap(BeatmapTemplate? beatmap)
    {
        if (beatmap is not null && beatmapsById.TryAdd(beatmap.id, beatmap))
            beatmaps.Add(beatmap);
    }

    public bool HasBeatmap(BeatmapTemplate? beatmap) => beatmap is not null && HasBeatmapId(beatmap.id);

    public bool HasBeatmapId(uint id) => beatmapsById.ContainsKey(id);

    /// <summary>
    /// Makes <see cref="HasBeatmap"/> return false for a beatmap. <see cref="Beatmaps"/> still contains the beatmap, since a caller may be
    /// iterating over that list.
    /// </summary>
    public void RemoveBeatmapCache(BeatmapTemplate? beatmap)
    {
        if (beatmap is not null)
            beatmapsById.Remove(beatmap.id);
    }
}
