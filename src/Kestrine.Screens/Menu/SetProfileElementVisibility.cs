namespace Kestrine.Screens.Menu;

/// <summary>What stands beside the currency bar comes or goes.</summary>
public readonly record struct SetProfileElementVisibility(bool Visible, bool SkipAnimation = false);
