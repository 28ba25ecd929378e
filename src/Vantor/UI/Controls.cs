using Vantor.Graphics;

namespace Vantor.UI;

public enum ControlState : byte { Normal, Highlighted, Pressed, Selected, Disabled }

/// <summary>Something that can be pressed, and can be shut off by itself or by a group above it.</summary>
public abstract class Control : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, ISelected
{
    [Authored] public bool Interactable { get => throw null!; set => throw null!; }
    [Authored] public Graphic? Target { get => throw null!; set => throw null!; }
    /// <summary>Tints of the target by state, in the order of <see cref="ControlState"/>; empty leaves it alone.</summary>
    [Authored] public Color[] StateColors { get => throw null!; set => throw null!; }
    /// <summary>Its own mark and that of every group above it.</summary>
    public bool IsInteractable => throw null!;
    public ControlState State => throw null!;
    protected virtual void OnStateChanged(ControlState state, bool instant) => throw null!;
    public virtual void OnPointerEnter(PointerEvent e) => throw null!;
    public virtual void OnPointerExit(PointerEvent e) => throw null!;
    public virtual void OnPointerDown(PointerEvent e) => throw null!;
    public virtual void OnPointerUp(PointerEvent e) => throw null!;
    public virtual void OnSelected() => throw null!;
    public virtual void OnDeselected() => throw null!;
}

public class Button : Control, IPointerClick, ISubmit
{
    public event Action? Clicked { add => throw null!; remove => throw null!; }
    public virtual void OnPointerClick(PointerEvent e) => throw null!;
    public virtual void OnSubmit() => throw null!;
}

public class Toggle : Control, IPointerClick
{
    [Authored] public bool IsOn { get => throw null!; set => throw null!; }
    [Authored] public Graphic? Mark { get => throw null!; set => throw null!; }
    [Authored] public ToggleGroup? Group { get => throw null!; set => throw null!; }
    public event Action<bool>? Changed { add => throw null!; remove => throw null!; }
    public void SetSilently(bool on) => throw null!;
    public virtual void OnPointerClick(PointerEvent e) => throw null!;
}

/// <summary>At most one of its toggles is on.</summary>
public sealed class ToggleGroup : Component
{
    [Authored] public bool AllowNone { get; set; }
    public IReadOnlyList<Toggle> Toggles => throw null!;
}

public sealed class Slider : Control, IPotentialDrag, IDrag
{
    [Authored] public float Min { get => throw null!; set => throw null!; }
    [Authored] public float Max { get => throw null!; set => throw null!; }
    [Authored] public float Value { get => throw null!; set => throw null!; }
    [Authored] public bool WholeNumbers { get => throw null!; set => throw null!; }
    [Authored] public UIRect? Fill { get => throw null!; set => throw null!; }
    [Authored] public UIRect? Handle { get => throw null!; set => throw null!; }
    public event Action<float>? Changed { add => throw null!; remove => throw null!; }
    public void OnPotentialDrag(PointerEvent e) => throw null!;
    public void OnDrag(PointerEvent e) => throw null!;
}

/// <summary>Moves content under a window with inertia and elastic ends. Vertical position 1 is the top.</summary>
public class ScrollView : Component, IPotentialDrag, IBeginDrag, IDrag, IEndDrag, IScroll
{
    [Authored] public UIRect? Content { get => throw null!; set => throw null!; }
    [Authored] public UIRect? Viewport { get => throw null!; set => throw null!; }
    [Authored] public bool Horizontal { get => throw null!; set => throw null!; }
    [Authored] public bool Vertical { get => throw null!; set => throw null!; }
    /// <summary>False stops hard at the ends.</summary>
    [Authored] public bool Elastic { get => throw null!; set => throw null!; }
    [Authored] public float Elasticity { get => throw null!; set => throw null!; }
    [Authored] public bool Inertia { get => throw null!; set => throw null!; }
    [Authored] public float DecelerationRate { get => throw null!; set => throw null!; }
    [Authored] public float ScrollSensitivity { get => throw null!; set => throw null!; }
    public Vector2 Velocity { get => throw null!; set => throw null!; }
    public Vector2 NormalizedPosition { get => throw null!; set => throw null!; }
    /// <summary>Raised in the late update of a frame in which the content moved.</summary>
    public event Action<Vector2>? Moved { add => throw null!; remove => throw null!; }
    public virtual void StopMoving() => throw null!;
    public virtual void OnPotentialDrag(PointerEvent e) => throw null!;
    public virtual void OnBeginDrag(PointerEvent e) => throw null!;
    public virtual void OnDrag(PointerEvent e) => throw null!;
    public virtual void OnEndDrag(PointerEvent e) => throw null!;
    public virtual void OnScroll(PointerEvent e) => throw null!;
    protected virtual void SetContentPosition(Vector2 position) => throw null!;
}

public class InputField : Control, IPointerClick, ISubmit
{
    [Authored] public TextLabel? Label { get => throw null!; set => throw null!; }
    [Authored] public TextLabel? Placeholder { get => throw null!; set => throw null!; }
    [Authored] public string Text { get => throw null!; set => throw null!; }
    /// <summary>0 is without limit.</summary>
    [Authored] public int CharacterLimit { get => throw null!; set => throw null!; }
    [Authored] public bool Multiline { get => throw null!; set => throw null!; }
    /// <summary>Asked for each character, typed or pasted; returning 0 drops it.</summary>
    public Func<string, int, char, char>? Filter { get; set; }
    public bool IsFocused => throw null!;
    public event Action<string>? Changed { add => throw null!; remove => throw null!; }
    public event Action<string>? Submitted { add => throw null!; remove => throw null!; }
    public event Action<string>? Ended { add => throw null!; remove => throw null!; }
    public void Focus() => throw null!;
    public void OnPointerClick(PointerEvent e) => throw null!;
    public void OnSubmit() => throw null!;
}
