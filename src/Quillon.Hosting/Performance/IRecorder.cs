namespace Quillon.Hosting.Performance;

/// <summary>The measurements of one event. Events with the same name but different data are different events.</summary>
public interface IRecorderEvent
{
    string EventName { get; }
    Dictionary<string, string>? CustomEventData { get; }
    bool AreEqual(string eventName, Dictionary<string, string>? customEventData);
}

/// <summary>Measures one kind of quantity, separately for each event.</summary>
public interface IRecorder
{
    List<IRecorderEvent> Events { get; }
    /// <summary>Whether this device can measure the quantity. The answer never changes.</summary>
    bool IsSupported { get; }
    void Start(string eventName, Dictionary<string, string>? customEventData);
    void Stop(string eventName, Dictionary<string, string>? customEventData);
    /// <summary>Called once per frame.</summary>
    void Collect();
    void SetCount(string eventName, int count, Dictionary<string, string>? customEventData);
    int EventCount();
    void Clear();
    /// <summary>Returns all events, and removes them from the recorder.</summary>
    List<IRecorderEvent> Reset();
}
