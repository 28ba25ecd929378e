namespace Kestrine.Game.UI.Controls;

/// <summary>Keeps the state inside a <see cref="UIToggle"/>, which alone hears the taps: with both, one tap would switch twice.</summary>
public sealed class SilentToggle : Toggle
{
    public override void OnPointerClick(PointerEvent e) { }
}
