namespace Vantor.UI;

/// <summary>
/// Sends touches to the UI. Disabling it locks all input: a pressed object then gets an exit and an up event, but no click.
/// </summary>
/// <remarks>
/// A finger touches the topmost graphic under it. An event is sent to the nearest object, from this graphic upwards, that handles it. Only
/// enter and exit events are sent to the graphic's object and all its ancestors. If a press becomes a drag of another object, it ends
/// without a click, so that lists can be scrolled by their buttons. Of several dispatchers, only the one that was enabled last reads input,
/// unless another one has <see cref="ComesFirst"/> set.
/// <para>
/// If a button appears where the player is already tapping, it ignores these taps for a moment, since they weren't meant for it. A button
/// with a price does so for a second.
/// </para>
/// </remarks>
public sealed class EventDispatcher : Component
{
    /// <summary>Clicks within this many seconds of each other are counted together, as a double-click, for example.</summary>
    const double MultiClickTime = 0.3;
    /// <summary>
    /// The number of finger ids whose events are created in advance. It is enough for the mouse, for ten fingers, and for the keys that act
    /// as fingers, whose ids begin at 20.
    /// </summary>
    const int UsualFingers = 30;

    static readonly List<EventDispatcher> Live = [];

    // The events are created in advance, so that a finger's first touch during a song allocates nothing.
    readonly List<PointerEvent> pointers = [.. Enumerable.Range(0, UsualFingers).Select(static id => new PointerEvent { Id = id })];
    readonly List<SceneObject> hits = [];
    readonly PointerEvent wheel = new() { Id = -1 };
    SceneObject? selected;
    double unlockedAt;
    /// <summary>The object that was pressed last, and whether it only closes something.</summary>
    (SceneObject? Target, bool IsExit) lastPress;
    (Vector2 Position, double Time) lastClick = (default, double.NegativeInfinity);

    public static EventDispatcher? Current
    {
        get
        {
            for (var i = Live.Count - 1; i >= 0; i--)
                if (Live[i].ComesFirst) return Live[i];
            return Live.Count > 0 ? Live[^1] : null;
        }
    }

    /// <summary>Whether this dispatcher reads input even if another one is enabled after it.</summary>
    public bool ComesFirst { get; set; }

    /// <summary>The distance in pixels from which a movement counts as a drag.</summary>
    [Authored] public int DragThreshold { get; set; } = 10;

    /// <summary>The highest id of the fingers whose touches count. Higher ids belong to bots, for example.</summary>
    public int LastFinger { get; set; } = int.MaxValue;

    /// <summary>The object that gets keys and typed text.</summary>
    public SceneObject? Selected
    {
        get => selected ? selected : null;
        set
        {
            if (selected == value) return;
            var old = selected;
            selected = value;
            if (old) Send<ISelected>(old, wheel, static (h, _) => h.OnDeselected());
            // The deselected object may have selected another one.
            if (value && selected == value) Send<ISelected>(value, wheel, static (h, _) => h.OnSelected());
        }
    }

    /// <summary>Whether a finger is touching the UI, or was touching it until this frame.</summary>
    public bool IsPointerOverUI(int id = 0)
    {
        foreach (var e in pointers)
        {
            if (e.Id == id) return e.WasOverUI;
        }
        return false;
    }

    /// <summary>Finds all touchable objects under a point, or only those in one canvas, the topmost first. Sends no events.</summary>
    public void HitTest(Vector2 screen, List<SceneObject> into, Canvas? only = null)
    {
        using var canvases = Scratch<Canvas>.Take();
        canvases.Items.AddRange(Canvas.Drawn);

        // The canvases are sorted from front to back: overlays are in front of canvases that cameras draw. Of canvases with the same order,
        // the later one is in front.
        var sorted = canvases.Items;
        for (var i = 1; i < sorted.Count; i++)
            for (var k = i; k > 0 && IsInFront(sorted[k], sorted[k - 1]); k--) (sorted[k - 1], sorted[k]) = (sorted[k], sorted[k - 1]);

        foreach (var canvas in sorted)
        {
            if (!only || only == canvas) canvas.Renderer!.HitTest(screen, into);
        }

        // A nested canvas is drawn by its root canvas. The root finds all objects under the point, and those outside the nested canvas are
        // removed.
        if (!only || Canvas.Drawn.Contains(only)) return;
        only.Root.Renderer?.HitTest(screen, into);
        for (var i = into.Count - 1; i >= 0; i--)
        {
            if (!into[i].IsChildOf(only.Object)) into.RemoveAt(i);
        }
    }

    static bool IsInFront(Canvas a, Canvas b)
    {
        Graphics.Camera? cameraA = a.Root.ViewingCamera, cameraB = b.Root.ViewingCamera;
        if (!cameraA != !cameraB) return !cameraA;
        if (cameraA && cameraA != cameraB && cameraA.Order != cameraB!.Order) return cameraA.Order > cameraB.Order;
        return a.Order >= b.Order;
    }

