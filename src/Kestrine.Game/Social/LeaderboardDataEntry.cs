namespace Kestrine.Game.Social;

/// <summary>A player's row in a ranking.</summary>
public sealed class LeaderboardDataEntry
{
    /// <summary>False for the placeholder of a row that is being loaded.</summary>
    public bool Loaded { get; set; }
    /// <summary>The player's rank, starting from 1.</summary>
    public int Position { get; set; }
    /// <summary>Only set in the user's own row.</summary>
    public int Percentile { get; set; }
    public SocialPlayer? Player { get; set; }
    public int Score { get; set; }
}

/// <param name="AvailableResults">The ranking's own list, not a copy: its rows will still change.</param>
public readonly record struct SyncResult(
    bool WasResultError, List<LeaderboardDataEntry> AvailableResults, LeaderboardDataEntry? PlayerEntry = null);
