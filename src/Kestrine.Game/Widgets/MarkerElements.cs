namespace Kestrine.Game.Widgets;

// These components do nothing themselves: they mark what an object is.

/// <summary>A shine that stays within a mask.</summary>
public sealed class MaskedShineElement : Component;

/// <summary>A part of the UI that is in the 3D scene instead of on the screen.</summary>
public sealed class WorldSpaceUI : Component;
