/*
 * Clicks and submits flip the state through IsOn, whose setter updates the mark, lets the group
 * turn its other toggles off and then raises Changed. The group lists a toggle only while it is
 * active and enabled, so enabling and disabling join and leave it.
 */
namespace Vantor.UI;

public class Toggle : Control, IPointerClick, ISubmit
{
    bool isOn;
    Graphic? mark;
    ToggleGroup? group;

    [Authored] public bool IsOn { get => isOn; set => Switch(value); }
    /// <summary>The graphic that is shown while the toggle is on.</summary>
    [Authored] public Graphic? Mark { get => mark; set { mark = value; ShowMark(); } }

    [Authored]
    public ToggleGroup? Group
    {
        get => group;
        set
        {
            if (group == value) return;
            if (group) group.Remove(this);
            group = value;
            if (value && IsActiveAndEnabled) value.Add(this);
        }
    }

    public event Action<bool>? Changed;

    public virtual void OnPointerClick(PointerEvent e) => Flip();
    public virtual void OnSubmit() => Flip();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // If this toggle is already on, joining turns the others off, so the last one enabled
        // wins.
        if (group) group.Add(this);
        ShowMark();
    }

    protected override void OnDisabled()
    {
        if (group) group.Remove(this);
        base.OnDisabled();
    }

    void Flip()
    {
        if (IsActiveAndEnabled && IsInteractable) IsOn = !isOn;
    }

    void Switch(bool on)
    {
        // Without AllowNone, the group's toggle that is on refuses to go off, so clicking it again
        // changes nothing.
        if (isOn == on || !on && Object && group && IsActiveAndEnabled && group.Holds(this)) return;
        isOn = on;
        ShowMark();
        // The others raise Changed(false) before this one raises Changed(true).
        if (on && Object && group && IsActiveAndEnabled) group.SwitchOthersOff(this);
        Changed?.Invoke(on);
    }

    /// <summary>Switches the toggle off, since another one of its group was switched on.</summary>
    internal void GiveWay()
    {
        // This bypasses Switch, where Holds could refuse and leave two toggles on.
        if (!isOn) return;
        isOn = false;
        ShowMark();
        Changed?.Invoke(false);
    }

    void ShowMark()
    {
        if (mark) mark.Enabled = isOn;
    }
}
