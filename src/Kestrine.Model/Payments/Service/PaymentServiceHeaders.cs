namespace Kestrine.Model.Payments.Service;

// This using is inside the namespace, so that names from Analytics take precedence over those from Commands.
using Kestrine.Model.Analytics;

// Headers of the payment service's messages. Some have the same names as those of the game service, so they have their own namespace.

public enum RpcType
{
    NA = 0,
    StartPurchase = 1,
    ConsumePurchase = 2,
    GetUnclaimedPurchases = 3,
    ClaimPurchase = 4,
    RefundPurchase = 5,
    UpdatePurchase = 6,
}

[Record]
public partial class BatchRequestHeader : ProtoItem
{
    /// <summary>The context in the older of the two analytics models.</summary>
    [F(1)] public Commands.AnalyticsContextTO? analyticsContext;
    [F(2)] public AnalyticsContextTO? analyticsContextV3;
}

[Record]
public partial class BatchResponseHeader : ProtoItem;

[Record]
public partial class RequestHeader : ProtoItem
{
    /// <summary>Not used by clients.</summary>
    [F(1)] public DefunctAnalyticsDataTO? defunctAnalyticsData;
}

[Record]
public partial class ResponseHeader : ProtoItem;

[Record]
public partial class DefunctAnalyticsDataTO : ProtoItem
{
    [F(1)] public DefunctAnalyticsAppDataTO? app;
    [F(2)] public DefunctAnalyticsSessionDataTO? session;
    [F(3)] public DefunctAnalyticsClientDataTO? client;
}

[Record]
public partial class DefunctAnalyticsAppDataTO : ProtoItem
{
    [F(1, Always)] public string version;
    [F(2, Always)] public string id;
    [F(3)] public App.Platform platform;
}

[Record]
public partial class DefunctAnalyticsSessionDataTO : ProtoItem
{
    [F(1, Always)] public string id;
    [F(2, Always)] public long startTime;
    [F(3, Always)] public long sessionNumber;
}

[Record]
public partial class DefunctAnalyticsClientDataTO : ProtoItem
{
    [F(1, Always)] public string gameConfigVersion;
}
