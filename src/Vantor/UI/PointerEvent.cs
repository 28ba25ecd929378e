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

    /// <summary>What a release here would click.</summary>
    internal SceneObject? ClickTarget;
    internal bool IsDown, WasOverUI;
    /// <summary>
    /// All that heard the finger come and not yet go, from the inside. Kept here, since objects can be moved or destroyed under it.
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
    /// <summary>It only closes what it belongs to. In quick clicks, one such thing after another can be closed.</summary>
    bool IsWayOut => false;
    /// <summary>A click pays. Where it comes to lie, it isn't meant by those who have just pressed there.</summary>
    bool IsPrice => false;
    /// <summary>A price that nobody has asked for. It hears no click for a second, and none from those who only tap on.</summary>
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
