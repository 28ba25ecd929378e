namespace Kestrine.Screens.Menu;

/// <summary>A play is left for the menus.</summary>
public readonly record struct ExitingGameEvent;
