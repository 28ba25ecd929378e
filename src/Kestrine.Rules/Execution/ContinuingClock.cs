namespace Kestrine.Rules.Execution;

/// <summary>
/// A clock for devices that keep the profile themselves. If the device's clock is set back, this one goes on from the last save at the
/// usual pace, since no command may be older than that.
/// </summary>
public sealed class ContinuingClock(IMorvicClock clock, DateTime lastSaved) : IMorvicClock
{
    static readonly TimeSpan longestCatchUp = TimeSpan.FromDays(30);

    // Two sessions must not start at the same time.
    DateTime earliest = lastSaved.AddMilliseconds(1);
    TimeSpan ahead;

    /// <summary>
    /// The game's time when it is started again. While the device's clock is behind the last save, the game's time advances by as much as
    /// that clock has: if it was once set ahead, all boxes and seasons would otherwise have to wait for that date.
    /// </summary>
    /// <param name="deviceThen">What the device's clock said at the last save.</param>
    public static DateTime GoOn(DateTime lastSaved, DateTime deviceThen, DateTime deviceNow)
    {
        var moved = deviceNow > deviceThen ? deviceNow - deviceThen : TimeSpan.Zero;
        if (deviceNow < lastSaved) return lastSaved + moved;
        // From here on, the game's time waits until the device's clock has caught up. Its lead is limited: the clock may only have been
        // corrected, after a flat battery for example, and that mustn't take the player years ahead.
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
