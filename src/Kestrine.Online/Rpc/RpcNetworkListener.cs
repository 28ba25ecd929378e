using Kestrine.Online.Gateway;

namespace Kestrine.Online.Rpc;

/// <summary>The gateway client's notices, as events.</summary>
public sealed class RpcNetworkListener : NetworkListener
{
    /// <summary>With the time (UTC) at which the last message had come.</summary>
    public event Action<DateTime>? OnNetworkConnectedAfterRetry;
    /// <summary>Raised when the connection was lost and will be retried.</summary>
    public event Action? OnNetworkCloseForRetry;
    public event Action? OnNetworkDisconnected;
    public event Action<NetworkErrorType>? OnNetworkFailed;

    void NetworkListener.OnNetworkConnected() { }
    void NetworkListener.OnNetworkCloseForRetry(DateTime lastReceiveUtcTime) => OnNetworkCloseForRetry?.Invoke();
    void NetworkListener.OnNetworkDisconnected() => OnNetworkDisconnected?.Invoke();
    void NetworkListener.OnNetworkConnectedAfterRetry(DateTime lastReceiveUtcTime) =>
        OnNetworkConnectedAfterRetry?.Invoke(lastReceiveUtcTime);
    void NetworkListener.OnFatalError(NetworkErrorType errorType) => OnNetworkFailed?.Invoke(errorType);
}
