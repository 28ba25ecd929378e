namespace Kestrine.Rules.Execution;

/// <summary>Where the rules report what players do. Nothing needs to be put together while it isn't enabled.</summary>
public interface IMorvicAnalytics
{
    bool Enabled { get; set; }
    void Track(MorvicAnalyticEvent evt);
    void Track(string eventType, AnalyticsEventAttributesTO attributes);
}
