namespace Kestrine.Model.Commands;

/// <summary>A report of what a player did, with the facts of the session that all of them share.</summary>
[Family]
public partial class AnalyticsEventBaseTO : TesselItem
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
}

/// <summary>Its attributes are a record of their own.</summary>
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
