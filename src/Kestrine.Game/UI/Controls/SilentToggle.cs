using Quillon.UI.Animation.Controls;

namespace Kestrine.Game.UI.Controls;

/// <summary>
/// Keeps and shows the state inside a <see cref="UIToggle"/>, which alone hears taps and keys: with both, one tap would switch twice.
/// </summary>
public sealed class SilentToggle : FlowToggle
{
    public override void OnPointerClick(PointerEvent e) { }
    public override void OnSubmit() { }
}
