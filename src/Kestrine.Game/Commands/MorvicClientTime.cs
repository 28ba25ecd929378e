namespace Kestrine.Game.Commands;

/// <summary>
/// The clock that commands are stamped with. It never goes back, whatever the device's clock does: the rules refuse a command from before
/// the last save, and a player whose clock was wrong for a day would be locked out for that day.
/// </summary>
public sealed class MorvicClientTime(IServerTime serverTime) : IMorvicClock
{
    static readonly TimeSpan step = TimeSpan.FromMilliseconds(1);

    DateTime latest;
    TimeSpan ahead;

    public DateTime Now()
    {
        var now = serverTime.GetCurrentTime() + ahead;
        if (now < latest)
        {
            ahead += latest - now;
            now = latest;
        }
        return latest = now;
    }

    /// <summary>From now on the clock shows later times than that one.</summary>
    public void StartAfter(DateTime time)
    {
        if (latest <= time) latest = time + step;
    }
}

/// <summary>Between commands the rules' time goes on, since screens ask them what has ended by now.</summary>
public sealed class MorvicClientTimeVantorUpdater : Component
{
    public IMorvicTime? ClientTime;

    protected override void OnUpdate()
    {
        if (ClientTime is { } time) time.ExecutionTimestamp = MorvicTime.GetTesselSafeTime(time.Now());
    }
}
