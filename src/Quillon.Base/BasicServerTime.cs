namespace Quillon.Base;

public sealed class BasicServerTime : IServerTime
{
    private const string CH = "comms";
    private const long UnremarkableChangeMs = 1000;

    private int debugOffsetMs;

    public long serverTimeMsOffset { get; private set; }

    private long EffectiveOffsetMs => serverTimeMsOffset + debugOffsetMs;

    public long GetCurrentTimeLongMs() => DateUtils.DateTimeToUnixMs(GetCurrentTime());

    public DateTime GetCurrentTime() => LocalToServerTime(Time.UtcNow);

    public void SetCurrentTime(long serverUnixUtcTime)
    {
        long previous = serverTimeMsOffset;
        serverTimeMsOffset = serverUnixUtcTime - DateUtils.DateTimeToUnixMs(Time.UtcNow);
        if (Math.Abs(serverTimeMsOffset - previous) <= UnremarkableChangeMs)
            return;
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
