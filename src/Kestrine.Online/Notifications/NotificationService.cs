using Kestrine.Online.Rpc;

namespace Kestrine.Online.Notifications;

// This using is inside the namespace, so that its types take precedence over the game service's types of the same names.
using Kestrine.Model.Notifications.Service;

/// <summary>The client of the service that notifies players of what others do.</summary>
public class NotificationService : AbstractRpcService<BatchRequestHeader, BatchResponseHeader, RequestHeader, ResponseHeader>
{
    public const string SERVICE_NAME = "notificationservice";

    public override string ServiceName => SERVICE_NAME;
    public override Type RpcEnumType => typeof(RpcType);
}

public abstract class AbstractNotificationsServiceAudit<T> : AbstractAuditCommand<T> where T : ProtoItem, new()
{
    protected abstract RpcType RpcEnumType { get; }
    public sealed override int RpcTypeCode => (int)RpcEnumType;

    /// <summary>Only logs the error, which is no reason to end the session.</summary>
    protected override void HandleError(RpcError error) => NotificationLog.Failed(error, $"{GetType().Name} failed: ");
}

public abstract class AbstractNotificationsServiceRpc<TReq, TResp> : AbstractRpcCommand<TReq, TResp>
    where TReq : ProtoItem, new() where TResp : ProtoItem
{
    protected abstract RpcType RpcEnumType { get; }
    public sealed override int RpcTypeCode => (int)RpcEnumType;
}

static class NotificationLog
{
    public const string Channel = "notifications";

    public static void Info(params ReadOnlySpan<object?> values) => Logger.InfoCh(Channel, values);

    public static void Failed(RpcError error, string what) => Logger.WarnWithCode(Channel, error.code, what + error.message);

    /// <summary>Returns the player's id, which the server needs for a topic. Throws if the player hasn't signed in.</summary>
    public static string RequireClide(IRpcService? service, string what) => service?.Parent.Authentication?.Clide is { Length: > 0 } clide
        ? clide : throw new ArgumentException($"Authenticate first before {what} a topic");
}
