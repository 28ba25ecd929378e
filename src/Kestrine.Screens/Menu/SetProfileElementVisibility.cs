namespace Kestrine.Screens.Menu;

/// <summary>Shows or hides the player's profile beside the currency bar.</summary>
public readonly record struct SetProfileElementVisibility(bool Visible, bool SkipAnimation = false);
