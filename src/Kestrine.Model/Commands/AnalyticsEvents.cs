using Kestrine.Model.Rpc;

namespace Kestrine.Model.Commands;

/// <summary>Implemented by the analytics events of both models: the older one in this namespace, and the newer one in Analytics.</summary>
public interface IEventStructure
{
    string GetEventName();
    void SetEventName(string name);
}

/// <summary>An analytics event, with the data that all events of the session share.</summary>
[Family]
public partial class AnalyticsEventBaseTO : TesselItem, IEventStructure
{
    [F(3, Always)] public string event_type;
    [F(4, Always)] public string event_id;
    [F(5, Always)] public partial DateTime event_time { get; set; }
    [F(6, Always)] public partial DateTime event_arrival_time { get; set; }
    [F(7, Always)] public string event_version;
    [F(8)] public AnalyticsApplicationTO? application;
    [F(9)] public AnalyticsClientTO? client;
    [F(10)] public AnalyticsSessionTO? session;
    [F(11)] public AnalyticsServerTO? server;

    public string GetEventName() => event_type;
    public void SetEventName(string name) => event_type = name;
}

/// <summary>
/// The first event of a session. It describes the device, how the player came to the game, and their variants of A/B tests.
/// </summary>
[Kind(2)]
public partial class AnalyticsEventSessionStartTO : AnalyticsEventBaseTO
{
    [F(3)] public AnalyticsDeviceTO? device;
    [F(4)] public AnalyticsAttributionTO? attribution;
    [F(5)] public List<AnalyticsTestGroupTO> testing;
    [F(6)] public AnalyticsStartAttributesTO? attributes;
}

/// <summary>An event with a list of named attributes, in the order in which they were added.</summary>
[Kind(3)]
public partial class AnalyticsEventDynamicTO : AnalyticsEventBaseTO
{
    [F(1)] public List<AnalyticsAttributeTO> attributes;

    public AnalyticsEventDynamicTO Add(string name, string value) =>
        Add(new() { attributeKey = name, attributeType = AnalyticAttributeType.String, attributeValue = value });
    public AnalyticsEventDynamicTO Add(string name, int value) =>
        Add(new() { attributeKey = name, attributeType = AnalyticAttributeType.Int, attributeIntValue = value });
    public AnalyticsEventDynamicTO Add(string name, long value) =>
        Add(new() { attributeKey = name, attributeType = AnalyticAttributeType.Long, attributeLongValue = value });
    public AnalyticsEventDynamicTO Add(string name, float value) =>
        Add(new() { attributeKey = name, attributeType = AnalyticAttributeType.Float, attributeFloatValue = value });
    public AnalyticsEventDynamicTO Add(string name, double value) =>
        Add(new() { attributeKey = name, attributeType = AnalyticAttributeType.Double, attributeDoubleValue = value });
    public AnalyticsEventDynamicTO Add(string name, bool value) =>
        Add(new() { attributeKey = name, attributeType = AnalyticAttributeType.Bool, attributeBoolValue = value });
    public AnalyticsEventDynamicTO Add(string name, DateTime value) =>
        Add(new() { attributeKey = name, attributeType = AnalyticAttributeType.DateTime, attributeDateTime = value });
    public AnalyticsEventDynamicTO Add(string name, TimeSpan value) =>
        Add(new() { attributeKey = name, attributeType = AnalyticAttributeType.Duration, attributeDuration = value });

    AnalyticsEventDynamicTO Add(AnalyticsAttributeTO attribute)
    {
        attributes.Add(attribute);
        return this;
    }
}

public enum AnalyticAttributeType : short { String, Int, Float, Bool, Long, Double, DateTime, Duration }

/// <summary>A named value. attributeType determines which field contains it.</summary>
[Record]
public partial class AnalyticsAttributeTO : ProtoItem
{
    [F(1, Always)] public string attributeKey;
    [F(2, Always)] public string attributeValue;
    [F(3, Always)] public AnalyticAttributeType attributeType;
    [F(4, Always)] public float attributeFloatValue;
    [F(5, Always)] public bool attributeBoolValue;
    [F(6, Always)] public int attributeIntValue;
    [F(7, Always)] public long attributeLongValue;
    [F(8, Always)] public double attributeDoubleValue;
    [F(9, Always)] public partial DateTime attributeDateTime { get; set; }
    [F(10, Always)] public partial TimeSpan attributeDuration { get; set; }
}

/// <summary>An event whose attributes are a record with fields.</summary>
[Kind(4)]
public partial class AnalyticsEventStaticTO : AnalyticsEventBaseTO
{
    [F(1)] public AnalyticsEventAttributesTO? attributes;
}

[Record]
public partial class AnalyticsApplicationTO : ProtoItem
{
    [F(1, Always)] public string app_id;
    [F(2, Always)] public string app_version;
    [F(3, Always)] public string install_id;
}

[Record]
public partial class AnalyticsClientTO : ProtoItem
{
    [F(1, Always)] public string clide;
}

[Record]
public partial class AnalyticsSessionTO : ProtoItem
{
    [F(1, Always)] public partial DateTime start_time { get; set; }
    [F(2, Always)] public int number;
}

[Record]
public partial class AnalyticsServerTO : ProtoItem
{
    [F(1, Always)] public string environment;
    [F(2, Always)] public string service_name;
    [F(3, Always)] public string service_version;
    [F(4)] public List<DefunctAnalyticsConfigVersionTO> defunct_config_versions;
    [F(5)] public AnalyticsConfigVersionsTO? config_versions;
}

[Record]
public partial class AnalyticsConfigVersionsTO : ProtoItem
{
    [F(3, Always)] public string game_config;
    [F(4, Always)] public string lang_config;
    [F(5, Always)] public string matchmaking_config;
    [F(6, Always)] public string quest_config;
}

[Record]
public partial class DefunctAnalyticsConfigVersionTO : ProtoItem
{
    [F(1, Always)] public string name;
    [F(2, Always)] public string version;
}

/// <summary>The player, session, server and application, which are the same in all events of a session.</summary>
[Record]
public partial class AnalyticsContextTO : ProtoItem
{
    [F(1)] public AnalyticsClientTO? client;
    [F(2)] public AnalyticsSessionTO? session;
    [F(3)] public AnalyticsServerTO? server;
    [F(4)] public AnalyticsApplicationTO? application;
}

/// <summary>The player's state at the start of the session.</summary>
[Record]
public partial class AnalyticsStartAttributesTO : ProtoItem
{
    [F(1)] public List<AnalyticsCurrencyTO> currencies;
    [F(2)] public List<AnalyticsLoginTO> logins;
    [F(3)] public AnalyticsGeoTO? geo;
}

[Record]
public partial class AnalyticsCurrencyTO : ProtoItem
{
    [F(1, Always)] public uint currency_id;
    [F(2, Always)] public long amount;
}

[Record]
public partial class AnalyticsGeoTO : ProtoItem
{
    [F(1, Always)] public string country_code;
}

[Record]
public partial class AnalyticsLoginTO : ProtoItem
{
    [F(1, Always)] public string platform;
}

/// <summary>A request that sends the latest events to the analytics service.</summary>
[Kind(7)]
public partial class SendAnalyticEventReq : BaseRequest
{
    [F(1, Repeated)] public AnalyticsEventBaseTO[] analyticEvents;
}

[Kind(7)]
public partial class SendAnalyticEventResp : BaseResponse;
