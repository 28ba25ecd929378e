/*
 * Checks how the clock takes over a server's time, with a real logger because accepting a time can
 * write a log line. The logger is global, so each test's instance sets it up and destroys it.
 */
namespace Quillon.Base.Tests;

public sealed class BasicServerTimeTests : IDisposable
{
    readonly BasicServerTime clock = new();

    public BasicServerTimeTests() => Logger.Init([], 64);

    public void Dispose() => Logger.Destroy();

    [Theory]
    [InlineData(long.MaxValue)]
    [InlineData(long.MinValue)]
    [InlineData(0)]
    public void An_impossible_server_time_is_ignored(long time)
    {
        clock.SetCurrentTime(time);
        Assert.Equal(0, clock.serverTimeMsOffset);
    }

    [Fact]
    public void The_clock_applies_the_servers_time_offset_and_added_debug_minutes()
    {
        var ahead = DateUtils.DateTimeToUnixMs(DateTime.UtcNow) + 3_600_000;
        clock.SetCurrentTime(ahead);
        Assert.InRange(clock.GetCurrentTimeLongMs(), ahead, ahead + 5000);
        Assert.Equal("comms", Logger.Ring.GetLogLine(0).channel);
        // Half a second more doesn't add a second log line.
        clock.SetCurrentTime(ahead + 500);
        Assert.Equal(1, Logger.Ring.GetLogSize());

        clock.AddDebugMinutes(5);
        // The reset drops the hour but keeps the debug minutes, so 5 minutes remain.
        clock.ResetServerOffset();
        DateTime local = new(2030, 1, 1, 0, 0, 0, DateTimeKind.Local);
        Assert.Equal(local.AddMinutes(5), clock.LocalToServerTime(local));
        Assert.Equal(local, clock.ServerToLocalTime(clock.LocalToServerTime(local)));
    }
}
