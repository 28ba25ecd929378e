namespace Kestrine.Rules.Execution;

public interface IMorvicClock
{
    DateTime Now();
}

/// <summary>The time at which the present command runs: the same on the device and on the server.</summary>
public interface IMorvicTime : IMorvicClock
{
    DateTime ExecutionTimestamp { get; set; }
}

public sealed class MorvicTime(IMorvicClock clock_) : IMorvicTime
{
    readonly IMorvicClock clock = clock_ ?? throw new ArgumentNullException(nameof(clock_));
    DateTime? executionTimestamp;

    public DateTime Now() => clock.Now();

    public DateTime ExecutionTimestamp
    {
        get => executionTimestamp ?? throw new InvalidOperationException(
            "MorvicTime.ExecutionTimestamp getter was called before it was ever set, this may cause out of sync issues with server. " +
            "Most likely if you were calling this from inject method. " +
            "If this is pure client, you can just manually set ExecutionTimestamp = Now() ASAP to avoid this error.");
        set => executionTimestamp = value;
    }

    /// <summary>Reduces a time to whole milliseconds. Times are stored like this, and must be the same when they are read back.</summary>
    public static DateTime GetTesselSafeTime(DateTime time) =>
        new(time.Ticks / TimeSpan.TicksPerMillisecond * TimeSpan.TicksPerMillisecond);
}

public sealed class MorvicSystemTime : IMorvicClock
{
    public DateTime Now() => DateTime.UtcNow;

    public static DateTime GetTesselSafeTime(DateTime time) => MorvicTime.GetTesselSafeTime(time);
}

/// <summary>Where the rules run. The host sets this before it runs any command.</summary>
public static class MorvicEnvironment
{
    /// <summary>Whether cheats are allowed.</summary>
    public static bool IsDebug { get; set; }
    /// <summary>Whether this is a server, which has the authoritative profiles and checks what devices send.</summary>
    public static bool IsOnServer { get; set; }
}
