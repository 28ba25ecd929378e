using Kestrine.Online.Gateway;
using Platform = Kestrine.Model.App.Platform;

namespace Kestrine.Online.Rpc;

/// <summary>Creates the headers of messages to the gateway, and handles what the headers of answers say about the server.</summary>
public sealed class HeaderHandler(RpcServices rpcServices, IMaintenanceListener maintenanceListener)
{
    static readonly TimeSpan TimeToEnd = TimeSpan.FromSeconds(1);
    static int globalSeqId;

    /// <summary>The real platform of this device. The server gets it unless <see cref="GetEffectivePlatform"/> overrides it.</summary>
    internal static Platform DevicePlatform =>
        OperatingSystem.IsAndroid() ? Platform.ANDROID
        : OperatingSystem.IsIOS() ? Platform.IOS
        : OperatingSystem.IsBrowser() ? Platform.WEB : Platform.NA;

    /// <summary>Overrides the platform that is sent to the server.</summary>
    public Func<Platform>? GetEffectivePlatform { get; set; }
    /// <summary>Called with the gateway's time from each answer, in milliseconds since 1970.</summary>
    public Action<long>? OnServerTimestampReceived { get; set; }
    internal MaintenanceWatch Maintenance { get; } = new(maintenanceListener);

    public ClientServerMessageHeader CreateClientServerHeader() => new()
    {
        version = rpcServices.AppVersion,
        secret = rpcServices.EndPoint?.secret ?? "",
        supportsCompression = true,
        platform = GetEffectivePlatform?.Invoke() ?? DevicePlatform,
        tokenid = NewToken(),
        authentication = rpcServices.Authentication?.AuthTicket?.Ticket ?? "",
        clide = rpcServices.Authentication?.Clide ?? "",
        ignoreMaintenance = maintenanceListener.IgnoreMaintenance,
    };

    /// <summary>The number of message tokens created so far.</summary>
    public static int Debug_GetSequenceId() => Volatile.Read(ref globalSeqId);

    static string NewToken()
    {
        var now = DateTime.UtcNow;
        return $"rpc-{Interlocked.Increment(ref globalSeqId)}-{now.Minute}{now.Second}{now.Millisecond}";
    }

    /// <summary>Handles the header of an answer. Returns whether the answer may be read.</summary>
    public bool ReceiveServerClientHeader(ServerClientMessageHeader header)
    {
        OnServerTimestampReceived?.Invoke(header.timestamp);
        switch (header.status)
        {
            case GatewayStatus.GW_OK:
                Maintenance.OnOk(header.newversion);
                return true;
            case GatewayStatus.GW_UNDER_MAINTENANCE or GatewayStatus.GW_UNDER_MAINTENANCE_ALLOW_OFFLINE:
                Maintenance.OnMaintenance();
                return false;
            case GatewayStatus.GW_FORCED_UPGRADE_REQUIRED:
                ForceUpgrade(header.newversion);
                return false;
            case GatewayStatus.GW_DUPLICATE_CONNECTION_FOUND:
                rpcServices.OnDuplicateConnection();
                return false;
            case GatewayStatus.GW_SERVICE_FAILED:
                Logger.WarnCh("comms", header.service.Length > 0 ? header.service : "service",
                    "failed (gateway connected but downstream service failed)", "tokenid", header.tokenid);
                return false;
            default:
                rpcServices.ReportError(new SocketException(header.status, header.tokenid));
                return false;
        }
    }

    internal void ForceUpgrade(VersionInfoTO? info)
    {
        maintenanceListener.OnForceUpgrade(info);
        rpcServices.Disconnect(TimeToEnd);
    }
}

/// <summary>
/// Notifies the listener of each change once: when maintenance begins or ends, and when a newer version is first reported.
/// </summary>
sealed class MaintenanceWatch(IMaintenanceListener listener)
{
    bool isInMaintenance, hasSentOptionalUpgrade;

    public void OnOk(VersionInfoTO? newVersion)
    {
        if (isInMaintenance)
        {
            isInMaintenance = false;
            listener.OnSystemOutOfMaintenance();
        }
        if (newVersion is null || hasSentOptionalUpgrade) return;
        hasSentOptionalUpgrade = true;
        listener.OnOptionalUpgrade(newVersion);
    }

    public void OnMaintenance()
    {
        if (isInMaintenance) return;
        isInMaintenance = true;
        listener.OnSystemInMaintenance();
    }
}
