/*
 * Holds the typed attributes of analytics events, and smaller records that describe a session's
 * start. AnalyticsEventStaticTO carries one AnalyticsEventAttributesTO, and the subclass, known by
 * its Kind number, decides which fields there are. AnalyticsEventSessionStartTO carries the
 * device, the attribution and a list of test groups.
 */
namespace Kestrine.Model.Commands;

/// <summary>
/// NA comes first and so has the value 0, which an enum field holds until it is set.
/// </summary>
public enum TestEventEnum : byte { NA, ValueA, ValueB }

[Family]
public partial class AnalyticsEventAttributesTO : TesselItem;

[Kind(2)]
public partial class LiveEventsJoinAttributesTO : AnalyticsEventAttributesTO
{
    [F(1)] public uint beatmap_id;
    [F(2)] public float skill_rating;
    [F(3)] public uint skill_bucket;
    [F(4)] public uint live_event_id;
    [F(5)] public string live_event_type;
    [F(6)] public int live_event_index;
    [F(7)] public string live_event_room_id;
}

[Kind(3)]
public partial class TutorialProgressAttributesTO : AnalyticsEventAttributesTO
{
    [F(1)] public string tutorial_flow;
    [F(2)] public int tutorial_phase_id;
    [F(3)] public string tutorial_phase_name;
    [F(4)] public string play_id;
}

[Kind(4)]
public partial class TestEventAttributesTO : AnalyticsEventAttributesTO
{
    [F(1)] public bool fromClient;
    [F(2)] public bool fromServer;
    /// <summary>
    /// Nearly every type from here on has both a default field and a filled one; bool has
    /// defaultBoolean alone. The numbers don't follow the pairs: defaultInt is 5, but filledInt is
    /// 14.
    /// </summary>
    [F(3)] public bool defaultBoolean;
    [F(4)] public string defaultString;
    [F(5)] public int defaultInt;
    [F(6)] public uint defaultUInt;
    [F(7)] public int[] defaultIntArray;
    [F(8)] public int[] filledIntArray;
    [F(9)] public TestEventSubElementTO? defaultObject;
    [F(10)] public TestEventSubElementTO? filledObject;
    [F(11)] public TestEventSubElementTO[] defaultObjectArray;
    [F(12)] public TestEventSubElementTO[] filledObjectArray;
    [F(13)] public string filledString;
    [F(14)] public int filledInt;
    [F(15)] public partial DateTime defaultTime { get; set; }
    [F(16)] public partial DateTime filledTime { get; set; }
    [F(17)] public TestEventEnum defaultEnum;
    [F(18)] public TestEventEnum filledEnum;
    [F(19)] public uint filledUInt;
    [F(20)] public float defaultFloat;
    [F(21)] public float filledFloat;
    [F(22)] public double defaultDouble;
    [F(23)] public double filledDouble;
    [F(24)] public partial TimeSpan defaultDuration { get; set; }
    [F(25)] public partial TimeSpan filledDuration { get; set; }
}

[Record]
public partial class TestEventSubElementTO : ProtoItem
{
    [F(1, Always)] public string id;
    /// <summary>
    /// The type contains itself, so elements can be nested to any depth. A null child ends the
    /// chain.
    /// </summary>
    [F(2)] public TestEventSubElementTO? child;
}

[Record]
public partial class AnalyticsDeviceTO : ProtoItem
{
    [F(1)] public string app_store;
    [F(2)] public string os;
    [F(3)] public string os_version;
    [F(4)] public string model;
    [F(5)] public string locale;
    /// <summary>
    /// AnalyticsGeoTO has a country code as well, so one session start event can carry two codes,
    /// which need not agree.
    /// </summary>
    [F(6)] public string country_code;
    [F(7)] public string lang;
    [F(8)] public int width;
    [F(9)] public int height;
    [F(10)] public int dpi;
    [F(11)] public string timezone;
    [F(12)] public int system_memory;
    [F(13)] public int graphics_memory;
    [F(14)] public int shader_level;
    [F(15)] public string graphics_chipset;
    [F(16)] public string lod;
}

[Record]
public partial class AnalyticsAttributionTO : ProtoItem
{
    [F(1, Always)] public string provider;
    [F(2, Always)] public string id;
    [F(3, Always)] public bool lat;
}

[Record]
public partial class AnalyticsTestGroupTO : ProtoItem
{
    /// <summary>
    /// One test and the variant that applies to it. A player in several tests has several of these
    /// in the event's testing list.
    /// </summary>
    [F(1, Always)] public string name;
    [F(2, Always)] public string variant;
}
