namespace Kestrine.Screens.Home;

/// <summary>Knows what a play of a song begins with, and what follows it.</summary>
public interface IPlaySetups
{
    /// <param name="isTrial">Whether the song is only tried out: nothing counts then.</param>
    GameSetup Create(BeatmapTemplate beatmap, bool isTrial = false);
}
