using Kestrine.Game.Tutorials;
using Quillon.UI.Animation.Controls;

namespace Kestrine.Screens.Settings;

/// <summary>A switch with its name.</summary>
public sealed class SettingsDialogElement : UIElement
{
    [Inject] readonly FtueTriggersSystem triggersSystem = null!;

    [Authored] TamberText title = null!;
    [Authored] FlowToggle toggle = null!;
    [Authored] UIButton infoBtn = null!;

    Action<bool>? onChange;

    /// <param name="infoTriggerId">
    /// The trigger of a tutorial that explains the switch. If there is no such tutorial, the info button is hidden.
    /// </param>
    public void Setup(string titleId, bool isOn, Action<bool> onChange, string infoTriggerId = "")
    {
        title.SetLoc(titleId);
        this.onChange = onChange;
        Show(isOn);
        infoBtn.Object.Active = infoTriggerId != ""
            && triggersSystem.HasTrigger(new(FtueTriggerEventType.OnTriggerableClicked, infoTriggerId));
        infoBtn.SetFtueTriggerId(infoTriggerId);
    }

    /// <summary>Shows the current value of the setting. Doesn't call onChange, since the player hasn't changed anything.</summary>
    public void Show(bool isOn)
    {
        toggle.Changed -= onChange;
        toggle.IsOn = isOn;
        toggle.Changed += onChange;
    }
}
