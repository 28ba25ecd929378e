using Vantor.Graphics;
using Vantor.Sound;

namespace Vantor.Platforms;

/// <summary>
/// What the engine needs of the machine. The first thread of the process only waits for events and stamps them;
/// the game runs on another and takes them once a frame.
/// </summary>
public interface IPlatform
{
    /// <summary>Only for the game's thread.</summary>
    IGraphicsDevice Graphics { get; }
    /// <summary>Whether nothing is drawn at all.</summary>
    bool IsBlind => false;
    IDeviceFacts Facts { get; }
    /// <summary>The window's drawing area in pixels.</summary>
    (int Width, int Height) Size { get; }
    /// <summary>How much room a wide window has left on each side of the picture, in widths of the picture.</summary>
    float RoomBeside => 0;
    float RefreshRate { get; }
    /// <summary>Whether there is a screen, whose refresh each frame can wait for.</summary>
    bool HasScreen => false;
    /// <summary>Seconds on the clock that stamps the events.</summary>
    double Clock { get; }
    /// <summary>Moves the events since the last call into the list, oldest first.</summary>
    void TakeEvents(List<PlatformEvent> into);
    void Present();
    /// <summary>Opens the sound output; called once per start. Without a device, it's silent and keeps the engine's time.</summary>
    ISoundOutput OpenSound() => new SilentOutput(static () => Time.Precise);
    void SetTextInput(bool on);
    /// <summary>Sets where the text's caret is, in pixels. An input method shows its suggestions beside it.</summary>
    void PlaceTextInput(Rect caret) { }
    /// <summary>Returns the letter that the player's keyboard has in the place of this one on an English keyboard.</summary>
    Key FindLetter(Key english) => english;
    string ClipboardText { get; set; }
    /// <summary>A folder for saved data that belongs to this user and game alone.</summary>
    string DataFolder { get; }
    bool OpenAddress(string url);
    /// <summary>Opens a folder in the system's file manager.</summary>
    bool OpenFolder(string path) => false;
    /// <summary>On keeps the screen from going dark; off leaves it to the system.</summary>
    void KeepScreenAwake(bool on) { }
    /// <summary>Keeps the picture in this shape, whatever becomes of the window. Null lets it follow the window again.</summary>
    void LimitAspect(AspectRange? shape);
    /// <summary>Null where the system can't show any. Some systems take long to tell.</summary>
    Task<INotices?> Notices => Task.FromResult<INotices?>(null);
    /// <summary>
    /// Whether the window may be minimised without the engine knowing: some systems don't tell, so it may be whenever it has lost the
    /// focus.
    /// </summary>
    bool MayBeMinimised => false;
    /// <summary>Puts the window away; the game keeps its state.</summary>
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
