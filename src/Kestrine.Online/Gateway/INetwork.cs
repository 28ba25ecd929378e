namespace Kestrine.Online.Gateway;

/// <summary>
/// The client of the game server's gateway: one connection, which it keeps alive and makes anew. Any thread may call it; answers, push
/// messages and notices come on the main thread, in order.
/// </summary>
public interface INetwork : IDisposable
{
    NetworkStats Stats { get; }
    /// <summary>True from the connect until the client has stopped, also while it tries again.</summary>
    bool Active { get; }
    /// <summary>The address that it connects to, which a gateway may have changed by a redirect.</summary>
    EndPointConfig? EndPoint { get; }
    void Connect(EndPointConfig endPoint);
    void Disconnect();
    /// <summary>Nothing is sent or received, and nothing times out, until it resumes.</summary>
    void Pause();
    void Resume();
    /// <summary>Queues a message. Its listener always hears something: the answer, or that it was cancelled.</summary>
    /// <param name="expiryTime">UTC; until when it may be sent.</param>
    INetworkCall Send(ClientServerMessageHeader header, byte[] payload, INetworkResponseListener? listener, DateTime? expiryTime = null);
    /// <summary>Blocks until everything has been sent and answered. False when the time was too short, or the connection is gone.</summary>
    bool FlushCallsBlocking(TimeSpan timeGiven);
    int NumberOfRequestsInQueue { get; }
    /// <summary>Raised for messages that aren't the answer to a call.</summary>
    event Action<NetworkResponse>? OnPushMessageReceived;
    /// <summary>Sees each frame just before it goes out, on any thread.</summary>
    Action<byte[]>? OnSend { set; }
    NetworkListener? NetworkListener { set; }
    ConnectionInfo ConnectionInfo { get; }
    /// <summary>Restarts the retry timeout, so that the client goes on trying, however long the server has been away.</summary>
    void GoOnTrying();
}

/// <summary>Hears what becomes of the connection.</summary>
public interface NetworkListener
{
    /// <summary>Called for the first connection after each <see cref="INetwork.Connect"/>. Later ones are reported as retries.</summary>
    void OnNetworkConnected();
    /// <summary>The client has stopped, for whatever reason.</summary>
    void OnNetworkDisconnected();
    void OnNetworkConnectedAfterRetry(DateTime lastReceiveUtcTime);
    void OnNetworkCloseForRetry(DateTime lastReceiveUtcTime);
    /// <summary>The client has stopped because of an error, and won't try again.</summary>
    void OnFatalError(NetworkErrorType errorType);
}

/// <summary>Why a connection ended.</summary>
public enum NetworkErrorType { UNKNOWN, DISCONNECT, TIMEOUT, DECODE, GW_ERROR, CLOCK_ERROR }

public enum NetworkState { NotConnected, Connecting, Connected }

/// <param name="LastSendTime">Local time, like LastReceiveTime.</param>
public readonly record struct ConnectionInfo(string Host, DateTime LastSendTime, DateTime LastReceiveTime, NetworkState State);

/// <summary>A frame that arrived, unpacked.</summary>
public sealed record NetworkResponse(ServerClientMessageHeader header, byte[] payload);
