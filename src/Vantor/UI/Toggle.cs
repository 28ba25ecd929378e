namespace Vantor.UI;

public class Toggle : Control, IPointerClick, ISubmit
{
    bool _isOn;
    Graphic? _mark;
    ToggleGroup? _group;

    [Authored] public bool IsOn { get => _isOn; set => Switch(value); }
    /// <summary>Shown while it is on.</summary>
    [Authored] public Graphic? Mark { get => _mark; set { _mark = value; ShowMark(); } }

    [Authored]
    public ToggleGroup? Group
    {
        get => _group;
        set
        {
            if (_group == value) return;
            if (_group) _group.Remove(this);
            _group = value;
            if (value && IsActiveAndEnabled) value.Add(this);
        }
    }

    public event Action<bool>? Changed;

    public virtual void OnPointerClick(PointerEvent e) => Flip();
    public virtual void OnSubmit() => Flip();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (_group) _group.Add(this);
        ShowMark();
    }

    protected override void OnDisabled()
    {
        if (_group) _group.Remove(this);
        base.OnDisabled();
    }

    void Flip()
    {
        if (IsActiveAndEnabled && IsInteractable) IsOn = !_isOn;
    }

    void Switch(bool on)
    {
        if (_isOn == on || !on && Object && _group && IsActiveAndEnabled && _group.Holds(this)) return;
        _isOn = on;
        ShowMark();
        if (on && Object && _group && IsActiveAndEnabled) _group.SwitchOthersOff(this);
        Changed?.Invoke(on);
    }

    /// <summary>Off because another of its group went on.</summary>
    internal void GiveWay()
    {
        if (!_isOn) return;
        _isOn = false;
        ShowMark();
        Changed?.Invoke(false);
    }

    void ShowMark()
    {
        if (_mark) _mark.Enabled = _isOn;
    }
}
