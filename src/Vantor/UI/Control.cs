namespace Vantor.UI;

public enum ControlState : byte { Normal, Highlighted, Pressed, Selected, Disabled }

/// <summary>
/// A control that can be pressed. It can be disabled with <see cref="Interactable"/>, or by a <see cref="CanvasGroup"/> that contains it.
/// </summary>
public abstract class Control : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, ISelected
{
    const float FadeTime = 0.1f;

    bool interactable = true, inside, selected;
    int fingers;
    Graphic? target;
    Color[] stateColors = [];

    [Authored]
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value) return;
            interactable = value;
            Refresh();
        }
    }

    [Authored] public Graphic? Target { get => target; set { target = value; ShowColor(true); } }
    /// <summary>
    /// The target's tint for each state, in the order of <see cref="ControlState"/>. If this is empty, the tint doesn't change.
    /// </summary>
    [Authored] public Color[] StateColors { get => stateColors; set { stateColors = value; ShowColor(true); } }

    /// <summary>Whether the control, and all groups that contain it, are interactable.</summary>
    public bool IsInteractable => interactable && CanvasGroup.LetsInteract(Object);
    public ControlState State { get; private set; }

    /// <summary>Shows the new state.</summary>
    protected virtual void OnStateChanged(ControlState state, bool instant) => ShowColor(instant);

    /// <summary>Resets the control, for example when it is disabled: it is no longer pressed, selected or highlighted.</summary>
    protected virtual void ClearState()
    {
        inside = false;
        selected = false;
        fingers = 0;
        Refresh(true);
    }

    public virtual void OnPointerEnter(PointerEvent e)
    {
        inside = true;
        Refresh();
    }

    public virtual void OnPointerExit(PointerEvent e)
    {
        inside = false;
        Refresh();
    }

    public virtual void OnPointerDown(PointerEvent e)
    {
        fingers++;
        if (IsInteractable && EventDispatcher.Current is { } dispatcher && dispatcher) dispatcher.Selected = Object;
        Refresh();
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        fingers = Math.Max(0, fingers - 1);
        Refresh();
    }

    public virtual void OnSelected()
    {
        selected = true;
        Refresh();
    }

    public virtual void OnDeselected()
    {
        selected = false;
        Refresh();
    }

    protected override void OnEnabled() => Refresh(true);
    protected override void OnDisabled() => ClearState();

    protected override void OnUpdate()
    {
        if (target && target.Tint != WantedColor) target.Tint = Approach(target.Tint, WantedColor, Time.UnscaledDelta / FadeTime);
    }

    /// <summary>Updates the control's state. Groups that contain the control call this when they change.</summary>
    internal void Refresh(bool instant = false)
    {
        if (!Object) return;
        var state = !IsInteractable ? ControlState.Disabled
            : fingers > 0 ? ControlState.Pressed
            : selected ? ControlState.Selected
            : inside ? ControlState.Highlighted : ControlState.Normal;
        if (state == State && !instant) return;
        State = state;
        OnStateChanged(state, instant);
    }

    Color WantedColor => (int)State < stateColors.Length ? stateColors[(int)State] : Color.White;

    void ShowColor(bool instant)
    {
        if (instant && target) target.Tint = WantedColor;
    }

    static Color Approach(Color from, Color to, float step)
    {
        Vector4 a = from, b = to;
        return (Color)(a + Vector4.Clamp(b - a, new(-step), new(step)));
    }
}
