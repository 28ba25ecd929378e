namespace Kestrine.Model.Songs;

/// <summary>An ordered set of beatmaps that meet some condition, with a quick check for whether it contains one.</summary>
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
    /// Removes a beatmap from the set, but leaves it in <see cref="Beatmaps"/>, since a caller may be iterating over them.
    /// </summary>
    public void RemoveBeatmapCache(BeatmapTemplate? beatmap)
    {
        if (beatmap is not null)
            beatmapsById.Remove(beatmap.id);
    }
}
