namespace Kestrine.Model.Payments.Service;

// Within the namespace, where it comes before Commands.
using Kestrine.Model.Analytics;

// What surrounds the payment service's messages. Some are called as the game service's own, so they stand apart.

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
    /// <summary>By the older of the two models.</summary>
    [F(1)] public Commands.AnalyticsContextTO? analyticsContext;
    [F(2)] public AnalyticsContextTO? analyticsContextV3;
}

[Record]
public partial class BatchResponseHeader : ProtoItem;

[Record]
public partial class RequestHeader : ProtoItem
{
    /// <summary>Clients leave it out.</summary>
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
