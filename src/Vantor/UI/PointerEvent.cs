namespace Vantor.UI;

/// <summary>What a finger or the mouse does to the UI. There is one instance per finger, which is reused from press to press.</summary>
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

    /// <summary>What a release here would click.</summary>
    internal SceneObject? ClickTarget;
    internal bool IsDown, WasOverUI;
    /// <summary>
    /// The objects that got an enter but no exit yet, the innermost first. Kept here, since objects can be moved or destroyed under the
    /// finger.
    /// </summary>
    internal readonly List<SceneObject> Entered = [];
}

// Components implement what they want to hear. The nearest one upwards from the hit graphic gets it; enter and exit go to all.
public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }
public interface IPointerExit { void OnPointerExit(PointerEvent e); }
public interface IPointerDown { void OnPointerDown(PointerEvent e); }
public interface IPointerUp { void OnPointerUp(PointerEvent e); }
public interface IPointerClick
{
    void OnPointerClick(PointerEvent e);
    /// <summary>Whether a click only closes what this belongs to. Quick clicks may close one such thing after another.</summary>
    bool IsExit => false;
    /// <summary>Whether a click pays. If this appears where the player has just pressed, their next presses aren't meant for it.</summary>
    bool IsPrice => false;
    /// <summary>
    /// Whether this is a price that appeared without the player's request. It gets no click for a second, and none from players who only go
    /// on tapping.
    /// </summary>
    bool MustBeSeen => false;
}
public interface IPotentialDrag { void OnPotentialDrag(PointerEvent e); }
public interface IBeginDrag { void OnBeginDrag(PointerEvent e); }
public interface IDrag { void OnDrag(PointerEvent e); }
public interface IEndDrag { void OnEndDrag(PointerEvent e); }
public interface IDrop { void OnDrop(PointerEvent e); }
public interface IScroll { void OnScroll(PointerEvent e); }
public interface ISelected { void OnSelected(); void OnDeselected(); }
public interface ISubmit { void OnSubmit(); }
