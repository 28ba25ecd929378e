using Kestrine.Model.Rpc;

namespace Kestrine.Model.Analytics;

// The newer model of analytics events, with a class for each event. It uses the same names as the older model, which is in Commands.

public enum EventSource { Unknown, AnalyticsService, GameService }

public enum Platform { Unknown, Android, IOS, Editor }

/// <summary>An analytics event. Its class says what happened.</summary>
[Family(Nests = true)]
public partial class AnalyticsEventBaseTO : TesselItem, Commands.IEventStructure
{
    [F(3, Always)] public string event_uuid;
    [F(4, Always)] public EventSource event_source;
    [F(5, Always)] public partial DateTime event_time { get; set; }
    [F(6, Always)] public partial DateTime arrival_time { get; set; }
    [F(7, Always)] public string clide;
    [F(8, Always)] public Platform platform;
    [F(9, Always)] public string app_version;
    [F(10)] public Session? session;

    public string GetEventName() => GetType().Name;
    public void SetEventName(string name) =>
        throw new NotSupportedException("the subtype is the event name in v3. don't call SetEventName");
}

/// <summary>The player whom a request is about. The service that receives the request adds this to its analytics.</summary>
[Record]
public partial class AnalyticsContextTO : ProtoItem
{
    [F(1)] public Session? session;
    [F(2, Always)] public string clide;
    [F(3, Always)] public string app_version;
    [F(4, Always)] public Platform platform;
}

[Record]
public partial class Session : ProtoItem
{
    [F(1)] public partial DateTime session_time { get; set; }
    [F(2)] public long number;
}

/// <summary>A request that sends the latest events to the analytics service.</summary>
[Kind(8)]
public partial class SendAnalyticEventReq : BaseRequest
{
    [F(1, Repeated)] public AnalyticsEventBaseTO[] analyticEvents;
}

[Kind(8)]
public partial class SendAnalyticEventResp : BaseResponse;
