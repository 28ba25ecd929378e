namespace Quillon.Hosting.Performance;

/// <summary>
/// Measures named events of the game with any number of recorders, and reports the results. Timers and counters have their own recorders.
/// The caller may add to an event's data until the event stops.
/// </summary>
public interface IRunner
{
    void Initialise(Dictionary<string, string>? gameData);
    void Add(IRecorder recorder, IWriter writer);
    void Add(IRecorder recorder, IWriter writer, IViewer viewer);
    void Add(IRecorder recorder, IEnumerable<IWriter> writers);
    void Add(IRecorder recorder, IEnumerable<IWriter> writers, IEnumerable<IViewer>? viewers);
    void AddTimer(IWriter timersWriter);
    void AddTimer(IEnumerable<IWriter> timerWriters);
    void AddCounter(IWriter counterWriter);
    void AddCounter(IEnumerable<IWriter> counterWriters);

    void StartEvent(string eventName, Dictionary<string, string>? customEventData = null);
    void StopEvent(string eventName, Dictionary<string, string>? customEventData = null);
    void Update();
    /// <summary>Reports everything that has been measured so far, on another thread.</summary>
    void WriteAsync();
    void View();

    void StartTimer(string eventName, Dictionary<string, string>? customEventData = null);
    void StopTimer(string eventName, Dictionary<string, string>? customEventData = null);
    void IncrementCount(string eventName, Dictionary<string, string>? customEventData = null);
    void IncrementCount(string eventName, int count, Dictionary<string, string>? customEventData = null);
    void DecrementCount(string eventName, Dictionary<string, string>? customEventData = null);
    void SetCount(string eventName, int count, Dictionary<string, string>? customEventData = null);
    /// <summary>Returns a timer that runs until it is disposed.</summary>
    ScopedTimer GetTimer(string categoryName);
}

public readonly struct ScopedTimer : IDisposable
{
    readonly IRunner perfRunner;
    readonly string category;

    public ScopedTimer(IRunner perfRunner, string category)
    {
        this.perfRunner = perfRunner;
        this.category = category;
        perfRunner.StartTimer(category);
    }

    public void Dispose() => perfRunner.StopTimer(category);
}
