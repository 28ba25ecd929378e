namespace Kestrine.Baker.Stripping;

/// <summary>The beatmaps that a build keeps, with the songs and charts that they need.</summary>
public sealed class ClientBeatmapUsageData : BeatmapUsageData
{
    readonly HashSet<uint> songs = [];
    readonly HashSet<uint> variants = [];

    public override void AddBeatmap(BeatmapTemplate? beatmap)
    {
        base.AddBeatmap(beatmap);
        if (beatmap?.BeatmapVariantReference is { } variant)
            variants.Add(variant.id);
        if (beatmap?.Song is { } song)
            songs.Add(song.id);
    }

    public bool HasSong(SongTemplate song) => songs.Contains(song.id);

    public bool HasBeatmapVariant(BeatmapVariant variant) => variants.Contains(variant.id);
}
