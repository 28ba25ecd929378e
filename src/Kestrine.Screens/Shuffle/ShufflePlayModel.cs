namespace Kestrine.Screens.Shuffle;

/// <summary>Stores the songs before and after the current one. In both lists, the song closest to the current one comes first.</summary>
public sealed class ShufflePlayModel
{
    public List<BeatmapTO> PreviousBeatmaps { get; } = [];
    public List<BeatmapTO> NextBeatmaps { get; } = [];
    /// <summary>Songs that the player has seen recently or will see next. They aren't chosen again for a while.</summary>
    public List<BeatmapTO> RecentlySeenBeatmaps { get; } = [];
    public BeatmapTO? CurrentBeatmap { get; set; }

    /// <summary>How many times the player has changed to the next song since their last play.</summary>
    public int AnalyticsShuffleForwardCount { get; set; }
    public int AnalyticsShuffleBackwardCount { get; set; }

    public BeatmapTO? PreviousBeatmap => PreviousBeatmaps.ElementAtOrDefault(0);
    public BeatmapTO? SecondPreviousBeatmap => PreviousBeatmaps.ElementAtOrDefault(1);
    public BeatmapTO? NextBeatmap => NextBeatmaps.ElementAtOrDefault(0);
    public BeatmapTO? SecondNextBeatmap => NextBeatmaps.ElementAtOrDefault(1);
}
