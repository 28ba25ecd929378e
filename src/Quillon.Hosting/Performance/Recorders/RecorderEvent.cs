namespace Quillon.Hosting.Performance.Recorders;

public abstract class RecorderEvent(string eventName, Dictionary<string, string>? customEventData) : IRecorderEvent
{
    public string EventName { get; } = eventName;
    public Dictionary<string, string>? CustomEventData { get; } = customEventData;

    /// <summary>
    /// Whether this event has the given name, and all its data are among the given ones. Additional data are ignored, since callers may add
    /// some until the event stops.
    /// </summary>
    public bool AreEqual(string eventName, Dictionary<string, string>? customEventData)
    {
        if (EventName != eventName) return false;
        if (CustomEventData == null || customEventData == null) return CustomEventData == customEventData;
        foreach (var (key, value) in CustomEventData)
            if (!customEventData.TryGetValue(key, out var other) || other != value) return false;
        return true;
    }
}

/// <summary>An event that collects samples while it is active.</summary>
public abstract class SampledEvent(string eventName, Dictionary<string, string>? customEventData)
    : RecorderEvent(eventName, customEventData)
{
    public bool Active { get; internal set; }
}
