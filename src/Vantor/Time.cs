namespace Vantor;

/// <summary>The one clock. Tests drive it with <see cref="Step"/>.</summary>
public static class Time
{
    /// <summary>Seconds of game time that this frame covers.</summary>
    public static float Delta => throw null!;
    public static float SmoothDelta => throw null!;
    public static float UnscaledDelta => throw null!;
    /// <summary>Game time in seconds at the start of this frame.</summary>
    public static double Now => throw null!;
    /// <summary>Real seconds since the start, at the start of this frame.</summary>
    public static double Unscaled => throw null!;
    /// <summary>Real seconds since the start, read at this very moment; touches are stamped on this clock.</summary>
    public static double Precise => throw null!;
    public static double SinceSceneLoad => throw null!;
    public static int FrameCount => throw null!;
    public static DateTime UtcNow => throw null!;
    /// <summary>Slows clips, particles, tweens and waits; never music or touch stamps.</summary>
    public static float Scale { get => throw null!; set => throw null!; }
    public static int TargetFrameRate { get => throw null!; set => throw null!; }
    public static int VSync { get => throw null!; set => throw null!; }
    /// <summary>From now on each frame takes exactly this long, however fast it runs. Null follows the real clock.</summary>
    public static double? Step { get => throw null!; set => throw null!; }
}
