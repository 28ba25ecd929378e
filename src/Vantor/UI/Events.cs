namespace Vantor.UI;

/// <summary>What a finger or the mouse does to the UI. One instance a finger, reused from its press to its release.</summary>
public sealed class PointerEvent
{
    public int Id;
    public Vector2 Position, Delta, PressPosition, Scroll;
    public double Time, PressTime;
    public SceneObject? Pressed, Hit, Dragged;
    public bool IsDragging;
    /// <summary>While true, releasing on the pressed object is a click. Dragging past the threshold clears it.</summary>
    public bool Eligible;
    public bool UseDragThreshold = true;
    public int ClickCount;
}

// Components implement what they want to hear. The nearest one upwards from the hit graphic gets it; enter and exit go to all.
public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }
public interface IPointerExit { void OnPointerExit(PointerEvent e); }
public interface IPointerDown { void OnPointerDown(PointerEvent e); }
public interface IPointerUp { void OnPointerUp(PointerEvent e); }
public interface IPointerClick { void OnPointerClick(PointerEvent e); }
public interface IPotentialDrag { void OnPotentialDrag(PointerEvent e); }
public interface IBeginDrag { void OnBeginDrag(PointerEvent e); }
public interface IDrag { void OnDrag(PointerEvent e); }
public interface IEndDrag { void OnEndDrag(PointerEvent e); }
public interface IDrop { void OnDrop(PointerEvent e); }
public interface IScroll { void OnScroll(PointerEvent e); }
public interface ISelected { void OnSelected(); void OnDeselected(); }
public interface ISubmit { void OnSubmit(); }

/// <summary>Sends touches to the UI. Disabling it locks all input: what is pressed then hears exit and up, and no click.</summary>
public sealed class EventDispatcher : Component
{
    public static EventDispatcher? Current => throw null!;
    /// <summary>In pixels.</summary>
    [Authored] public int DragThreshold { get => throw null!; set => throw null!; }
    public SceneObject? Selected { get => throw null!; set => throw null!; }
    public bool IsPointerOverUI(int id = 0) => throw null!;
    /// <summary>All touchable objects under a point, the topmost first; sends nothing.</summary>
    public void HitTest(Vector2 screen, List<SceneObject> into, Canvas? only = null) => throw null!;
}
