namespace Kestrine.Rules.Execution;

/// <summary>Where the rules report what players do.</summary>
public interface IMorvicAnalytics
{
    bool Enabled { get; set; }
    void Track(MorvicAnalyticEvent evt);
    void Track(string eventType, AnalyticsEventAttributesTO attributes);
}

/// <summary>One report, with its named values.</summary>
public sealed partial class MorvicAnalyticEvent(string eventType)
{
    public string EventType { get; } = eventType;
    public Dictionary<string, object?> Attributes { get; } = [];

    /// <summary>Replaces an earlier value of that name.</summary>
    public MorvicAnalyticEvent Add(string name, object? val)
    {
        Attributes[name] = val;
        return this;
    }
}
