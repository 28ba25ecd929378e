using System.Runtime.InteropServices;
using Vantor.Platforms;

namespace Vantor;

public enum TouchPhase : byte { Began, Moved, Stationary, Ended, Canceled }

/// <summary>A touch event of one finger. The mouse and the lane keys also count as fingers.</summary>
public readonly record struct Touch(int Id, TouchPhase Phase, Vector2 Position, Vector2 Delta, double Time)
{
    public bool IsDown => Phase < TouchPhase.Ended;
    /// <summary>
    /// The start times of the two series of presses to which this press belongs, or its own time if it begins them. In the quick series,
    /// less than <see cref="Input.QuickPressTime"/> passes between presses, in the slow one less than <see cref="Input.SlowPressTime"/>.
    /// </summary>
    internal (double Quick, double Slow) SeriesBegan { get; init; }
}

/// <summary>A key. <c>None</c> stands for all keys that aren't listed here, so that they work where the player may press any key.</summary>
public enum Key : short
{
    None, Escape, Enter, Space, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown, Shift, Control, Alt,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Backquote,
}

/// <summary>
/// The input of the current frame, which is read at the frame's start. Its times are those of <see cref="Time.Precise"/>.
/// </summary>
public static class Input
{
    /// <summary>
    /// The maximum number of seconds between the presses of a quick series. Within so short a time, players can't react to something that
    /// appears.
    /// </summary>
    public const double QuickPressTime = 0.5;
    /// <summary>
    /// The maximum number of seconds between the presses of a slow series. After such a time without a press, the player has surely seen
    /// what is on the screen.
    /// </summary>
    public const double SlowPressTime = 1;
    /// <summary>
    /// Presses within this distance, in inches, count as presses in the same place, since a finger never hits the same point twice.
    /// </summary>
    const float SamePlace = 0.3f;

    static readonly List<PlatformEvent> Arrived = [], Injected = [];
    static readonly List<Touch> Events = [], Fingers = [];
    /// <summary>
    /// The latest presses. If two thumbs tap in turn, almost twice the <see cref="SlowPressTime"/> may pass between two presses of the same
    /// thumb, so presses are kept for that long. When the list is full, the oldest press is removed, since nothing may be allocated during
    /// a song.
    /// </summary>
    static readonly List<Touch> Presses = new(60);
    static readonly bool[] Down = new bool[(int)Key.Backquote + 1], JustDown = new bool[Down.Length], JustUp = new bool[Down.Length];
    static bool hearsText, isBack;
    /// <summary>The text that an input method has composed last.</summary>
    static string composition = "";
    /// <summary>
    /// Whether the game has already taken <see cref="composition"/>, before it was complete. Some input methods still type this text a
    /// moment later, and then it is ignored.
    /// </summary>
    static bool isSettled;

    /// <summary>
    /// All touch events since the last frame, in their order. A finger that was pressed and lifted within a frame has two events.
    /// </summary>
    public static ReadOnlySpan<Touch> TouchEvents => CollectionsMarshal.AsSpan(Events);
    /// <summary>The fingers that are pressed, or were lifted in this frame. Each finger appears once, with its latest state.</summary>
    public static ReadOnlySpan<Touch> Touches => CollectionsMarshal.AsSpan(Fingers);
    public static bool AnyTouchDown
    {
        get
        {
            foreach (var finger in Fingers)
            {
                if (finger.IsDown) return true;
            }
            return false;
        }
    }
    /// <summary>The position of the mouse, or of the finger that last sent an event.</summary>
    public static Vector2 PointerPosition { get; private set; }
    /// <summary>The id of the finger that was pressed last. 0 is the mouse.</summary>
    public static int LastFinger { get; private set; }
    public static bool IsDown(Key key) => Down[(int)key];
    public static bool WentDown(Key key) => JustDown[(int)key];
    public static bool WentUp(Key key) => JustUp[(int)key];
    public static Vector2 Wheel { get; private set; }
    /// <summary>
    /// Whether the player has done nothing since the last frame, and no finger is pressed. Returning to the window counts as doing
    /// something.
    /// </summary>
    public static bool IsIdle => !isBack && Fingers.Count == 0 && Wheel == default && !JustDown.Contains(true);
    /// <summary>The characters that were typed in this frame. Empty while text input is off.</summary>
    public static string TypedText { get; private set; } = "";
    /// <summary>
    /// The text that an input method is still composing: a syllable or a whole sentence. When it is complete, it is typed.
    /// </summary>
    public static string ComposedText { get; private set; } = "";
    /// <summary>Whether the player is writing. Most keys are then part of the text.</summary>
    public static bool TextInputActive
    {
        get;
        set
        {
            field = value;
            HearText();
        }
    }
    /// <summary>Whether typing a letter would begin a text. Until this happens, keys have their usual functions.</summary>
    public static bool TextInputAwaited
    {
        get;
        set
        {
            field = value;
            HearText();
        }
    }

