namespace Vantor;

/// <summary>The screen that the game draws on, in pixels with the origin at the bottom left.</summary>
public static class Display
{
    public static int Width => throw null!;
    public static int Height => throw null!;
    /// <summary>Dots per inch, taken so that the window is as wide as a phone held in one hand.</summary>
    public static float Dpi => throw null!;
    public static Rect SafeArea => throw null!;
    /// <summary>0 when unknown.</summary>
    public static float RefreshRate => throw null!;
    public static event Action? Resized { add => throw null!; remove => throw null!; }
}

/// <summary>What the machine says of itself. Anything may be unknown: an empty text or 0.</summary>
public interface IDeviceFacts
{
    string Model { get; }
    string OperatingSystem { get; }
    string GraphicsName { get; }
    int MemoryMegabytes { get; }
    int GraphicsMemoryMegabytes { get; }
    /// <summary>As in "en-GB".</summary>
    string Locale { get; }
    long FreeStorageBytes(string folder);
    float BatteryLevel { get; }
    bool HasNetwork { get; }
}
