using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;

namespace Kestrine.Screens.Showdown;

/// <summary>A player in a showdown's room, with their row in the ranking.</summary>
public sealed class LiveOpsLeaderboardEventPlayerData(SocialPlayer player, ShowdownPlayerEntry entry, LeagueLeaderboardListData row)
{
    public SocialPlayer Player => player;
    public ShowdownPlayerEntry Entry { get; set; } = entry;
    public LeagueLeaderboardListData LeaderboardData => row;
    /// <summary>Whether the player has a new score that the row hasn't shown yet.</summary>
    public bool HasUnseenScore { get; set; }
    public DateTime? ScoreSeenTime { get; set; }
    /// <summary>The last emote that the row has shown.</summary>
    public EmojiTemplate? Emoji { get; set; } = entry.status?.emote;
    public int Score { get => row.Data.Score; set => row.Data.Score = value; }
    public int Position { get => row.Data.Position; set => row.Data.Position = value; }
}
