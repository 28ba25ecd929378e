namespace Kestrine.Screens.Home;

/// <summary>Knows what a play of a song begins with, and what follows it.</summary>
public interface IPlaySetups
{
    /// <param name="isTrial">Somebody only tries the song out: nothing counts.</param>
    GameSetup Create(BeatmapTemplate beatmap, bool isTrial = false);
}
