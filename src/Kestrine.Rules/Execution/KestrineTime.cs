namespace Kestrine.Rules.Execution;

/// <summary>What the rules mean by now: the command's time, and what a developer has skipped.</summary>
public sealed class KestrineTime(
    IMorvicTime morvicTime, MyProfileTO profileTO, [Inject(Optional = true)] IMorvicPlayerData? morvicPlayerData)
{
    TimeSpan DebugTimeSkip => profileTO.debugData?.debug_TimeSpanOffset ?? default;

    public DateTime Timestamp => TimestampWithoutCheatTime + DebugTimeSkip;
    public DateTime TimestampWithoutCheatTime => morvicTime.ExecutionTimestamp;
    public DateTime LocalTimeZonedTimestamp => Timestamp + OffsetFromUTC;
    public TimeSpan OffsetFromUTC => morvicPlayerData?.OffsetFromUTC ?? default;

    public DateTime RealServerTimeNow() => morvicTime.Now();
    public DateTime RealServerTimeWithCheatOffsetNow() => RealServerTimeNow() + DebugTimeSkip;
}
