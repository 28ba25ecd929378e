namespace Kestrine.Rules.Execution;

/// <summary>
/// For a device that keeps the profile itself. Its clock may be set back, and no command may be older than the last save:
/// then this one goes on from there, at the usual pace.
/// </summary>
public sealed class ContinuingClock(IMorvicClock clock, DateTime lastSaved) : IMorvicClock
{
    // Two sessions must not start at the same time.
    DateTime earliest = lastSaved.AddMilliseconds(1);
    TimeSpan ahead;

    public DateTime Now()
    {
        var now = clock.Now() + ahead;
        if (now < earliest)
        {
            ahead += earliest - now;
            now = earliest;
        }
        return earliest = now;
    }
}
