namespace Kestrine.Game.UI.Screens;

/// <summary>The insets by which notches and rounded corners reach into the screen, in the order left, bottom, right, top.</summary>
public static class SafeRegions
{
    static Vector4 lastSafeRegion;
    static int lastReadFrame = -1;

    static SafeRegions() => Engine.Resetting += static () =>
    {
        lastReadFrame = -1;
        DebugModeSafeRegionInsetsOverride = null;
    };

    /// <summary>Replaces the device's insets, for developers. In fractions of the screen.</summary>
    public static Vector4? DebugModeSafeRegionInsetsOverride { get; set; }

    /// <summary>The insets in fractions of the screen.</summary>
    public static Vector4 ViewportSafeRegionInsets
    {
        get
        {
            if (DebugModeSafeRegionInsetsOverride is { } insets) return insets;
            if (lastReadFrame != Time.FrameCount)
            {
                lastSafeRegion = ReadViewportSafeRegionInsets();
                lastReadFrame = Time.FrameCount;
            }
            return lastSafeRegion;
        }
    }

    public static Vector4 ViewportSafeRegionScreenPixelsInsets => Scale(ViewportSafeRegionInsets, new(Display.Width, Display.Height));

    public static Vector4 ReadViewportSafeRegionInsets()
    {
        var safe = Display.SafeArea;
        float width = Display.Width, height = Display.Height;
        return new(safe.X / width, safe.Y / height, (width - safe.X - safe.Width) / width, (height - safe.Y - safe.Height) / height);
    }

    /// <summary>Returns the insets in units of the canvas.</summary>
    public static Vector4 GetCanvasSafeRegionInsets(Canvas canvas) => Scale(ViewportSafeRegionInsets, canvas.Rect.Area.Size);

    static Vector4 Scale(Vector4 insets, Vector2 size) => insets * new Vector4(size.X, size.Y, size.X, size.Y);
}
