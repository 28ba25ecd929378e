using Kestrine.Model.Commands;
using Kestrine.Online.Analytics;
using Quillon.Framework.Bindory;

namespace Kestrine.Tests;

/// <summary>Records the analytics events that the game sends from now on.</summary>
sealed class Reports : IAnalyticsLogger
{
    readonly List<AnalyticsEventDynamicTO> all = [];

    public Reports(DiContainer session)
    {
        var analytics = session.Resolve<Analytics<AnalyticContext>>()!;
        analytics.Enabled = true;
        analytics.Context.StartSession(new(), new(), new());
        session.Resolve<AnalyticsLoggerManager>()!.AddLogger(this);
    }

    public IEnumerable<AnalyticsEventDynamicTO> Of(string name) => all.Where(report => report.event_type == name);

    public void LogEvent(IEventStructure? sendEvent)
    {
        if (sendEvent is AnalyticsEventDynamicTO report) all.Add(report);
    }

    public void Flush() { }
}

static class ReportExtensions
{
    /// <summary>Returns an attribute's value, or null if the event doesn't have the attribute.</summary>
    public static object? Get(this AnalyticsEventDynamicTO report, string name) =>
        report.attributes.Find(attribute => attribute.attributeKey == name) is not { } found ? null : found.attributeType switch
        {
            AnalyticAttributeType.Int => found.attributeIntValue,
            AnalyticAttributeType.Long => found.attributeLongValue,
            AnalyticAttributeType.Float => found.attributeFloatValue,
            AnalyticAttributeType.Bool => found.attributeBoolValue,
            _ => found.attributeValue,
        };
}
