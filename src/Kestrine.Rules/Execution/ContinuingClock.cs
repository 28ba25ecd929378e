namespace Kestrine.Rules.Execution;

/// <summary>
/// For a device that keeps the profile itself. Its clock may be set back, and no command may be older than the last save:
/// then this one goes on from there, at the usual pace.
/// </summary>
public sealed class ContinuingClock(IMorvicClock clock, DateTime lastSaved) : IMorvicClock
{
    static readonly TimeSpan longestCatchUp = TimeSpan.FromDays(30);

    // Two sessions must not start at the same time.
    DateTime earliest = lastSaved.AddMilliseconds(1);
    TimeSpan ahead;

    /// <summary>
    /// The game's time when it is started again. Whose clock was ahead for an evening would otherwise wait for that date with every box and
    /// season: while the device's clock is behind the last save, time goes on by what that clock has moved on.
    /// </summary>
    /// <param name="deviceThen">What the device's clock said at the last save.</param>
    public static DateTime GoOn(DateTime lastSaved, DateTime deviceThen, DateTime deviceNow)
    {
        var moved = deviceNow > deviceThen ? deviceNow - deviceThen : TimeSpan.Zero;
        if (deviceNow < lastSaved) return lastSaved + moved;
        // The clock has caught up, and the two are brought together again. Perhaps it was only set right, after a flat battery for example:
        // that mustn't take the player years ahead.
        var ahead = lastSaved > deviceThen ? lastSaved - deviceThen : TimeSpan.Zero;
        var caughtUp = lastSaved + (ahead < longestCatchUp ? ahead : longestCatchUp);
        return deviceNow > caughtUp ? deviceNow : caughtUp;
    }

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
