namespace Vantor;

public enum TouchPhase : byte { Began, Moved, Stationary, Ended, Canceled }

/// <summary>What one finger did. The mouse is a finger, and lane keys act as fingers too.</summary>
public readonly record struct Touch(int Id, TouchPhase Phase, Vector2 Position, Vector2 Delta, double Time);

public enum Key : short
{
    None, Escape, Enter, Space, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown, Shift, Control, Alt,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Backquote,
}

/// <summary>This frame's input, drained once at its start. Time stamps are on the clock of <see cref="Time.Precise"/>.</summary>
public static class Input
{
    /// <summary>Every touch event since the last frame, in order: a finger that came and went has two.</summary>
    public static ReadOnlySpan<Touch> TouchEvents => throw null!;
    /// <summary>The fingers that are down now, or ended in this frame, once each with their latest state.</summary>
    public static ReadOnlySpan<Touch> Touches => throw null!;
    public static bool AnyTouchDown => throw null!;
    public static Vector2 PointerPosition => throw null!;
    public static bool IsDown(Key key) => throw null!;
    public static bool WentDown(Key key) => throw null!;
    public static bool WentUp(Key key) => throw null!;
    public static Vector2 Wheel => throw null!;
    /// <summary>Characters typed in this frame while text input is on.</summary>
    public static string TypedText => throw null!;
    public static bool TextInputActive { get => throw null!; set => throw null!; }
    /// <summary>Feeds an event as if a device had sent it: for key maps, bots and tests. A time of 0 means now.</summary>
    public static void Inject(int id, TouchPhase phase, Vector2 position, double time = 0) => throw null!;
    public static void Inject(Key key, bool down, double time = 0) => throw null!;
}

public static class Clipboard
{
    public static string Text { get => throw null!; set => throw null!; }
}
