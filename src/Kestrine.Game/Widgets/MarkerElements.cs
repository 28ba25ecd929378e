namespace Kestrine.Game.Widgets;

// These components do nothing themselves: they mark what an object is.

/// <summary>A shine that stays within a mask.</summary>
public sealed class MaskedShineElement : Component;

/// <summary>UI that stands in the scene, and not on the screen.</summary>
public sealed class WorldSpaceUI : Component;
