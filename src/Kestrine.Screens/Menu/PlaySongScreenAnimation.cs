namespace Kestrine.Screens.Menu;

/// <summary>Home begins to show itself after the game's start, or after a play.</summary>
public readonly record struct PlaySongScreenAnimationStart;

public readonly record struct PlaySongScreenAnimationEnd;
