namespace Kestrine.Screens.Menu;

/// <summary>Raised when the home screen's animation begins, after the game's start or a play.</summary>
public readonly record struct PlaySongScreenAnimationStart;

public readonly record struct PlaySongScreenAnimationEnd;
