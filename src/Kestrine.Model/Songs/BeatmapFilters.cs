/*
 * Describes which beatmaps a selection may contain, as a tree of filters. The leaves name genres,
 * groups, difficulties or single beatmaps, and a BeatmapPickerSelectionGroupTemplate holds the
 * roots.
 */
namespace Kestrine.Model.Songs;

/// <summary>A filter that limits a selection of beatmaps.</summary>
[Family]
public partial class BaseBeatmapFilter : TesselItem;

[Kind(3)]
public partial class AnyOfBeatmapFilter : BaseBeatmapFilter
{
    /// <summary>
    /// Can contain filters of every kind, including further AnyOfBeatmapFilter objects.
    /// </summary>
    [F(3)] public BaseBeatmapFilter[] anyOf;
}

[Kind(4)]
public partial class GenreBeatmapFilter : BaseBeatmapFilter
{
    [F(3)] public partial SongTag[] genres { get; set; }
}

[Kind(5)]
public partial class BeatmapGroupFilter : BaseBeatmapFilter
{
    [F(3)] public partial SongGroup[] groups { get; set; }
}

[Kind(6)]
public partial class DifficultyBeatmapFilter : BaseBeatmapFilter
{
    [F(3)] public partial SongDifficulty[] difficilities { get; set; }
    [F(4)] public YesNoAny unlockedOnly;
}

[Kind(7)]
public partial class CuratedBeatmapsFilter : BaseBeatmapFilter
{
    [F(1)] public partial BeatmapTemplate[] beatmaps { get; set; }
}
