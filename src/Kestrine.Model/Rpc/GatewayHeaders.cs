using Platform = Kestrine.Model.App.Platform;

namespace Kestrine.Model.Rpc;

/// <summary>The result of a request to the gateway.</summary>
public enum GatewayStatus
{
    GW_OK = 1,
    GW_ERROR = 2,
    GW_WAIT_AND_RETRY = 3,
    GW_UNDER_MAINTENANCE = 4,
    GW_FORCED_UPGRADE_REQUIRED = 5,
    GW_ACCESS_DENIED = 6,
    GW_NO_HTTP_RESPONSE = 10,
    GW_REDIRECT = 11,
    GW_UNDER_MAINTENANCE_ALLOW_OFFLINE = 12,
    GW_DUPLICATE_CONNECTION_FOUND = 13,
    GW_MAX_MESSAGE_LIMIT = 14,
    GW_SERVICE_FAILED = 15,
    /// <summary>Never sent: the client uses it for calls that were lost with their connection.</summary>
    GW_OFFLINE = 16,
}

/// <summary>The header of every message to the gateway.</summary>
[Record]
public partial class ClientServerMessageHeader : ProtoItem
{
    [F(1)] public string version;
    [F(2, Always)] public string service;
    /// <summary>Identifies the message. The gateway's reply has the same id.</summary>
    [F(3, Always)] public string tokenid;
    [F(4)] public string authentication;
    [F(5)] public bool ignoreMaintenance;
    [F(6)] public bool supportsCompression;
    [F(7)] public Platform platform;
    [F(8)] public int shard;
    /// <summary>The player's id.</summary>
    [F(9)] public string clide;
    [F(10)] public string secret;
}

/// <summary>The header of every message from the gateway.</summary>
[Record]
public partial class ServerClientMessageHeader : ProtoItem
{
    [F(1, Always)] public string version;
    [F(2, Always)] public long timestamp;
    [F(3, Always)] public string tokenid;
    [F(4)] public VersionInfoTO? newversion;
    [F(5)] public GatewayStatus status = GatewayStatus.GW_OK;
    [F(6, Repeated)] public SystemMessageTO[] messages;
    /// <summary>Whether the payload is compressed with gzip.</summary>
    [F(7)] public bool compressed;
    [F(8)] public string redirectHost;
    [F(9)] public int redirectPort;
    /// <summary>The service that sent the message. A push message goes to the client's service with this name.</summary>
    [F(10)] public string service;
}

[Record]
public partial class SystemMessageTO : ProtoItem
{
    [F(1, Always)] public string text;
    [F(2, Always)] public long expiry;
}

[Record]
public partial class VersionInfoTO : ProtoItem
{
    [F(1, Always)] public string latestVersion;
    [F(2)] public string appleUpgradeUrl;
    [F(3)] public string androidUpgradeUrl;
    [F(4, Always)] public bool forcedUpgrade;
}
