namespace Kestrine.Game.Social;

/// <summary>Somebody's place in a ranking.</summary>
public sealed class LeaderboardDataEntry
{
    /// <summary>False for the placeholder of a row that is being loaded.</summary>
    public bool Loaded { get; set; }
    /// <summary>From 1.</summary>
    public int Position { get; set; }
    /// <summary>Only the player's own entry has one.</summary>
    public int Percentile { get; set; }
    public SocialPlayer? Player { get; set; }
    public int Score { get; set; }
}

/// <param name="AvailableResults">The ranking's own list: it goes on changing.</param>
public readonly record struct SyncResult(
    bool WasResultError, List<LeaderboardDataEntry> AvailableResults, LeaderboardDataEntry? PlayerEntry = null);
