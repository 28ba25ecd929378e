namespace Vantor;

/// <summary>The screen that the game draws on, in pixels with the origin at the bottom left.</summary>
public static class Display
{
    /// <summary>How wide a phone held in one hand is, in inches.</summary>
    const float PhoneWidth = 2.7f;

    public static int Width => Engine.Platform.Size.Width;
    public static int Height => Engine.Platform.Size.Height;
    /// <summary>Dots per inch, taken so that the window is as wide as a phone held in one hand.</summary>
    public static float Dpi => Width / PhoneWidth;
    /// <summary>Free space on each side of the screen in a wide window, in screen widths. Only soft light is drawn there.</summary>
    public static float RoomBeside => Engine.Platform.RoomBeside;
    public static Rect SafeArea => new(0, 0, Width, Height);
    public static event Action? Resized;

    internal static void TellResized() => Engine.Guard(Resized);
    internal static void Reset() => Resized = null;
}

/// <summary>What the machine says of itself. Anything may be unknown: an empty text or 0.</summary>
public interface IDeviceFacts
{
    string Model { get; }
    string OperatingSystem { get; }
    string GraphicsName { get; }
    /// <summary>Whether the CPU draws, for lack of a graphics card: then every pixel counts.</summary>
    bool DrawsByProcessor { get; }
    int MemoryMegabytes { get; }
    int GraphicsMemoryMegabytes { get; }
    /// <summary>As in "en-GB".</summary>
    string Locale { get; }
    float BatteryLevel { get; }
    bool HasNetwork { get; }
}
