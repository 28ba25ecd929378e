using Kestrine.Game.Social;

namespace Kestrine.Game.Widgets.Leaderboards;

/// <summary>A row of any ranking: whom it shows, and which of its parts.</summary>
public sealed class LeagueLeaderboardListData
{
    public BeatmapVariantType BeatmapType { get; set; }
    public LeaderboardDataEntry Data { get; set; } = new();
    public int Points { get; set; }
    /// <summary>What the place earns.</summary>
    public int StarsRewards { get; set; }
    public bool CanBragTo { get; set; }
    public bool AlreadyBraggedTo { get; set; }
    /// <summary>Since the player last looked.</summary>
    public bool RankedUp { get; set; }
    public bool RankedDown { get; set; }
    public bool IsUser { get; set; }
    public bool ShowPercentile { get; set; }
    public bool ShowGrades { get; set; }
    /// <summary>Else those of all their songs.</summary>
    public Func<SocialPlayer, IReadOnlyList<GradeCountTO>>? FindGrades { get; set; }
    /// <summary>A row without a score shows no place in the ranking either.</summary>
    public bool ShowScore { get; set; }
    public bool ShowPoints { get; set; }
    public bool ShowRewards { get; set; }
    public bool ShowBeatmapRanks { get; set; }
    public bool IsShowdown { get; set; }
    /// <summary>Draws last.</summary>
    public ILeagueLeaderboardElementDrawer? CustomDrawer { get; set; }
    public Action<SocialPlayer>? OnBragSelected { get; set; }
    public Action<SocialPlayer>? OnViewProfileSelected { get; set; }

    public SocialPlayer? Player => Data.Player;
    public bool Loaded => Data.Loaded;
    public int Percentile => Data.Percentile;
    public int Score => Data.Score;
    public int Position => Data.Position;
}

public interface ILeagueLeaderboardElementDrawer
{
    void SetupVisuals(LeagueLeaderboardElement element);
}

/// <summary>How the player stands among their rivals in a song, for whoever shows a part of it.</summary>
public interface IBeatmapLeaderboardRows
{
    /// <summary>The best first, with the player. Empty until it was loaded.</summary>
    List<LeagueLeaderboardListData> GetBeatmapFriendLeaderboardEntries(BeatmapTemplate beatmap);
    void Load(BeatmapTemplate beatmap, Action onLoaded);
}

public static class LeagueLeaderboardExtensions
{
    /// <summary>-1 for those who haven't played.</summary>
    public static int GetPosition(this LeagueLeaderboardListData? row) => row is { Score: > 0 } ? row.Position : -1;
}
