namespace Kestrine.Game.Social;

/// <summary>Statistics and collections that a player's profile shows.</summary>
public sealed class PublicProfileStatsData
{
    public PublicProfileStatsSubData NormalStats { get; } = new();
    public PublicProfileStatsSubData DeluxeStats { get; } = new();
    /// <summary>The songs that the player has liked recently, the latest first.</summary>
    public List<BeatmapTemplate> RecentlyLikedSongs { get; } = [];
    public List<BeatmapTemplate> MostPlayedSongs { get; } = [];
    public int TotalStars { get; set; }
    /// <summary>Number of songs for each medal. Only a song's best medal counts.</summary>
    public GradeCountTO[] HighestGrades { get; set; } = [];
    public DateTime CreationTime { get; set; }
    public int Emojis { get; set; }
    public int CallingCards { get; set; }
    public int ProfileImages { get; set; }
    public int TrackSkins { get; set; }
    public int TotalPlays { get; set; }
}

/// <summary>Statistics of either the normal or the deluxe songs.</summary>
public sealed class PublicProfileStatsSubData
{
    public int BestScoreNormal { get; set; }
    public int BestScoreHard { get; set; }
    public int BestScoreExtreme { get; set; }
    public int TotalScore { get; set; }
    public int AverageScoreForNormalSongs { get; set; }
    public int AverageScoreForHardSongs { get; set; }
    public int AverageScoreForExtremeSongs { get; set; }
    /// <summary>The number of songs that were played to the end.</summary>
    public int NumCompletions { get; set; }
    public int NumPerfectScores { get; set; }
    public int SongCount { get; set; }
    public int GlobalPosition { get; private set; }
    public int GlobalPercentile { get; private set; }
    public bool GlobalStatsSet => GlobalPosition > 0 || GlobalPercentile > 0;

    public void SetGlobalStats(int position, int percentile)
    {
        GlobalPosition = position;
        GlobalPercentile = percentile;
    }
}
