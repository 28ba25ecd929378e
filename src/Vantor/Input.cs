using System.Runtime.InteropServices;
using Vantor.Platforms;

namespace Vantor;

public enum TouchPhase : byte { Began, Moved, Stationary, Ended, Canceled }

/// <summary>What one finger did. The mouse is a finger, and lane keys act as fingers too.</summary>
public readonly record struct Touch(int Id, TouchPhase Phase, Vector2 Position, Vector2 Delta, double Time)
{
    public bool IsDown => Phase < TouchPhase.Ended;
    /// <summary>
    /// When the series of presses began to which this one belongs: the second click of a double-click has the time of the first. In a quick
    /// series, less than <see cref="Input.QuickPressTime"/> passes between presses, in a slow one less than <see cref="Input.Pause"/>.
    /// </summary>
    internal (double Quick, double Slow) SeriesBegan { get; init; }
}

/// <summary><c>None</c> stands for all keys that aren't listed: what any key closes is closed by them, too.</summary>
public enum Key : short
{
    None, Escape, Enter, Space, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown, Shift, Control, Alt,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Backquote,
}

/// <summary>This frame's input, drained once at its start. Time stamps are on the clock of <see cref="Time.Precise"/>.</summary>
public static class Input
{
    /// <summary>Most seconds between the presses of a quick series: players don't react to what appears in so short a time.</summary>
    public const double QuickPressTime = 0.5;
    /// <summary>Seconds without a press after which the player has surely looked at what is on the screen.</summary>
    public const double Pause = 1;
    /// <summary>
    /// Distance in inches within which presses count as in the same place, since a finger never hits the same point twice.
    /// </summary>
    const float SamePlace = 0.3f;

    static readonly List<PlatformEvent> Arrived = [], Injected = [];
    static readonly List<Touch> Events = [], Fingers = [];
    /// <summary>
    /// The latest presses, kept for twice the <see cref="Pause"/>: of two thumbs that take turns, each returns to its own place within that
    /// time. When the list is full, the oldest is dropped, since a play must not allocate.
    /// </summary>
    static readonly List<Touch> Presses = new(60);
    static readonly bool[] Down = new bool[(int)Key.Backquote + 1], JustDown = new bool[Down.Length], JustUp = new bool[Down.Length];
    static bool hearsText, isBack;
    /// <summary>The text that an input method composed last, until it is typed.</summary>
    static string composition = "";
    /// <summary>Whether the composed text was already taken. Some input methods still type it a moment later: it's ignored then.</summary>
    static bool isSettled;

    /// <summary>Every touch event since the last frame, in order: a finger that came and went has two.</summary>
    public static ReadOnlySpan<Touch> TouchEvents => CollectionsMarshal.AsSpan(Events);
    /// <summary>The fingers that are down now, or ended in this frame, once each with their latest state.</summary>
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
    /// <summary>Where the mouse is, or the finger that last did something.</summary>
    public static Vector2 PointerPosition { get; private set; }
    /// <summary>The finger that came down last. 0 is the mouse.</summary>
    public static int LastFinger { get; private set; }
    public static bool IsDown(Key key) => Down[(int)key];
    public static bool WentDown(Key key) => JustDown[(int)key];
    public static bool WentUp(Key key) => JustUp[(int)key];
    public static Vector2 Wheel { get; private set; }
    /// <summary>
    /// Whether the player did nothing since the last frame, and no finger rests on the screen. Coming back to the window counts as doing
    /// something.
    /// </summary>
    public static bool IsIdle => !isBack && Fingers.Count == 0 && Wheel == default && !JustDown.Contains(true);
    /// <summary>Characters typed in this frame while text input is on.</summary>
    public static string TypedText { get; private set; } = "";
    /// <summary>The text that an input method is still composing, a syllable or a whole sentence. Once complete, it's typed.</summary>
    public static string ComposedText { get; private set; } = "";
    /// <summary>Whether the player is writing, so that most keys belong to the text.</summary>
    public static bool TextInputActive
    {
        get;
        set
        {
            field = value;
            HearText();
        }
    }
    /// <summary>Whether the next letter may begin a text. Until then, keys do what they always do.</summary>
    public static bool TextInputAwaited
    {
        get;
        set
        {
            field = value;
            HearText();
        }
    }

    /// <summary>Returns the text composed so far and restarts the input method, for callers that can't wait until it's complete.</summary>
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
    /// Raised for each key with its time stamp while the frame's input is being read. Touches that a listener injects belong to the same
    /// frame: this is how lane keys become fingers.
    /// </summary>
    public static event Action<Key, bool, double>? KeyEvent;

    /// <summary>Feeds an event as if a device had sent it: for key maps, bots and tests. A time of 0 means now.</summary>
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
                // Keeps the next syllable, which on Wayland is reported before the last one is typed.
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
                // Input methods end with the focus, most of them without typing what they were working on.
                if (e.Kind == PlatformEventKind.FocusLost) TypedText += SettleComposition();
                // Without the focus, releases aren't reported.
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
        // The mouse also moves while nothing is pressed, and an end may come again after a loss of focus.
        if (phase != TouchPhase.Began && (at < 0 || !Fingers[at].IsDown)) return;
        if (phase == TouchPhase.Began && at >= 0 && Fingers[at].IsDown)
            Events.Add(Fingers[at] with { Phase = TouchPhase.Canceled, Delta = default, Time = e.Time });

        var delta = phase == TouchPhase.Began ? default : e.Position - Fingers[at].Position;
        var touch = new Touch(e.Finger, phase, e.Position, delta, e.Time);
        if (phase == TouchPhase.Began)
        {
            while (Presses.Count == Presses.Capacity || Presses.Count > 0 && e.Time - Presses[0].Time >= 2 * Pause) Presses.RemoveAt(0);
            touch = touch with { SeriesBegan = FindSeries(e.Position, e.Time) };
            Presses.Add(touch);
        }

        Events.Add(touch);
        if (at < 0) Fingers.Add(touch);
        else Fingers[at] = touch with { Delta = phase == TouchPhase.Began ? default : Fingers[at].Delta + delta };
    }

    /// <summary>
    /// Returns when the series began to which a press at this place and time would belong. Any finger can continue it, or the mouse.
    /// </summary>
    internal static (double Quick, double Slow) FindSeries(Vector2 position, double time)
    {
        var next = time;
        for (var i = Presses.Count - 1; i >= 0 && next - Presses[i].Time < Pause; next = Presses[i--].Time)
        {
            var press = Presses[i];
            if (Vector2.Distance(position, press.Position) >= SamePlace * Display.Dpi) continue;
            // A press elsewhere in between ends a quick series: the player then means this one.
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
        // A mistake in a listener must not cost the frame the rest of its input.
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
        TextInputActive = TextInputAwaited = false;
        TypedText = ComposedText = composition = "";
        Wheel = PointerPosition = default;
        isBack = isSettled = false;
        Presses.Clear();
    }
}

public static class Clipboard
{
    public static string Text { get => Engine.Platform.ClipboardText; set => Engine.Platform.ClipboardText = value; }
}
