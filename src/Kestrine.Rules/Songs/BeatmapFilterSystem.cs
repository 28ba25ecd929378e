namespace Kestrine.Rules.Songs;

/// <summary>Narrows pools of songs by configured filters. Sequences are evaluated while they are walked.</summary>
public sealed class BeatmapFilterSystem
{
    // empty yet: all of these
    public IEnumerable<BeatmapTemplate> GetPool(BeatmapPoolType poolType) => [];
    public IEnumerable<BeatmapTemplate> GetFilteredPool(BeatmapPoolType poolType, IEnumerable<BaseBeatmapFilter> filters) => [];
    public IEnumerable<BeatmapTemplate> Where(IEnumerable<BeatmapTemplate> beatmaps, IEnumerable<BaseBeatmapFilter> filters) => beatmaps;
    public IEnumerable<BeatmapTemplate> WhereNotOwnedNorReserved(IEnumerable<BeatmapTemplate> beatmaps) => beatmaps;
    public bool Matches(BaseBeatmapFilter? filter, BeatmapTemplate beatmap) => false;
}
