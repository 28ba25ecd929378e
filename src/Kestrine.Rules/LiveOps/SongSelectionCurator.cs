namespace Kestrine.Rules.LiveOps;

/// <summary>Chooses songs for events.</summary>
public sealed class SongSelectionCurator
{
    /// <summary>No tags fit every song.</summary>
    public bool MatchesGenreTags(BeatmapTemplate? beatmap, IReadOnlyCollection<SongTag>? genreTags) => genreTags is not { Count: > 0 }; // empty yet
}