    protected override void OnEnabled()
    {
        Live.Add(this);
        Engine.InputRead += ReadInput;
        unlockedAt = Time.Precise;
    }

    protected override void OnDisabled()
    {
        Live.Remove(this);
        Engine.InputRead -= ReadInput;
        foreach (var e in pointers) Release(e, canClick: false);
    }

    void ReadInput()
    {
        if (Current != this)
        {
            foreach (var e in pointers) Release(e, canClick: false);
            return;
        }
        foreach (var e in pointers) e.WasOverUI &= e.IsDown;
        // A handler may disable this dispatcher: the frame's remaining touches are then ignored.
        for (var i = 0; i < Input.TouchEvents.Length && IsActiveAndEnabled; i++)
            if (Input.TouchEvents[i].Id <= LastFinger) Accept(Input.TouchEvents[i]);
        if (!IsActiveAndEnabled) return;
        if (Input.Wheel != Vector2.Zero) Scroll();
        if (selected && Input.WentDown(Key.Enter)) Send<ISubmit>(selected, wheel, static (h, _) => h.OnSubmit());
    }

    void Accept(in Touch touch)
    {
        var e = GetPointer(touch.Id);
        e.Delta = touch.Phase == TouchPhase.Began ? default : touch.Position - e.Position;
        e.Position = touch.Position;
        e.Time = touch.Time;
        if (touch.Phase == TouchPhase.Began) Press(e, touch.SeriesBegan);
        else if (!e.IsDown) return;
        else if (touch.Phase == TouchPhase.Moved) Move(e);
        else Release(e, canClick: touch.Phase == TouchPhase.Ended);
    }

    PointerEvent GetPointer(int id)
    {
        foreach (var e in pointers)
        {
            if (e.Id == id) return e;
        }
        var added = new PointerEvent { Id = id };
        pointers.Add(added);
        return added;
    }

    /// <summary>Returns the object that a finger at this point would touch.</summary>
    public SceneObject? FindHit(Vector2 screen)
    {
        hits.Clear();
        HitTest(screen, hits);
        return hits.Count > 0 ? hits[0] : null;
    }

    /// <summary>Whether a press at this point would be accepted now. New buttons ignore presses for a moment.</summary>
    public bool AcceptsPress(Vector2 screen) =>
        !IgnoresPress(FindClickTarget(screen), Time.Precise, Input.FindSeries(screen, Time.Precise));

    /// <summary>Whether the target ignores a press, because the player began to tap there before the target could be pressed.</summary>
    bool IgnoresPress(SceneObject? target, double time, (double Quick, double Slow) seriesBegan)
    {
        var click = target ? target.Get<IPointerClick>() : null;
        var isPrice = click is { IsPrice: true };
        // Players get more time before they can pay, so that they see what they would buy.
        var (began, wait) = isPrice ? (seriesBegan.Slow, Input.SlowPressTime) : (seriesBegan.Quick, Input.QuickPressTime);
        var tapsOn = began < Math.Min(time, unlockedAt);
        var isNew = time < unlockedAt + wait;
        if (click is { MustBeSeen: true }) return tapsOn || isNew;
        if (target == lastPress.Target || lastPress.IsExit && click is { IsExit: true }) return false;
        // A button with a price also ignores presses for a second after a click at its position: a refilled list may have put the button
        // there without locking the input. The second is counted from the release, since slow players hold buttons down.
        return tapsOn && isNew || isPrice && time < lastClick.Time + Input.SlowPressTime && FindClickTarget(lastClick.Position) == target;
    }

    SceneObject? FindClickTarget(Vector2 screen) => FindHandler<IPointerClick>(FindHit(screen));

    static bool IsExit(SceneObject? target) => target && target.Get<IPointerClick>() is { IsExit: true };

    void Press(PointerEvent e, (double Quick, double Slow) seriesBegan)
    {
        if (e.IsDown) Release(e, canClick: false);
        e.IsDown = true;
        e.Eligible = true;
        e.UseDragThreshold = true;
        e.PressPosition = e.Position;
        var hit = FindHit(e.Position);
        e.WasOverUI = hit;
        Enter(e, hit);

        if (selected && FindHandler<ISelected>(hit) != selected) Selected = null;
        var clickTarget = FindHandler<IPointerClick>(hit);
        e.Dragged = FindHandler<IDrag>(hit);
        e.Pressed = FindHandler<IPointerDown>(hit);
        if (IgnoresPress(clickTarget, e.Time, seriesBegan))
        {
            // A target that ignores the press doesn't look pressed. But the same press can still drag a list, or speed up an animation.
            if (e.Pressed == clickTarget) e.Pressed = null;
            clickTarget = null;
        }
        else if (clickTarget) lastPress = (clickTarget, IsExit(clickTarget));
        else if (!lastPress.Target) lastPress.Target = null; // a destroyed object would keep its whole session in memory
        var repeats = clickTarget && clickTarget == e.ClickTarget && e.Time - e.PressTime < MultiClickTime;
        e.ClickCount = repeats ? e.ClickCount + 1 : 1;
        e.PressTime = e.Time;
        e.ClickTarget = clickTarget;
        Send<IPointerDown>(e.Pressed, e, static (h, e) => h.OnPointerDown(e));
        if (!e.Pressed) e.Pressed = clickTarget;
        if (e.IsDown) Send<IPotentialDrag>(e.Dragged, e, static (h, e) => h.OnPotentialDrag(e));
    }

