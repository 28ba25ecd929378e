/*
 * Passes events to the recorders, and their measurements to writers and viewers. Events started by
 * name reach the recorders in perfSystems, which sample in Update. Timers and counters have a
 * fixed recorder each, and work only after AddTimer or AddCounter. WriteAsync empties the
 * recorders on the calling thread, then runs the writers in a pool task, which the static field
 * keeps so that the end of the game can wait for it.
 */
using Quillon.Hosting.Performance.Recorders;

namespace Quillon.Hosting.Performance;

public sealed class Runner : IRunner
{
    /// <summary>When the game ends, it waits at most this long for its last reports.</summary>
    static readonly TimeSpan longestWait = TimeSpan.FromSeconds(2);

    /// <summary>
    /// Covers the unfinished reports of all runners. It begins as a completed task, so that waiting
    /// returns at once if nothing was sent.
    /// </summary>
    static Task writing = Task.CompletedTask;

    /// <summary>
    /// A static constructor subscribes once, however many runners there are. The handler reads the
    /// field when the event is raised, so it waits for the latest reports too.
    /// </summary>
    static Runner() => Engine.Resetting += static () => writing.Wait(longestWait);

    readonly List<PerfSystem> perfSystems = [];
    readonly TimerRecorder timerRecorder = new();
    readonly CountRecorder countRecorder = new();
    PerfSystem? timers, counters;

    public Dictionary<string, string>? GameData { get; private set; }

    public void Initialise(Dictionary<string, string>? gameData) => GameData = gameData;

    public void Add(IRecorder recorder, IWriter writer) => Add(recorder, [writer], null);
    public void Add(IRecorder recorder, IWriter writer, IViewer viewer) => Add(recorder, [writer], [viewer]);
    public void Add(IRecorder recorder, IEnumerable<IWriter> writers) => Add(recorder, writers, null);
    /// <summary>
    /// Add a recorder only once: in two systems it would collect twice per update, and the first
    /// system would take all its events.
    /// </summary>
    public void Add(IRecorder recorder, IEnumerable<IWriter> writers, IEnumerable<IViewer>? viewers) =>
        perfSystems.Add(new(recorder, writers, viewers));

    public void AddTimer(IWriter timersWriter) => AddTimer([timersWriter]);
    public void AddTimer(IEnumerable<IWriter> timerWriters)
    {
        // The recorder outlives its writers, so a second call replaces them and drops timings that
        // haven't been reported.
        timerRecorder.Clear();
        timers = new(timerRecorder, timerWriters);
    }

    public void AddCounter(IWriter counterWriter) => AddCounter([counterWriter]);
    public void AddCounter(IEnumerable<IWriter> counterWriters)
    {
        countRecorder.Clear();
        counters = new(countRecorder, counterWriters);
    }

    public void StartEvent(string eventName, Dictionary<string, string>? customEventData = null)
    {
        foreach (var system in perfSystems) system.Recorder.Start(eventName, customEventData);
    }

    public void StopEvent(string eventName, Dictionary<string, string>? customEventData = null)
    {
        foreach (var system in perfSystems) system.Recorder.Stop(eventName, customEventData);
    }

    /// <summary>Lets the recorders collect their samples. Timers and counters have nothing to collect.</summary>
    public void Update()
    {
        foreach (var system in perfSystems) system.Recorder.Collect();
    }

    public void WriteAsync()
    {
        List<(PerfSystem System, List<IRecorderEvent> Events)> taken = [];
        // Taken before the task starts, since the game goes on changing the recorders' lists.
        // Later events go into new buckets, and counts begin at 0 again after each report.
        foreach (var system in perfSystems) Take(system);
        if (timers != null) Take(timers);
        if (counters != null) Take(counters);
        // The data are copied, since the caller may change them while they are sent.
        Dictionary<string, string>? gameData = GameData == null ? null : new(GameData);
        var report = Task.Run(async () =>
        {
            // Writers run one after another, and those of one system receive the same list, so a
            // writer must not change it.
            foreach (var (system, events) in taken)
            foreach (var writer in system.Writers)
            {
                // If a writer fails, the others must still get their events.
                try { await writer.WriteAsync(events, null, gameData).ConfigureAwait(false); }
                catch (Exception e) { EngineLog.Warning($"{writer.GetType().Name} lost its performance report: {e}"); }
            }
        });
        // If the previous report is still running, the field waits for both. Finished ones are let
        // go, so the chain doesn't grow without end.
        writing = writing.IsCompleted ? report : Task.WhenAll(writing, report);

        void Take(PerfSystem system)
        {
            // Unsupported recorders are left out, but a supported one without events still sends
            // its writers an empty list.
            if (system.Recorder.IsSupported) taken.Add((system, system.Recorder.Reset()));
        }
    }

    public void View()
    {
        // Viewers see only what was measured since the last WriteAsync, as that empties the
        // recorders.
        foreach (var system in perfSystems)
        foreach (var viewer in system.Viewers)
            viewer.View(system.Recorder);
    }

    // Timers and counters without a writer are ignored: their events would accumulate in memory.
    public void StartTimer(string eventName, Dictionary<string, string>? customEventData = null) =>
        timers?.Recorder.Start(eventName, customEventData);
    public void StopTimer(string eventName, Dictionary<string, string>? customEventData = null) =>
        timers?.Recorder.Stop(eventName, customEventData);
    public void IncrementCount(string eventName, Dictionary<string, string>? customEventData = null) =>
        counters?.Recorder.Start(eventName, customEventData);
    public void IncrementCount(string eventName, int count, Dictionary<string, string>? customEventData = null)
    {
        // IRecorder has no method to add an amount, so this calls countRecorder directly. It is
        // the same object as the recorder in counters, whose null check keeps the rule above.
        if (counters != null) countRecorder.Add(eventName, count, customEventData);
    }
    public void DecrementCount(string eventName, Dictionary<string, string>? customEventData = null) =>
        counters?.Recorder.Stop(eventName, customEventData);
    public void SetCount(string eventName, int count, Dictionary<string, string>? customEventData = null) =>
        counters?.Recorder.SetCount(eventName, count, customEventData);
    /// <summary>
    /// The timer starts within the constructor, and its run is counted only on disposal, so callers
    /// should hold it in a using statement.
    /// </summary>
    public ScopedTimer GetTimer(string categoryName) => new(this, categoryName);
}
