namespace Kestrine.Screens.Leagues;

/// <summary>The settings with which a song's ranking is opened.</summary>
/// <param name="OnPlaySong">Called when the player has pressed Play and the ranking has closed.</param>
/// <param name="OnAddFriend">Opens the page on which the player finds friends. Null if the other players are simulated by the game.</param>
/// <param name="PlayButtonLoc">The translation id of the play button's text.</param>
/// <param name="OnScreenTransitionIn">Called when the ranking begins to open.</param>
/// <param name="OnScreenTransitionOut">Called when the ranking begins to close.</param>
/// <param name="UserRankHasChanged">Whether the player has risen since they last looked.</param>
public sealed record BeatmapLeaderboardScreenSetup(
    BeatmapTemplate BeatmapTemplate, Action OnPlaySong, Action? OnAddFriend = null, string PlayButtonLoc = "playbutton-play",
    Action? OnScreenTransitionIn = null, Action? OnScreenTransitionOut = null, bool UserRankHasChanged = false);