    /// <summary>
    /// Returns the text that has been composed so far, and restarts the input method. For callers that can't wait until the text is
    /// complete.
    /// </summary>
    public static string TakeComposedText()
    {
        if (ComposedText.Length > 0)
        {
            Engine.Platform.SetTextInput(false);
            if (hearsText) Engine.Platform.SetTextInput(true);
        }
        return SettleComposition();
    }

    static string SettleComposition()
    {
        var text = ComposedText;
        isSettled = true;
        ComposedText = "";
        return text;
    }

    static void HearText()
    {
        if (hearsText == (TextInputActive || TextInputAwaited)) return;
        hearsText = !hearsText;
        Engine.Platform.SetTextInput(hearsText);
    }

    /// <summary>
    /// Raised when a key is pressed (with true) or released (with false), with the event's time. Touches that a listener injects belong to
    /// the same frame: in this way, lane keys act as fingers.
    /// </summary>
    public static event Action<Key, bool, double>? KeyEvent;

    /// <summary>Adds a touch event as if it came from a device, for lane keys, bots and tests. The time 0 means now.</summary>
    public static void Inject(int id, TouchPhase phase, Vector2 position, double time = 0)
    {
        if (phase == TouchPhase.Stationary) return;
        var kind = phase switch
        {
            TouchPhase.Began => PlatformEventKind.TouchBegan,
            TouchPhase.Moved => PlatformEventKind.TouchMoved,
            TouchPhase.Ended => PlatformEventKind.TouchEnded,
            _ => PlatformEventKind.TouchCanceled,
        };
        Injected.Add(new(kind, time == 0 ? Time.Precise : time, id, position));
    }

    public static void Inject(Key key, bool down, double time = 0) =>
        Injected.Add(new(down ? PlatformEventKind.KeyDown : PlatformEventKind.KeyUp, time == 0 ? Time.Precise : time, Key: key));

    internal static void Read()
    {
        Events.Clear();
        for (var i = Fingers.Count - 1; i >= 0; i--)
        {
            if (!Fingers[i].IsDown) Fingers.RemoveAt(i);
            else Fingers[i] = Fingers[i] with { Phase = TouchPhase.Stationary, Delta = default };
        }
        Array.Clear(JustDown);
        Array.Clear(JustUp);
        Wheel = default;
        isBack = false;
        if (TypedText.Length > 0) TypedText = "";

        Arrived.Clear();
        Engine.Platform.TakeEvents(Arrived);
        foreach (var e in Arrived) Accept(e with { Time = Time.FromPlatform(e.Time) });
        for (var i = 0; i < Injected.Count; i++) Accept(Injected[i]);
        Injected.Clear();
    }

    static void Accept(in PlatformEvent e)
    {
        switch (e.Kind)
        {
            case PlatformEventKind.TouchBegan: Touch(e, TouchPhase.Began); break;
            case PlatformEventKind.TouchMoved: Touch(e, TouchPhase.Moved); break;
            case PlatformEventKind.TouchEnded: Touch(e, TouchPhase.Ended); break;
            case PlatformEventKind.TouchCanceled: Touch(e, TouchPhase.Canceled); break;
            case PlatformEventKind.KeyDown:
                isSettled = false;
                Press(e.Key, true, e.Time);
                break;
            case PlatformEventKind.KeyUp: Press(e.Key, false, e.Time); break;
            case PlatformEventKind.Wheel: Wheel += e.Position; break;
            case PlatformEventKind.Text:
                if (!isSettled || e.Text != composition) TypedText += e.Text;
                // The next syllable is kept: on Wayland, it is reported before the previous one is typed.
                isSettled = false;
                composition = ComposedText;
                break;
            case PlatformEventKind.Composition:
                ComposedText = e.Text ?? "";
                if (ComposedText.Length > 0)
                {
                    isSettled = false;
                    composition = ComposedText;
                }
                break;
            default:
                // When the focus is lost, input methods stop, most of them without typing their unfinished text.
                if (e.Kind == PlatformEventKind.FocusLost) TypedText += SettleComposition();
                // All keys and fingers are released here, since their releases aren't reported while another window has the focus.
                if (e.Kind is PlatformEventKind.FocusLost or PlatformEventKind.Minimised) ReleaseAll(e.Time);
                isBack |= e.Kind is PlatformEventKind.FocusGained or PlatformEventKind.Restored;
                Engine.Accept(e.Kind);
                break;
        }
    }

