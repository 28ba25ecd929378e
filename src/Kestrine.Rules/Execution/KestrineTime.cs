/*
 * Combines a command's timestamp, or the present time, with the skip stored in the profile. With a
 * timestamp of 12:00, a skip of two hours and an offset of one, Timestamp is 14:00 and
 * LocalTimeZonedTimestamp 15:00.
 */
namespace Kestrine.Rules.Execution;

/// <summary>The rules' current time: the command's time plus the time that a developer has skipped.</summary>
public sealed class KestrineTime(
    IMorvicTime morvicTime, MyProfileTO profileTO, [Inject(Optional = true)] IMorvicPlayerData? morvicPlayerData)
{
    /// <summary>
    /// Read anew on each access; zero without debug data.
    /// </summary>
    TimeSpan DebugTimeSkip => profileTO.debugData?.debug_TimeSpanOffset ?? default;

    public DateTime Timestamp => TimestampWithoutCheatTime + DebugTimeSkip;
    public DateTime TimestampWithoutCheatTime => morvicTime.ExecutionTimestamp;
    public DateTime LocalTimeZonedTimestamp => Timestamp + OffsetFromUTC;
    public TimeSpan OffsetFromUTC => morvicPlayerData?.OffsetFromUTC ?? default;

    public DateTime RealServerTimeNow() => morvicTime.Now();
    public DateTime RealServerTimeWithCheatOffsetNow() => RealServerTimeNow() + DebugTimeSkip;
}
