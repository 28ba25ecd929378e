/*
 * Times events with one stopwatch per bucket: Start sets it to 0 and runs it, and Stop adds the
 * elapsed time to the event's totals. Runs of the same event must not overlap, since they share
 * the watch.
 */
using System.Diagnostics;

namespace Quillon.Hosting.Performance.Recorders;

public sealed class TimerBucket(string eventName, Dictionary<string, string>? customEventData) : RecorderEvent(eventName, customEventData)
{
    public Stopwatch Watch { get; } = new();
    public int Count { get; internal set; }
    public double TotalMs { get; internal set; }
    public double MaxMs { get; internal set; }
}

public sealed class TimerRecorder() : Recorder<TimerBucket>(static (name, data) => new(name, data))
{
    public override void Start(string eventName, Dictionary<string, string>? customEventData) =>
        GetBucket(eventName, customEventData).Watch.Restart();

    public override void Stop(string eventName, Dictionary<string, string>? customEventData)
    {
        var timer = GetBucket(eventName, customEventData);
        timer.Watch.Stop();
        var elapsed = timer.Watch.Elapsed.TotalMilliseconds;
        // Runs of 4 and 6 ms give a total of 10, a maximum of 6 and a count of 2, from which a
        // writer can get the average.
        timer.TotalMs += elapsed;
        timer.MaxMs = Math.Max(timer.MaxMs, elapsed);
        timer.Count++;
    }

    public override void SetCount(string eventName, int count, Dictionary<string, string>? customEventData) =>
        GetBucket(eventName, customEventData).Count = count;
}
