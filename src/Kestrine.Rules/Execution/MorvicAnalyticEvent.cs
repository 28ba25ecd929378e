namespace Kestrine.Rules.Execution;

/// <summary>
/// An analytics event with its named values. The rules raise it as an event; the session's data is added before it is sent.
/// </summary>
public sealed class MorvicAnalyticEvent(string eventType)
{
    public string EventType { get; } = eventType;
    public Dictionary<string, object?> Attributes { get; } = [];
    public string SessionId { get; set; } = "";
    public int SessionNumber { get; set; }
    public DateTime EventTime { get; set; }
    public DateTime SessionStartTime { get; set; }
    public AnalyticsApplicationTO? ApplicationBlock { get; set; }
    public AnalyticsDeviceTO? DeviceBlock { get; set; }
    public AnalyticsAttributionTO? AttributionBlock { get; set; }
    public IReadOnlyList<AnalyticsTestGroupTO> TestingBlocks { get; set; } = [];

    /// <summary>Replaces an earlier value of that name.</summary>
    public MorvicAnalyticEvent Add(string name, object? val)
    {
        Attributes[name] = val;
        return this;
    }
}
