using Kestrine.Game.Social;

namespace Kestrine.Game.Widgets.Leaderboards;

/// <summary>The data of a ranking's row: the player, and which parts of the row are shown.</summary>
public sealed class LeagueLeaderboardListData
{
    public BeatmapVariantType BeatmapType { get; set; }
    public LeaderboardDataEntry Data { get; set; } = new();
    public int Points { get; set; }
    /// <summary>The stars that this position in the ranking earns.</summary>
    public int StarsRewards { get; set; }
    public bool CanBragTo { get; set; }
    public bool AlreadyBraggedTo { get; set; }
    /// <summary>Whether the row has climbed since the player last looked.</summary>
    public bool RankedUp { get; set; }
    public bool RankedDown { get; set; }
    public bool IsUser { get; set; }
    public bool ShowPercentile { get; set; }
    public bool ShowGrades { get; set; }
    /// <summary>Returns the grades to show for a player. If null, those of all their songs are shown.</summary>
    public Func<SocialPlayer, IReadOnlyList<GradeCountTO>>? FindGrades { get; set; }
    /// <summary>Whether the score is shown. If it is, but the player has no score, the row shows no position either.</summary>
    public bool ShowScore { get; set; }
    public bool ShowPoints { get; set; }
    public bool ShowRewards { get; set; }
    public bool ShowBeatmapRanks { get; set; }
    public bool IsShowdown { get; set; }
    /// <summary>Changes the row after everything else is drawn.</summary>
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

/// <summary>The ranking of the player and their rivals in a song, for widgets that show a part of it.</summary>
public interface IBeatmapLeaderboardRows
{
    /// <summary>Returns the rows of the ranking, the best first, including the player. Empty until loaded.</summary>
    List<LeagueLeaderboardListData> GetBeatmapFriendLeaderboardEntries(BeatmapTemplate beatmap);
    void Load(BeatmapTemplate beatmap, Action onLoaded);
}

public static class LeagueLeaderboardExtensions
{
    /// <summary>Returns the row's position, or -1 if the player hasn't played.</summary>
    public static int GetPosition(this LeagueLeaderboardListData? row) => row is { Score: > 0 } ? row.Position : -1;
}
