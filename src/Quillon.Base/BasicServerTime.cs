namespace Quillon.Base;

public sealed class BasicServerTime : IServerTime
{
    const string CH = "comms";
    const long UnremarkableChangeMs = 1000;

    int debugOffsetMs;

    public long serverTimeMsOffset { get; private set; }

    long EffectiveOffsetMs => serverTimeMsOffset + debugOffsetMs;

    public long GetCurrentTimeLongMs() => DateUtils.DateTimeToUnixMs(GetCurrentTime());

    public DateTime GetCurrentTime() => LocalToServerTime(Time.UtcNow);

    public void SetCurrentTime(long serverUnixUtcTime)
    {
        var previous = serverTimeMsOffset;
        serverTimeMsOffset = serverUnixUtcTime - DateUtils.DateTimeToUnixMs(Time.UtcNow);
        if (Math.Abs(serverTimeMsOffset - previous) <= UnremarkableChangeMs) return;
        Logger.InfoCh(CH,
            $"Server time set: {DateUtils.UnixMsToDateTime(serverUnixUtcTime)}, msOffsetFromLocal: {serverTimeMsOffset}\n" +
            $"Local time: {Time.UtcNow}, calculated server time: {GetCurrentTime()}");
    }

    public DateTime LocalToServerTime(DateTime localTime) => localTime.AddMilliseconds(EffectiveOffsetMs);

    public DateTime ServerToLocalTime(long serverTime) => ServerToLocalTime(DateUtils.UnixMsToDateTime(serverTime));

    public DateTime ServerToLocalTime(DateTime serverTime) => serverTime.AddMilliseconds(-EffectiveOffsetMs);

    public void AddDebugMinutes(int amount) => debugOffsetMs += amount * 60_000;

    public void ResetServerOffset() => serverTimeMsOffset = 0;
}