    void Move(PointerEvent e)
    {
        var hit = FindHit(e.Position);
        e.WasOverUI = hit;
        Enter(e, hit);
        if (!e.Dragged) return;

        if (!e.IsDragging && (!e.UseDragThreshold || Vector2.Distance(e.Position, e.PressPosition) >= DragThreshold))
        {
            e.IsDragging = true;
            Send<IBeginDrag>(e.Dragged, e, static (h, e) => h.OnBeginDrag(e));
        }
        if (!e.IsDragging) return;
        e.Eligible = false;
        if (e.Pressed && e.Pressed != e.Dragged)
        {
            var pressed = e.Pressed;
            e.Pressed = null;
            Send<IPointerUp>(pressed, e, static (h, e) => h.OnPointerUp(e));
        }
        Send<IDrag>(e.Dragged, e, static (h, e) => h.OnDrag(e));
    }

    void Release(PointerEvent e, bool canClick)
    {
        if (!e.IsDown) return;
        e.IsDown = false;
        e.Eligible &= canClick;
        var hit = canClick ? FindHit(e.Position) : null;
        // If input is locked, the press ends as if the finger had left the object first.
        if (!canClick) Enter(e, null);

        var pressed = e.Pressed;
        var dragged = e.Dragged;
        if (pressed) Send<IPointerUp>(pressed, e, static (h, e) => h.OnPointerUp(e));
        if (e.Eligible && e.ClickTarget && FindHandler<IPointerClick>(hit) == e.ClickTarget)
        {
            lastClick = (e.Position, e.Time);
            Send<IPointerClick>(e.ClickTarget, e, static (h, e) => h.OnPointerClick(e));
        }

        if (e.IsDragging)
        {
            if (canClick) Send<IDrop>(FindHandler<IDrop>(hit), e, static (h, e) => h.OnDrop(e));
            Send<IEndDrag>(dragged, e, static (h, e) => h.OnEndDrag(e));
        }

        e.Pressed = null;
        e.Dragged = null;
        e.IsDragging = false;
        e.Eligible = false;
        Enter(e, null);
    }

    void Scroll()
    {
        wheel.Position = Input.PointerPosition;
        wheel.Scroll = Input.Wheel;
        wheel.Time = Time.Precise;
        Send<IScroll>(FindHandler<IScroll>(FindHit(wheel.Position)), wheel, static (h, e) => h.OnScroll(e));
    }

    /// <summary>
    /// Sends an exit event to all objects that the finger has left, the innermost first, and then an enter event to those that it has
    /// reached.
    /// </summary>
    static void Enter(PointerEvent e, SceneObject? hit)
    {
        if (ReferenceEquals(e.Hit, hit)) return;
        e.Hit = hit;

        for (var i = 0; i < e.Entered.Count;)
        {
            var o = e.Entered[i];
            if (hit && hit.IsChildOf(o)) i++;
            else
            {
                e.Entered.RemoveAt(i);
                Send<IPointerExit>(o, e, static (h, e) => h.OnPointerExit(e));
            }
        }

        var inner = 0;
        for (var o = hit; o && !e.Entered.Contains(o); o = o.Parent)
        {
            e.Entered.Insert(inner++, o);
            Send<IPointerEnter>(o, e, static (h, e) => h.OnPointerEnter(e));
        }
    }

    /// <summary>Returns the nearest object, from this one upwards, with an active component that handles this event.</summary>
    static SceneObject? FindHandler<T>(SceneObject? from) where T : class
    {
        for (var o = from; o; o = o.Parent)
        {
            var components = o.Components;
            for (var i = 0; i < components.Count; i++)
            {
                if (components[i] is T && components[i].IsActiveAndEnabled) return o;
            }
        }
        return null;
    }

    static void Send<T>(SceneObject? to, PointerEvent e, Action<T, PointerEvent> call) where T : class
    {
        if (!to) return;
        var components = to.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not T handler || !components[i].IsActiveAndEnabled) continue;
            try { call(handler, e); }
            catch (Exception x) { EngineLog.Exception(x, $"{typeof(T).Name} on \"{to.Name}\""); }
        }
    }
}
