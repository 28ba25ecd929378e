namespace Vantor.UI;

/// <summary>Sends touches to the UI. Disabling it locks all input: what is pressed then hears exit and up, and no click.</summary>
/// <remarks>
/// The topmost graphic under a finger is hit. The nearest object upwards that handles an event gets it; enter and exit go to all of them. A
/// press that turns into a drag of something else ends without a click, so that lists scroll under buttons. Of several dispatchers, only
/// the one that was enabled last reads input.
/// While input is locked, a button may appear or be uncovered. Players who have been clicking there since before the lock don't mean it, so
/// it gets none of these clicks until it has been there for a moment. A button with a price, which may also appear without a lock, gets
/// none until it has been there for a second, or the player has paused for one.
/// </remarks>
public sealed class EventDispatcher : Component
{
    /// <summary>Clicks that follow each other within this many seconds are counted together.</summary>
    const double MultiClickTime = 0.3;
    /// <summary>Fingers that are prepared for: the mouse, ten on a screen, and from 20 on keys that act as fingers.</summary>
    const int UsualFingers = 30;

    static readonly List<EventDispatcher> Live = [];

    // Created in advance, since a finger's first touch may come in the middle of a play.
    readonly List<PointerEvent> pointers = [.. Enumerable.Range(0, UsualFingers).Select(static id => new PointerEvent { Id = id })];
    readonly List<SceneObject> hits = [];
    readonly PointerEvent wheel = new() { Id = -1 };
    SceneObject? selected;
    double unlockedAt;
    /// <summary>What was pressed last, and whether that only closes something.</summary>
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

    /// <summary>Whether this one reads input even if others are enabled after it.</summary>
    public bool ComesFirst { get; set; }

    /// <summary>In pixels.</summary>
    [Authored] public int DragThreshold { get; set; } = 10;

    /// <summary>Highest id of the fingers that this reacts to. Higher ones are a bot's, for example.</summary>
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

    /// <summary>Whether a finger is on the UI, or was until this frame.</summary>
    public bool IsPointerOverUI(int id = 0)
    {
        foreach (var e in pointers)
        {
            if (e.Id == id) return e.WasOverUI;
        }
        return false;
    }

    /// <summary>All touchable objects under a point, the topmost first; sends nothing.</summary>
    public void HitTest(Vector2 screen, List<SceneObject> into, Canvas? only = null)
    {
        using var canvases = Scratch<Canvas>.Take();
        canvases.Items.AddRange(Canvas.Drawn);

        // Later ones are in front among equals; overlays are in front of what cameras see.
        var sorted = canvases.Items;
        for (var i = 1; i < sorted.Count; i++)
            for (var k = i; k > 0 && IsInFront(sorted[k], sorted[k - 1]); k--) (sorted[k - 1], sorted[k]) = (sorted[k], sorted[k - 1]);

        foreach (var canvas in sorted)
        {
            if (!only || only == canvas) canvas.Renderer!.HitTest(screen, into);
        }

        // A nested canvas draws with another one, which knows what lies below it.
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
        // By index: a handler may disable this dispatcher, and with it the rest of the frame's touches.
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

    /// <summary>Whether a press at this point would now be taken as meant for the object there.</summary>
    public bool HearsClick(Vector2 screen) =>
        !IsBlind(FindClickTarget(screen), Time.Precise, Input.FindSeries(screen, Time.Precise));

    /// <summary>Whether the target ignores a press, since it follows others that began before the target could be pressed.</summary>
    bool IsBlind(SceneObject? target, double time, (double Quick, double Slow) seriesBegan)
    {
        var click = target ? target.Get<IPointerClick>() : null;
        var isPrice = click is { IsPrice: true };
        // Before paying, players get more time to see what for.
        var (began, wait) = isPrice ? (seriesBegan.Slow, Input.Pause) : (seriesBegan.Quick, Input.QuickPressTime);
        var tapsOn = began < Math.Min(time, unlockedAt);
        var isNew = time < unlockedAt + wait;
        if (click is { MustBeSeen: true }) return tapsOn || isNew;
        if (target == lastPress.Target || lastPress.IsExit && click is { IsExit: true }) return false;
        // A price also ignores presses for a second after a click at its place: a list may be filled anew there without a lock, and slow
        // players pause only after letting go.
        return tapsOn && isNew || isPrice && time < lastClick.Time + Input.Pause && FindClickTarget(lastClick.Position) == target;
    }

    SceneObject? FindClickTarget(Vector2 screen) => FindHandler<IPointerClick>(FindHit(screen));

    static bool IsExit(SceneObject? target) => target && target.Get<IPointerClick>() is { IsExit: true };

    void Press(PointerEvent e, (double Quick, double Slow) seriesBegan)
    {
        if (e.IsDown) Release(e, canClick: false);
        e.IsDown = e.Eligible = e.UseDragThreshold = true;
        e.PressPosition = e.Position;
        var hit = FindHit(e.Position);
        e.WasOverUI = hit;
        Enter(e, hit);

        if (selected && FindHandler<ISelected>(hit) != selected) Selected = null;
        var clickTarget = FindHandler<IPointerClick>(hit);
        e.Dragged = FindHandler<IDrag>(hit);
        e.Pressed = FindHandler<IPointerDown>(hit);
        if (IsBlind(clickTarget, e.Time, seriesBegan))
        {
            // The target doesn't look pressed either. Lists can still be dragged, and animations hurried.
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
        // When input is taken away, the press ends as if the finger had left first.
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
    /// Sends an exit to all objects that the finger left, the innermost first, and then an enter to those that it came to.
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

    /// <summary>Returns the nearest object upwards with an active component that handles this event.</summary>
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
