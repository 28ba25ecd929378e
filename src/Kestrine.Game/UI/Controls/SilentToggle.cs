using Quillon.UI.Animation.Controls;

namespace Kestrine.Game.UI.Controls;

/// <summary>
/// Stores and shows the state of a <see cref="UIToggle"/>, but ignores taps and keys. The UIToggle handles those: otherwise, one tap would
/// switch twice.
/// </summary>
public sealed class SilentToggle : FlowToggle
{
    public override void OnPointerClick(PointerEvent e) { }
    public override void OnSubmit() { }
}
