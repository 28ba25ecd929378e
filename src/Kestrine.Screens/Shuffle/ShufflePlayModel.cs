namespace Kestrine.Screens.Shuffle;

/// <summary>The songs before and after the one in focus. In each list the nearest comes first.</summary>
public sealed class ShufflePlayModel
{
    public List<BeatmapTO> PreviousBeatmaps { get; } = [];
    public List<BeatmapTO> NextBeatmaps { get; } = [];
    /// <summary>Songs that were shown, or are about to be shown, and that aren't drawn again for a while.</summary>
    public List<BeatmapTO> RecentlySeenBeatmaps { get; } = [];
    public BeatmapTO? CurrentBeatmap { get; set; }

    /// <summary>How often the player asked for another song since the last play.</summary>
    public int AnalyticsShuffleForwardCount { get; set; }
    public int AnalyticsShuffleBackwardCount { get; set; }

    public BeatmapTO? PreviousBeatmap => PreviousBeatmaps.ElementAtOrDefault(0);
    public BeatmapTO? SecondPreviousBeatmap => PreviousBeatmaps.ElementAtOrDefault(1);
    public BeatmapTO? NextBeatmap => NextBeatmaps.ElementAtOrDefault(0);
    public BeatmapTO? SecondNextBeatmap => NextBeatmaps.ElementAtOrDefault(1);
}
