namespace Vantor.UI;

/// <summary>An event of a finger or the mouse in the UI. Each finger has one instance, which is reused for all its presses.</summary>
public sealed class PointerEvent
{
    public int Id;
    public Vector2 Position, Delta, PressPosition, Scroll;
    public double Time, PressTime;
    public SceneObject? Pressed, Hit, Dragged;
    public bool IsDragging;
    /// <summary>Whether a release over the pressed object is a click. Dragging past the threshold sets this to false.</summary>
    public bool Eligible;
    public bool UseDragThreshold = true;
    public int ClickCount;

    /// <summary>The object that is clicked if the finger is released over it.</summary>
    internal SceneObject? ClickTarget;
    internal bool IsDown, WasOverUI;
    /// <summary>
    /// The objects that have got an enter event but no exit event yet, the innermost first. They are stored here, since objects can be
    /// moved or destroyed under the finger.
    /// </summary>
    internal readonly List<SceneObject> Entered = [];
}

// Components implement the interfaces of the events that they handle. Most events are sent only to the nearest component from the touched
// graphic upwards, but enter and exit events are sent to all components on that way.
public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }
public interface IPointerExit { void OnPointerExit(PointerEvent e); }
public interface IPointerDown { void OnPointerDown(PointerEvent e); }
public interface IPointerUp { void OnPointerUp(PointerEvent e); }
public interface IPointerClick
{
    void OnPointerClick(PointerEvent e);
    /// <summary>Whether a click only closes something, such as a dialog. Quick clicks may close several of them in succession.</summary>
    bool IsExit => false;
    /// <summary>
    /// Whether a click pays for something. If such a button appears where the player has just pressed, it ignores their next presses.
    /// </summary>
    bool IsPrice => false;
    /// <summary>
    /// Whether this is a button with a price that has appeared without the player's request. It ignores clicks for a second, and all clicks
    /// of players who just continue tapping.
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
