using Vantor.Graphics;
using Vantor.Sound;

namespace Vantor.Platforms;

/// <summary>
/// Provides what the engine needs from the machine. The process's first thread only waits for events and records their time. The game runs
/// on another thread, and fetches the events once per frame.
/// </summary>
public interface IPlatform
{
    /// <summary>The graphics device. It may only be used on the game's thread.</summary>
    IGraphicsDevice Graphics { get; }
    /// <summary>Whether the platform never draws anything.</summary>
    bool IsBlind => false;
    IDeviceFacts Facts { get; }
    /// <summary>The window's drawing area in pixels.</summary>
    (int Width, int Height) Size { get; }
    /// <summary>The free space on each side of the picture in a wide window, as a fraction of the picture's width.</summary>
    float RoomBeside => 0;
    float RefreshRate { get; }
    /// <summary>Whether there is a screen. Frames can then wait for its refresh.</summary>
    bool HasScreen => false;
    /// <summary>The time in seconds on the clock that also gives events their times.</summary>
    double Clock { get; }
    /// <summary>Moves the events since the last call into the list, oldest first.</summary>
    void TakeEvents(List<PlatformEvent> into);
    void Present();
    /// <summary>
    /// Opens the sound output. Called once per start. Without a device, the output is silent, but still keeps the engine's time.
    /// </summary>
    ISoundOutput OpenSound() => new SilentOutput(static () => Time.Precise);
    void SetTextInput(bool on);
    /// <summary>Sets where the text's caret is, in pixels. An input method shows its suggestions beside it.</summary>
    void PlaceTextInput(Rect caret) { }
    /// <summary>Returns the letter on the player's keyboard that is at the position of this letter on an English one.</summary>
    Key FindLetter(Key english) => english;
    string ClipboardText { get; set; }
    /// <summary>The folder for saved data. No other user or game uses it.</summary>
    string DataFolder { get; }
    bool OpenAddress(string url);
    /// <summary>Opens a folder in the system's file manager.</summary>
    bool OpenFolder(string path) => false;
    /// <summary>Whether to keep the screen from going dark. Otherwise, the system decides.</summary>
    void KeepScreenAwake(bool on) { }
    /// <summary>Limits the picture's aspect ratio, whatever the window's size. Null restores the usual limits.</summary>
    void LimitAspect(AspectRange? shape);
    /// <summary>The object that shows notifications, or null if the system can't show any. Some systems take long to answer.</summary>
    Task<INotices?> Notices => Task.FromResult<INotices?>(null);
    /// <summary>
    /// Whether the window could be minimised without the engine knowing. Some systems don't report that a window is minimised, so this is
    /// true whenever the window has lost the focus.
    /// </summary>
    bool MayBeMinimised => false;
    void Minimise();
    void Quit();
}

public enum PlatformEventKind : byte
{
    TouchBegan, TouchMoved, TouchEnded, TouchCanceled, KeyDown, KeyUp, Wheel, Text, Composition, Resized, Minimised, Restored, FocusLost,
    FocusGained, QuitRequested, LowMemory,
}

/// <summary>One event with the time at which it happened.</summary>
public readonly record struct PlatformEvent(
    PlatformEventKind Kind, double Time, int Finger = 0, Vector2 Position = default, Key Key = Key.None, string? Text = null);
