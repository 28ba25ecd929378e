using Kestrine.Online.Gateway;

namespace Kestrine.Online.Rpc;

/// <summary>Turns the gateway client's callbacks into events.</summary>
public sealed class RpcNetworkListener : NetworkListener
{
    /// <summary>Raised when a lost connection is restored, with the time (UTC) of the last message before that.</summary>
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
