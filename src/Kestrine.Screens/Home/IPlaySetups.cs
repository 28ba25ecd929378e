namespace Kestrine.Screens.Home;

/// <summary>Creates the setup of a play, which defines how it begins and what follows it.</summary>
public interface IPlaySetups
{
    /// <param name="isTrial">Whether the song is only tried out: nothing counts then.</param>
    GameSetup Create(BeatmapTemplate beatmap, bool isTrial = false);
}
