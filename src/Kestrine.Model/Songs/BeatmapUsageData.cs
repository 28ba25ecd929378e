namespace Kestrine.Model.Songs;

/// <summary>Beatmaps chosen by some condition, in order and each once, with a quick answer to whether one belongs.</summary>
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

    /// <summary>The beatmap no longer belongs, but stays in <see cref="Beatmaps"/> for whoever is walking it.</summary>
    public void RemoveBeatmapCache(BeatmapTemplate? beatmap)
    {
        if (beatmap is not null)
            beatmapsById.Remove(beatmap.id);
    }
}
