namespace Kestrine.Game.Events;

/// <summary>A developer has moved the game's clock.</summary>
public readonly record struct TimeCheatEvent;
