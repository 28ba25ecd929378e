namespace Vantor;

/// <summary>The one clock. Tests drive it with <see cref="Step"/>.</summary>
public static class Time
{
    /// <summary>A longer frame (the machine slept, the window was dragged) counts as this much game time.</summary>
    const double LongestStep = 1 / 3.0;

    static double origin;
    static TimeSpan utcOffset;
    static DateTime? steppedUtc;

    /// <summary>Seconds of game time that this frame covers.</summary>
    public static float Delta { get; private set; }
    public static float SmoothDelta { get; private set; }
    public static float UnscaledDelta { get; private set; }
    /// <summary>Game time in seconds at the start of this frame.</summary>
    public static double Now { get; private set; }
    /// <summary>Real seconds since the start, at the start of this frame.</summary>
    public static double Unscaled { get; private set; }
    /// <summary>Real seconds since the start, read at this very moment; touches are stamped on this clock.</summary>
    public static double Precise => Step is null && Engine.IsRunning ? Engine.Platform.Clock - origin : Unscaled;
    public static int FrameCount { get; private set; }
    /// <summary>Tests may set it; it runs on from there.</summary>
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
    /// Whether the time was set, or is stepped. Code that counts time by another clock then has to follow <see cref="UtcNow"/>.
    /// </summary>
    public static bool IsUtcSet => steppedUtc is not null || utcOffset != default;
    /// <summary>Slows clips, particles, tweens and waits; never music or touch stamps.</summary>
    public static float Scale { get; set; } = 1;
    /// <summary>Counts only while <see cref="VSync"/> is 0, or where there is no screen. 0 or less is as fast as it goes.</summary>
    public static int TargetFrameRate { get; set; } = 60;
    /// <summary>Number of screen refreshes per frame; the platform honours it when it presents.</summary>
    public static int VSync { get; set; } = 1;

    /// <summary>
    /// From now on each frame takes exactly this long, however fast it runs. Null follows the real clock.
    /// While a <see cref="Background"/> job runs, time stands: a deadline must not pass before a load can answer.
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
        Delta = UnscaledDelta = SmoothDelta = 0;
        Now = Unscaled = 0;
        FrameCount = 0;
        Scale = 1;
        Step = null;
        utcOffset = default;
    }

    internal static void Advance()
    {
        var isBusy = Step is not null && Background.IsBusy;
        // Without a pause, frames would only take CPU time from the job that they wait for.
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

    /// <summary>Brings a platform's stamp onto the clock of <see cref="Precise"/>; 0 is now.</summary>
    internal static double FromPlatform(double stamp)
    {
        if (stamp == 0) return Precise;
        return Step is { } step ? Unscaled - Math.Clamp(Engine.Platform.Clock - stamp, 0, step) : stamp - origin;
    }
}
