namespace Kestrine.Rules.Songs;

/// <summary>When a session starts, takes songs that can't be played any more out of everything that the player has.</summary>
public sealed class BeatmapAndSongRemovalResolver
{
    public void ResolveBeatmapsRemoved() { } // empty yet
}
