namespace Kestrine.Rules.Execution;

/// <summary>
/// A clock for devices that keep the profile themselves. If the device's clock is set back, this clock continues from the time of the last
/// save, since commands must not be older than that.
/// </summary>
public sealed class ContinuingClock(IMorvicClock clock, DateTime lastSaved) : IMorvicClock
{
    static readonly TimeSpan longestCatchUp = TimeSpan.FromDays(30);

    // Two sessions must not have the same start time.
    DateTime earliest = lastSaved.AddMilliseconds(1);
    TimeSpan ahead;

    /// <summary>
    /// Returns the game's time when the game is started again. If the device's clock is behind the last save, the game's time goes on from
    /// that save, by as much as the device's clock has advanced since. Otherwise, a clock that was set ahead and back again would stop all
    /// boxes and seasons.
    /// </summary>
    /// <param name="deviceThen">What the device's clock said at the last save.</param>
    public static DateTime GoOn(DateTime lastSaved, DateTime deviceThen, DateTime deviceNow)
    {
        var moved = deviceNow > deviceThen ? deviceNow - deviceThen : TimeSpan.Zero;
        if (deviceNow < lastSaved) return lastSaved + moved;
        // The device's clock has passed the last save. If the game's time is still ahead of that clock, it stands still until the clock has
        // caught up. The lead is limited: perhaps the clock has merely been corrected, after a flat battery for example, and that mustn't
        // take the player years ahead.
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
