namespace Kestrine.Screens.Leagues;

/// <summary>What whoever opens a song's ranking wants of it.</summary>
/// <param name="OnPlaySong">The ranking closes by itself.</param>
/// <param name="OnAddFriend">Where the player finds somebody; none where there is nobody to find.</param>
/// <param name="PlayButtonLoc">What the button says.</param>
/// <param name="OnScreenTransitionIn">The ranking comes.</param>
/// <param name="OnScreenTransitionOut">It goes.</param>
/// <param name="UserRankHasChanged">The player has risen since they last looked.</param>
public sealed record BeatmapLeaderboardScreenSetup(
    BeatmapTemplate BeatmapTemplate, Action OnPlaySong, Action? OnAddFriend = null, string PlayButtonLoc = "playbutton-play",
    Action? OnScreenTransitionIn = null, Action? OnScreenTransitionOut = null, bool UserRankHasChanged = false);
