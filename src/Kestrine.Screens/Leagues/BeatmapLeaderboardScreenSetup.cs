namespace Kestrine.Screens.Leagues;

/// <summary>What whoever opens a song's ranking wants of it.</summary>
/// <param name="OnPlaySong">The ranking closes by itself.</param>
/// <param name="PlayButtonLoc">What the button says.</param>
public sealed record BeatmapLeaderboardScreenSetup(
    BeatmapTemplate BeatmapTemplate, Action OnPlaySong, string PlayButtonLoc = "playbutton-play");
