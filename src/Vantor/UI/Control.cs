namespace Vantor.UI;

public enum ControlState : byte { Normal, Highlighted, Pressed, Selected, Disabled }

/// <summary>Something that can be pressed, and can be shut off by itself or by a group above it.</summary>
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
    /// <summary>Tints of the target by state, in the order of <see cref="ControlState"/>; empty leaves it alone.</summary>
    [Authored] public Color[] StateColors { get => stateColors; set { stateColors = value; ShowColor(true); } }

    /// <summary>Whether the control and all groups above it are interactable.</summary>
    public bool IsInteractable => interactable && CanvasGroup.LetsInteract(Object);
    public ControlState State { get; private set; }

    /// <summary>Shows the new state.</summary>
    protected virtual void OnStateChanged(ControlState state, bool instant) => ShowColor(instant);

    /// <summary>Forgets fingers and selection at once, as when it is disabled.</summary>
    protected virtual void ClearState()
    {
        inside = selected = false;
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

    /// <summary>Works out the state again; groups above call it when they change.</summary>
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
