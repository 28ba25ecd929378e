namespace Quillon.Base;

/// <summary>The server's time: the device's clock (or a given one), corrected by the time that the server last sent.</summary>
public sealed class BasicServerTime(Func<DateTime>? deviceClock = null) : IServerTime
{
    const string CH = "comms";
    const long UnremarkableChangeMs = 1000;
    /// <summary>
    /// The range of possible times in milliseconds, from the year 2001 to 2286. A value outside this range may be in another unit, or too
    /// large for DateTime.
    /// </summary>
    const long FirstPossibleMs = 1_000_000_000_000, LastPossibleMs = 10_000_000_000_000;

    readonly Func<DateTime> deviceClock = deviceClock ?? (static () => DateTime.UtcNow);
    int debugOffsetMs;

    public long serverTimeMsOffset { get; private set; }

    long EffectiveOffsetMs => serverTimeMsOffset + debugOffsetMs;

    public long GetCurrentTimeLongMs() => DateUtils.DateTimeToUnixMs(GetCurrentTime());

    public DateTime GetCurrentTime() => LocalToServerTime(deviceClock());

    public void SetCurrentTime(long serverUnixUtcTime)
    {
        if (serverUnixUtcTime is < FirstPossibleMs or > LastPossibleMs)
        {
            Logger.WarnCh(CH, $"The server's time makes no sense, and is left alone: {serverUnixUtcTime}");
            return;
        }
        var previous = serverTimeMsOffset;
        serverTimeMsOffset = serverUnixUtcTime - DateUtils.DateTimeToUnixMs(deviceClock());
        if (Math.Abs(serverTimeMsOffset - previous) <= UnremarkableChangeMs) return;
        Logger.InfoCh(CH,
            $"Server time set: {DateUtils.UnixMsToDateTime(serverUnixUtcTime)}, msOffsetFromLocal: {serverTimeMsOffset}\n" +
            $"Local time: {deviceClock()}, calculated server time: {GetCurrentTime()}");
    }

    public DateTime LocalToServerTime(DateTime localTime) => localTime.AddMilliseconds(EffectiveOffsetMs);

    public DateTime ServerToLocalTime(long serverTime) => ServerToLocalTime(DateUtils.UnixMsToDateTime(serverTime));

    public DateTime ServerToLocalTime(DateTime serverTime) => serverTime.AddMilliseconds(-EffectiveOffsetMs);

    public void AddDebugMinutes(int amount) => debugOffsetMs += amount * 60_000;

    public void ResetServerOffset() => serverTimeMsOffset = 0;
}
