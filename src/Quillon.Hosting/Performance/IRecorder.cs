namespace Quillon.Hosting.Performance;

/// <summary>What was measured of one event. Two events of the same name differ when their data do.</summary>
public interface IRecorderEvent
{
    string EventName { get; }
    Dictionary<string, string>? CustomEventData { get; }
    bool AreEqual(string eventName, Dictionary<string, string>? customEventData);
}

/// <summary>Measures one kind of quantity, for each event by itself.</summary>
public interface IRecorder
{
    List<IRecorderEvent> Events { get; }
    /// <summary>Whether this device can measure the quantity. It never changes.</summary>
    bool IsSupported { get; }
    void Start(string eventName, Dictionary<string, string>? customEventData);
    void Stop(string eventName, Dictionary<string, string>? customEventData);
    /// <summary>Called once per frame.</summary>
    void Collect();
    void SetCount(string eventName, int count, Dictionary<string, string>? customEventData);
    int EventCount();
    void Clear();
    /// <summary>Hands over all events, and begins anew.</summary>
    List<IRecorderEvent> Reset();
}
