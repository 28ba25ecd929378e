namespace Kestrine.Online.Gateway;

/// <summary>
/// The client of the game server's gateway. It keeps one connection alive, and reconnects when that is lost. Any thread may call it;
/// answers, push messages and changes of the connection are reported on the main thread, in order.
/// </summary>
public interface INetwork : IDisposable
{
    NetworkStats Stats { get; }
    /// <summary>Whether the client is running: from <see cref="Connect"/> until it has stopped, even while it is reconnecting.</summary>
    bool Active { get; }
    /// <summary>The address that the client connects to. A gateway may have changed it by a redirect.</summary>
    EndPointConfig? EndPoint { get; }
    void Connect(EndPointConfig endPoint);
    void Disconnect();
    /// <summary>Pauses the client. Until it resumes, nothing is sent or received, and nothing times out.</summary>
    void Pause();
    void Resume();
    /// <summary>Queues a message. Its listener is always called: with the answer, or with the cancellation.</summary>
    /// <param name="expiryTime">The time until which the message may be sent, in UTC.</param>
    INetworkCall Send(ClientServerMessageHeader header, byte[] payload, INetworkResponseListener? listener, DateTime? expiryTime = null);
    /// <summary>
    /// Blocks until everything has been sent and answered. Returns false if the time was too short, or the connection is gone.
    /// </summary>
    bool FlushCallsBlocking(TimeSpan timeGiven);
    int NumberOfRequestsInQueue { get; }
    /// <summary>Raised for messages that aren't the answer to a call.</summary>
    event Action<NetworkResponse>? OnPushMessageReceived;
    /// <summary>Called with each frame just before it is sent, on any thread.</summary>
    Action<byte[]>? OnSend { set; }
    NetworkListener? NetworkListener { set; }
    ConnectionInfo ConnectionInfo { get; }
    /// <summary>Restarts the retry timeout, so that the client goes on trying, however long the server has been away.</summary>
    void GoOnTrying();
}

/// <summary>Is notified when the connection changes.</summary>
public interface NetworkListener
{
    /// <summary>Called for the first connection after each <see cref="INetwork.Connect"/>. Later ones are reported as retries.</summary>
    void OnNetworkConnected();
    /// <summary>Called when the client has stopped, for whatever reason.</summary>
    void OnNetworkDisconnected();
    void OnNetworkConnectedAfterRetry(DateTime lastReceiveUtcTime);
    void OnNetworkCloseForRetry(DateTime lastReceiveUtcTime);
    /// <summary>Called when the client has stopped because of an error. It won't reconnect by itself.</summary>
    void OnFatalError(NetworkErrorType errorType);
}

/// <summary>Why a connection ended.</summary>
public enum NetworkErrorType { UNKNOWN, DISCONNECT, TIMEOUT, DECODE, GW_ERROR, CLOCK_ERROR }

public enum NetworkState { NotConnected, Connecting, Connected }

/// <param name="LastSendTime">Local time, like LastReceiveTime.</param>
public readonly record struct ConnectionInfo(string Host, DateTime LastSendTime, DateTime LastReceiveTime, NetworkState State);

/// <summary>A received frame, with its payload decompressed.</summary>
public sealed record NetworkResponse(ServerClientMessageHeader header, byte[] payload);
