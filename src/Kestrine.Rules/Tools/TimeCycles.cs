/*
 * Numbers equal cycles from a start time and converts a number back into the start of its cycle. A
 * template's cycle 0 starts at its timeOfDay on the first day of the Unix epoch.
 */
namespace Kestrine.Rules.Tools;

/// <summary>Calculates the numbers and start times of cycles. In each cycle, for example, the shop features another song.</summary>
public static class TimeCycleTemplateExtensions
{
    public static long GetRotationCycleForTime(this TimeCycleTemplate? timeCycleTemplate, DateTime dateTime) => timeCycleTemplate == null
        ? 0 : TimeCycleUtils.GetRotationCycle(DateTime.UnixEpoch + timeCycleTemplate.timeOfDay, timeCycleTemplate.durationMsecs, dateTime);

    public static DateTime GetStartTimeForCycle(this TimeCycleTemplate timeCycleTemplate, long cycle) =>
        TimeCycleUtils.GetStartTimeForCycle(DateTime.UnixEpoch + timeCycleTemplate.timeOfDay, timeCycleTemplate.durationMsecs, cycle);
}

public static class TimeCycleUtils
{
    /// <summary>
    /// A duration below 1 gives cycle 0 and avoids a division by zero. With 1000 ms, a time 2500 ms
    /// after the start lies in cycle 2, which began at 2000 ms.
    /// </summary>
    public static long GetRotationCycle(DateTime cycleStartTime, long cycleDurationMs, DateTime timeToTest) =>
        cycleDurationMs < 1 ? 0 : (timeToTest.ToUnixMs() - cycleStartTime.ToUnixMs()) / cycleDurationMs;

    public static DateTime GetStartTimeForCycle(DateTime cycleStartTime, long cycleDurationMs, long cycle) =>
        cycleStartTime.AddMilliseconds(cycle * cycleDurationMs);
}
