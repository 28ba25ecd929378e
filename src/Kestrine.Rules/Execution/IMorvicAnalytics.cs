namespace Kestrine.Rules.Execution;

/// <summary>Receives the rules' reports of what players do. While it isn't enabled, callers can skip building them.</summary>
public interface IMorvicAnalytics
{
    bool Enabled { get; set; }
    void Track(MorvicAnalyticEvent evt);
    void Track(string eventType, AnalyticsEventAttributesTO attributes);
}
