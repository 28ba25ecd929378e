namespace Kestrine.Online.Analytics;

/// <summary>Prints whole events.</summary>
public sealed class JsonDebugLogger : IAnalyticsLogger
{
    public void LogEvent(IEventStructure? sendEvent) => Logger.Debug(
        Logger.Start.Write("Message: ").Write(sendEvent?.GetEventName()).Write(TesselJson.Serialize(sendEvent)),
        AnalyticsLogChannels.Analytics);

    public void Flush() { }
}

/// <summary>Prints a line for each event.</summary>
public sealed class CompactDebugLogger : IAnalyticsLogger
{
    public void LogEvent(IEventStructure? sendEvent)
    {
        if (sendEvent is AnalyticsEventBaseTO known) Logger.Info(Write(known, Logger.Start), AnalyticsLogChannels.Analytics);
    }

    public void Flush() { }

    public static CharArray Write(AnalyticsEventBaseTO known, CharArray buffer)
    {
        buffer.Write(known.event_type).Write(": ");
        if (known is AnalyticsEventSessionStartTO { session: { } session })
            buffer.Write("start_time: ").Write(session.start_time.ToShortTimeString()).Write(",number: ").WriteRaw(session.number);
        if (known is AnalyticsEventDynamicTO dynamic)
            foreach (var attribute in dynamic.attributes)
                Write(attribute, buffer.Write(attribute.attributeKey).Write(": ")).Write(", ");
        return buffer;
    }

    static CharArray Write(AnalyticsAttributeTO attribute, CharArray buffer) => attribute.attributeType switch
    {
        AnalyticAttributeType.String => buffer.Write(attribute.attributeValue),
        AnalyticAttributeType.Int => buffer.WriteRaw(attribute.attributeIntValue),
        AnalyticAttributeType.Float => buffer.WriteRaw(attribute.attributeFloatValue),
        AnalyticAttributeType.Bool => buffer.Write(attribute.attributeBoolValue ? "True" : "False"),
        AnalyticAttributeType.Long => buffer.WriteRaw((float)attribute.attributeLongValue),
        AnalyticAttributeType.Double => buffer.WriteRaw((float)attribute.attributeDoubleValue),
        _ => buffer,
    };
}

/// <summary>Takes events, and does nothing with them.</summary>
public sealed class DebugValidationLogger : IAnalyticsLogger
{
    public void LogEvent(IEventStructure? sendEvent) { }
    public void Flush() { }
}