    static void Touch(in PlatformEvent e, TouchPhase phase)
    {
        PointerPosition = e.Position;
        if (phase == TouchPhase.Began) LastFinger = e.Finger;

        var at = IndexOf(e.Finger);
        // Movements and releases without a press are ignored: the mouse also moves while no button is pressed, and a release may be
        // reported again after the focus was lost.
        if (phase != TouchPhase.Began && (at < 0 || !Fingers[at].IsDown)) return;
        if (phase == TouchPhase.Began && at >= 0 && Fingers[at].IsDown)
            Events.Add(Fingers[at] with { Phase = TouchPhase.Canceled, Delta = default, Time = e.Time });

        var delta = phase == TouchPhase.Began ? default : e.Position - Fingers[at].Position;
        var touch = new Touch(e.Finger, phase, e.Position, delta, e.Time);
        if (phase == TouchPhase.Began)
        {
            while (Presses.Count == Presses.Capacity || Presses.Count > 0 && e.Time - Presses[0].Time >= 2 * SlowPressTime)
                Presses.RemoveAt(0);
            touch = touch with { SeriesBegan = FindSeries(e.Position, e.Time) };
            Presses.Add(touch);
        }

        Events.Add(touch);
        if (at < 0) Fingers.Add(touch);
        else Fingers[at] = touch with { Delta = phase == TouchPhase.Began ? default : Fingers[at].Delta + delta };
    }

    /// <summary>
    /// Returns the start times of the quick and the slow series of presses that a press at this place and time would continue. The presses
    /// of a series may come from several fingers and the mouse.
    /// </summary>
    internal static (double Quick, double Slow) FindSeries(Vector2 position, double time)
    {
        var next = time;
        for (var i = Presses.Count - 1; i >= 0 && next - Presses[i].Time < SlowPressTime; next = Presses[i--].Time)
        {
            var press = Presses[i];
            if (Vector2.Distance(position, press.Position) >= SamePlace * Display.Dpi) continue;
            // If the player has pressed elsewhere in between, this press is intended, and begins a new quick series.
            var isQuick = i == Presses.Count - 1 && time - press.Time < QuickPressTime;
            return (isQuick ? press.SeriesBegan.Quick : time, press.SeriesBegan.Slow);
        }
        return (time, time);
    }

    static int IndexOf(int finger)
    {
        for (var i = 0; i < Fingers.Count; i++)
        {
            if (Fingers[i].Id == finger) return i;
        }
        return -1;
    }

    static void Press(Key key, bool down, double time)
    {
        if (Down[(int)key] == down) return;
        Down[(int)key] = down;
        (down ? JustDown : JustUp)[(int)key] = true;
        // If a listener throws, the rest of the frame's input must still be read.
        foreach (var listener in Delegate.EnumerateInvocationList(KeyEvent))
        {
            try { listener(key, down, time); }
            catch (Exception e) { EngineLog.Exception(e, "On a key"); }
        }
    }

    static void ReleaseAll(double time)
    {
        for (var i = 0; i < Fingers.Count; i++)
        {
            if (Fingers[i].IsDown)
                Touch(new(PlatformEventKind.TouchCanceled, time, Fingers[i].Id, Fingers[i].Position), TouchPhase.Canceled);
        }
        for (var i = 0; i < Down.Length; i++) Press((Key)i, false, time);
    }

    internal static void Reset()
    {
        Events.Clear();
        Fingers.Clear();
        Injected.Clear();
        Array.Clear(Down);
        Array.Clear(JustDown);
        Array.Clear(JustUp);
        KeyEvent = null;
        TextInputAwaited = false;
        TextInputActive = false;
        TypedText = "";
        ComposedText = "";
        composition = "";
        Wheel = default;
        PointerPosition = default;
        isBack = false;
        isSettled = false;
        Presses.Clear();
    }
}

public static class Clipboard
{
    public static string Text { get => Engine.Platform.ClipboardText; set => Engine.Platform.ClipboardText = value; }
}
