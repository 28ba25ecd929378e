namespace Kestrine.Game.UI.Controls;

/// <summary>
/// A button that switches something on and off. The inner toggle only stores the state, and mustn't react to touches itself.
/// </summary>
public sealed class UIToggle : UIButton
{
    public readonly record struct ToggleChangedState(bool LastOn, bool NowOn);

    [Authored] Toggle toggle = null!;
    [Authored] bool disableInteractionWhenOn = false;

    /// <summary>Declared as an event, so that templates can attach handlers.</summary>
    event Action<ToggleChangedState>? toggleChangedEvent;

    public bool IsOn { get => toggle.IsOn; set => toggle.IsOn = value; }

    public override bool Interactable
    {
        get => base.Interactable;
        set
        {
            toggle.Interactable = value;
            base.Interactable = value;
        }
    }

    [Inject]
    void Listen()
    {
        AddListener(Toggle);
        toggle.Changed += OnValueChanged;
    }

    public void Toggle() => IsOn = !IsOn;

    public void ResetOff() => IsOn = false;

    public void SetGroup(ToggleGroup? group) => toggle.Group = group;
    public void AddToggleChangedEvent(Action<ToggleChangedState> listener) => toggleChangedEvent += listener;
    public void RemoveToggleChangedEvent(Action<ToggleChangedState> listener) => toggleChangedEvent -= listener;

    void OnValueChanged(bool on)
    {
        toggleChangedEvent?.Invoke(new(LastOn: !on, NowOn: on));
        if (disableInteractionWhenOn)
            Interactable = !toggle.IsOn;
    }
}
