namespace Kestrine.Screens.Menu;

/// <summary>Raised when the player leaves a play for the menus.</summary>
public readonly record struct ExitingGameEvent;
