namespace Kestrine.Rules.Execution;

/// <summary>
/// One report, with its named values. Raised as an event of the rules; what it says of the session is filled in on the way.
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
