namespace Vantor;

/// <summary>The screen that the game draws on, in pixels with the origin at the bottom left.</summary>
public static class Display
{
    /// <summary>The usual width of a phone, in inches.</summary>
    const float PhoneWidth = 2.7f;

    public static int Width => Engine.Platform.Size.Width;
    public static int Height => Engine.Platform.Size.Height;
    /// <summary>Dots per inch, as if the window were as wide as a phone that is held in one hand.</summary>
    public static float Dpi => Width / PhoneWidth;
    /// <summary>
    /// The free space on each side of the screen in a wide window, as a fraction of the screen's width. Only a soft glow is drawn there.
    /// </summary>
    public static float RoomBeside => Engine.Platform.RoomBeside;
    public static Rect SafeArea => new(0, 0, Width, Height);
    public static event Action? Resized;

    internal static void TellResized() => Engine.Guard(Resized);
    internal static void Reset() => Resized = null;
}

/// <summary>Facts about the machine. Unknown ones are empty or 0.</summary>
public interface IDeviceFacts
{
    string Model { get; }
    string OperatingSystem { get; }
    string GraphicsName { get; }
    /// <summary>Whether the CPU draws, because there is no graphics card. Drawing is slow then.</summary>
    bool DrawsByProcessor { get; }
    int MemoryMegabytes { get; }
    int GraphicsMemoryMegabytes { get; }
    /// <summary>The player's language and region, such as "en-GB".</summary>
    string Locale { get; }
    float BatteryLevel { get; }
    bool HasNetwork { get; }
}
