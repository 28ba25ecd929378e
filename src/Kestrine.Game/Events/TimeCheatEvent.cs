namespace Kestrine.Game.Events;

/// <summary>Sent when a developer has moved the game's clock.</summary>
public readonly record struct TimeCheatEvent;
