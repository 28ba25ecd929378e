namespace Vantor.UI;

public class Toggle : Control, IPointerClick, ISubmit
{
    bool _isOn;
    Graphic? _mark;
    ToggleGroup? _group;

    [Authored] public bool IsOn { get => _isOn; set => Switch(value, tell: true); }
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

    public void SetSilently(bool on) => Switch(on, tell: false);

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

    void Switch(bool on, bool tell)
    {
        if (_isOn == on || !on && Object && _group && IsActiveAndEnabled && _group.Holds(this)) return;
        _isOn = on;
        ShowMark();
        if (on && Object && _group && IsActiveAndEnabled) _group.SwitchOthersOff(this, tell);
        if (tell) Changed?.Invoke(on);
    }

    /// <summary>Off because another of its group went on.</summary>
    internal void GiveWay(bool tell)
    {
        if (!_isOn) return;
        _isOn = false;
        ShowMark();
        if (tell) Changed?.Invoke(false);
    }

    void ShowMark()
    {
        if (_mark) _mark.Enabled = _isOn;
    }
}
