/*
 * Checks counters with limits, repeating time cycles and the clock that keeps game time from
 * running backwards. The test class is itself the device clock: tests move the field now and see
 * what ContinuingClock makes of it. The counter tests pass their times directly instead.
 */
namespace Kestrine.Rules.Tests.Tools;

public class TimeTests : IMorvicClock
{
    static readonly DateTime noon = new(2026, 12, 23, 12, 0, 0, DateTimeKind.Utc);

    readonly CounterIntervalSystem counters = new();
    readonly CounterIntervalStateTO state = new();
    DateTime now = noon;

    DateTime IMorvicClock.Now() => now;

    [Fact]
    public void A_counter_limits_the_number_of_uses_per_interval_and_per_session()
    {
        CounterIntervalTemplate twice = new()
        {
            maxNumPerInterval = 2, maxNumPerSession = 3, resetType = CounterIntervalResetType.Timer, resetTime = TimeSpan.FromHours(1),
        };
        bool Use(int minutes) => counters.Cmd_IncreaseCount(state, twice, noon.AddMinutes(minutes));
        // The third use exceeds two per interval. The interval ends at exactly 60 minutes, so the
        // fourth succeeds, and it is also the third of the session, which blocks the fifth.
        Assert.Equal([true, true, false, true, false], [Use(0), Use(10), Use(59), Use(60), Use(61)]);
        counters.Cmd_SessionStarted(state);
        Assert.True(Use(62));
        // Missed intervals don't shift the next reset.
        Assert.True(Use(230));
        // Resets stay on whole hours from the first use: after minute 230 the next one is at 240,
        // not at 290.
        Assert.Equal(noon.AddHours(4), state.CountResetTime);
    }

    [Fact]
    public void A_counter_can_have_a_cooldown_after_each_use()
    {
        // A limit of -1 means no limit, so that here only the cooldown can block a use.
        CounterIntervalTemplate paused = new()
        {
            maxNumPerInterval = -1, maxNumPerSession = -1, resetType = CounterIntervalResetType.TimeOfDay,
            resetTime = TimeSpan.FromHours(8), cooldown = TimeSpan.FromMinutes(5),
        };
        Assert.True(counters.Cmd_IncreaseCount(state, paused, noon));
        // At noon, 8 o'clock has already passed, so the reset is due tomorrow.
        Assert.Equal(noon.Date.AddDays(1).AddHours(8), state.CountResetTime);
        // The cooldown is over at exactly five minutes.
        Assert.Equal(
            [false, true], new[] { 4.9, 5 }.Select(minutes => counters.CalculateAvailableAtTime(state, paused, noon.AddMinutes(minutes))));
        // Asking about a later time doesn't change the stored state.
        Assert.Equal(CounterIntervalState.OnCooldown, state.State);
    }

    [Fact]
    public void Time_cycles_are_numbered_in_order_from_0()
    {
        TimeCycleTemplate daily = new() { duration = TimeSpan.FromDays(1), timeOfDay = TimeSpan.FromHours(1) };
        var first = DateTime.UnixEpoch.AddHours(1);
        // A time before the first cycle also counts as cycle 0, not as -1.
        Assert.Equal(
            [0, 0, 1], new[] { first.AddMilliseconds(-1), first, first.AddDays(1) }.Select(time => daily.GetRotationCycleForTime(time)));
        Assert.Equal(first.AddDays(3), daily.GetStartTimeForCycle(3));
    }

    [Fact]
    public void Game_time_goes_on_when_the_device_clock_is_set_back()
    {
        // The last save is a day ahead of the device. Game time therefore starts just after the
        // save, by one millisecond, and then advances with the device.
        ContinuingClock clock = new(this, lastSaved: noon.AddDays(1));
        Assert.Equal(noon.AddDays(1).AddMilliseconds(1), clock.Now());
        now = noon.AddHours(2);
        var then = clock.Now();
        Assert.Equal(noon.AddDays(1).AddHours(2).AddMilliseconds(1), then);
        now = noon.AddDays(-9);
        // A jump back of nine days adds nothing, and the next second counts normally again.
        Assert.Equal(then, clock.Now());
        now = now.AddSeconds(1);
        Assert.Equal(then.AddSeconds(1), clock.Now());
        now = noon;
        // Without an earlier save, the clock simply shows the device's time.
        Assert.Equal(noon, new ContinuingClock(this, lastSaved: default).Now());
    }

    /// <summary>
    /// Game time never falls behind the last save. In the fourth case, the result 4 lies between
    /// the device's day 3 and the day 5 that three more days after the save would give. In the
    /// sixth, 4001 days seem to have passed, but no more than 30 are added.
    /// </summary>
    [Theory] // in days, counted from today
    [InlineData(0, 0, 3, 3)]
    [InlineData(60, 60, 0, 60)] // the clock was ahead for an evening, and is right again
    [InlineData(60, 0, 5, 65)] // meanwhile, the game's time goes on at the usual pace
    [InlineData(2, 0, 3, 4)] // the clock has passed the last save
    [InlineData(2, 0, 9, 9)]
    [InlineData(0, -4000, 1, 30)] // a flat battery had reset the clock
    [InlineData(0, 0, -9, 0)]
    public void Timers_go_on_after_the_device_clock_was_wrong(int lastSaved, int deviceThen, int deviceNow, int expected) =>
        Assert.Equal(
            noon.AddDays(expected), ContinuingClock.GoOn(noon.AddDays(lastSaved), noon.AddDays(deviceThen), noon.AddDays(deviceNow)));
}
