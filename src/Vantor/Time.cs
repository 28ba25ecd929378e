namespace Vantor;

/// <summary>The clock of the whole game. Tests control it with <see cref="Step"/>.</summary>
public static class Time
{
    /// <summary>
    /// The maximum game time of a frame, in seconds. Frames can take longer if the machine was asleep, or the window was dragged.
    /// </summary>
    const double LongestStep = 1 / 3.0;

    static double origin;
    static TimeSpan utcOffset;
    static DateTime? steppedUtc;

    /// <summary>The game time since the previous frame, in seconds.</summary>
    public static float Delta { get; private set; }
    public static float SmoothDelta { get; private set; }
    public static float UnscaledDelta { get; private set; }
    /// <summary>The game time at the start of this frame, in seconds.</summary>
    public static double Now { get; private set; }
    /// <summary>The real time from the engine's start until the start of this frame, in seconds.</summary>
    public static double Unscaled { get; private set; }
    /// <summary>
    /// The real time from the engine's start until this moment, in seconds. The times of touches are measured by this clock.
    /// </summary>
    public static double Precise => Step is null && Engine.IsRunning ? Engine.Platform.Clock - origin : Unscaled;
    public static int FrameCount { get; private set; }
    /// <summary>The current date and time. If a test sets it, the clock continues from there.</summary>
    public static DateTime UtcNow
    {
        get => steppedUtc is { } utc ? utc : DateTime.UtcNow + utcOffset;
        set
        {
            utcOffset = value - DateTime.UtcNow;
            if (steppedUtc is not null) steppedUtc = value;
        }
    }
    /// <summary>
    /// Whether <see cref="UtcNow"/> or <see cref="Step"/> was set. Code that measures time by another clock must then use
    /// <see cref="UtcNow"/> instead.
    /// </summary>
    public static bool IsUtcSet => steppedUtc is not null || utcOffset != default;
    /// <summary>
    /// The speed of game time. It affects clips, particles, tweens and waits, but never the music or the times of touches.
    /// </summary>
    public static float Scale { get; set; } = 1;
    /// <summary>
    /// The maximum number of frames per second; 0 or less for no limit. Only used while <see cref="VSync"/> is 0 or there is no screen.
    /// </summary>
    public static int TargetFrameRate { get; set; } = 60;
    /// <summary>Number of screen refreshes per frame. The platform applies it when a frame is presented.</summary>
    public static int VSync { get; set; } = 1;

    /// <summary>
    /// The number of seconds by which each frame advances the time, however fast the frames run. The time stops while a
    /// <see cref="Background"/> job runs, so that no timeout passes before a load has ended. If this is null, time follows the real clock.
    /// </summary>
    public static double? Step
    {
        get;
        set
        {
            var utc = UtcNow;
            if (value is null && field is not null && Engine.IsRunning) origin = Engine.Platform.Clock - Unscaled;
            field = value;
            steppedUtc = value is null ? null : utc;
            utcOffset = utc - DateTime.UtcNow;
        }
    }

    internal static void Begin()
    {
        origin = Engine.Platform.Clock;
        Delta = 0;
        UnscaledDelta = 0;
        SmoothDelta = 0;
        Now = 0;
        Unscaled = 0;
        FrameCount = 0;
        Scale = 1;
        Step = null;
        utcOffset = default;
    }

    internal static void Advance()
    {
        var isBusy = Step is not null && Background.IsBusy;
        // Without a pause, frames would only take CPU time from the job for which they wait.
        if (isBusy) Thread.Sleep(1);
        double real;
        if (Step is { } step) real = isBusy || Assets.HasArrivals ? 0 : step;
        else real = Math.Max(0, Engine.Platform.Clock - origin - Unscaled);
        FrameCount++;
        Unscaled += real;
        if (steppedUtc is { } utc) steppedUtc = utc.AddSeconds(real);
        UnscaledDelta = (float)real;
        Delta = (float)(Math.Min(real, Step ?? LongestStep) * Scale);
        Now += Delta;
        SmoothDelta = FrameCount == 1 ? Delta : SmoothDelta + (Delta - SmoothDelta) * 0.2f;
    }

    /// <summary>Converts the time of a platform's event to the clock of <see cref="Precise"/>. 0 means now.</summary>
    internal static double FromPlatform(double stamp)
    {
        if (stamp == 0) return Precise;
        return Step is { } step ? Unscaled - Math.Clamp(Engine.Platform.Clock - stamp, 0, step) : stamp - origin;
    }
}
