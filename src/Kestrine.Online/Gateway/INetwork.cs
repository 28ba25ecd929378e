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
    /// <summary>Where it connects to; a gateway may have sent it on.</summary>
    EndPointConfig? EndPoint { get; }
    void Connect(EndPointConfig endPoint);
    void Disconnect();
    /// <summary>Nothing is sent, received or given up until it resumes.</summary>
    void Pause();
    void Resume();
    /// <summary>Queues a message. Its listener always hears something: the answer, or that it was cancelled.</summary>
    /// <param name="expiryTime">UTC; until when it may be sent.</param>
    INetworkCall Send(ClientServerMessageHeader header, byte[] payload, INetworkResponseListener? listener, DateTime? expiryTime = null);
    /// <summary>Blocks until everything has been sent and answered. False when the time was too short, or the connection is gone.</summary>
    bool FlushCallsBlocking(TimeSpan timeGiven);
    int NumberOfRequestsInQueue { get; }
    /// <summary>Hears what answers no call.</summary>
    event Action<NetworkResponse>? OnPushMessageReceived;
    /// <summary>Sees each frame just before it goes out, on any thread.</summary>
    Action<byte[]>? OnSend { set; }
    NetworkListener? NetworkListener { set; }
    ConnectionInfo ConnectionInfo { get; }
    /// <summary>However long the server has been away: from now on it has all the time again that the configuration gives it.</summary>
    void GoOnTrying();
}

/// <summary>Hears what becomes of the connection.</summary>
public interface NetworkListener
{
    /// <summary>The first time after each connect.</summary>
    void OnNetworkConnected();
    /// <summary>The client has stopped, for whatever reason.</summary>
    void OnNetworkDisconnected();
    void OnNetworkConnectedAfterRetry(DateTime lastReceiveUtcTime);
    void OnNetworkCloseForRetry(DateTime lastReceiveUtcTime);
    /// <summary>It stopped by itself, and won't try again.</summary>
    void OnFatalError(NetworkErrorType errorType);
}

/// <summary>Why a connection ended.</summary>
public enum NetworkErrorType { UNKNOWN, DISCONNECT, TIMEOUT, DECODE, GW_ERROR, CLOCK_ERROR }

public enum NetworkState { NotConnected, Connecting, Connected }

/// <param name="LastSendTime">Local, as the next one.</param>
public readonly record struct ConnectionInfo(string Host, DateTime LastSendTime, DateTime LastReceiveTime, NetworkState State);

/// <summary>A frame that arrived, unpacked.</summary>
public sealed record NetworkResponse(ServerClientMessageHeader header, byte[] payload);
