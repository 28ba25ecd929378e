using Quillon.UI.Animation.Controls;

namespace Kestrine.Screens.Settings;

/// <summary>One switch with its name.</summary>
public sealed class SettingsDialogElement : UIElement
{
    [Authored] TamberText title = null!;
    [Authored] FlowToggle toggle = null!;

    public void Setup(string titleId, bool isOn, Action<bool> onChange)
    {
        title.SetLoc(titleId);
        toggle.IsOn = isOn;
        toggle.Changed += onChange;
    }

    /// <summary>As it turned out, when the player alone can't decide.</summary>
    public void Show(bool isOn) => toggle.IsOn = isOn;
}
