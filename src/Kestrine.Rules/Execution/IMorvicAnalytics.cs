namespace Kestrine.Rules.Execution;

/// <summary>
/// Receives the rules' reports of what players do. While <see cref="Enabled"/> is false, callers needn't create any reports.
/// </summary>
public interface IMorvicAnalytics
{
    bool Enabled { get; set; }
    void Track(MorvicAnalyticEvent evt);
    void Track(string eventType, AnalyticsEventAttributesTO attributes);
}
