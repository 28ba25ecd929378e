using Quillon.Base.Logging.Channels;

namespace Kestrine.Online.Gateway;

/// <summary>
/// See <see cref="INetwork"/>. A loop on pool threads runs the connection. This part of the class holds the data that the loop shares with
/// callers: queued calls, calls under way, and callbacks for the main thread.
/// </summary>
public sealed partial class QLNetwork : INetwork
{
    static readonly TimeSpan DefaultTickDelay = TimeSpan.FromSeconds(1);
    static int incrementalID;

    readonly ILogger logger = Quillon.Base.Logging.Channels.Log.From(LogChannel.Comms);
    readonly NetworkConfiguration config;
    readonly ExponentialBackoffStrategy backoffStrategy;
    readonly TimeoutStrategy timeoutStrategy;
    readonly TimeSpan tickDelay;
    readonly Action<Action> post;

    /// <summary>Guards all fields below. No callback is called while this lock is held.</summary>
    readonly Lock gate = new();
    readonly List<NetworkCall> outbound = [];
    /// <summary>The calls that were sent but not answered yet, the oldest first.</summary>
    readonly List<NetworkCall> currentCalls = [];
    readonly Queue<Action> deliveries = new();
    /// <summary>Cancels the running loop. Each connect creates a new one, so that a loop that is ending can't stop the next.</summary>
    CancellationTokenSource? run;
    NetworkConnection? connection;
    EndPointConfig? endPoint;
    TaskCompletionSource? resumed;
    TaskCompletionSource<bool>? wait;
    /// <summary>The client retries at least until this time, in UTC ticks.</summary>
    long triesUntil;

    /// <param name="tickDelay">How often deadlines are checked when nothing happens. By default a second.</param>
    /// <param name="post">Runs the callbacks of all listeners, by default on the main thread.</param>
    public QLNetwork(NetworkConfiguration config, TimeSpan? tickDelay = null, Action<Action>? post = null)
    {
        this.config = config ?? throw new ArgumentNullException(
            nameof(config), "Attempted to start connection with null NetworkConfiguration");
        backoffStrategy = new(config.retryWaitTime, config.retryMaxWaitTime);
        timeoutStrategy = new(config.connectionTimeout, config.responseTimeout, config.slowMultiplier, config.fastAttempts);
        this.tickDelay = tickDelay ?? DefaultTickDelay;
        this.post = post ?? MainThread.Post;
    }

    public NetworkStats Stats { get; } = new();
    public bool Active => run is not null;
    public EndPointConfig? EndPoint => endPoint;
    public bool Paused => resumed is not null;
    public NetworkState State => connection?.State ?? NetworkState.NotConnected;
    public ConnectionInfo ConnectionInfo => connection?.Info ?? new("Not Connected", default, default, NetworkState.NotConnected);
    public event Action<NetworkResponse>? OnPushMessageReceived;
    public Action<byte[]>? OnSend { get; set; }
    public NetworkListener? NetworkListener { get; set; }

    public int NumberOfRequestsInQueue
    {
        get { lock (gate) return outbound.Count + currentCalls.Count; }
    }

    public void Connect(EndPointConfig endPoint)
    {
        CancellationTokenSource run = new();
        lock (gate)
        {
            if (this.run is not null || State != NetworkState.NotConnected)
                throw new InvalidOperationException($"Network is already {State} {Active}");
            this.run = run;
            // A copy, since a redirect by the gateway changes it.
            this.endPoint = endPoint.Copy();
        }
        logger.Debug($"Network connect: {endPoint} useSsl: {endPoint.useSsl}");
        var loop = new Loop(this, run);
        loop.BeginConnection();
        _ = Task.Run(loop.Run);
    }

    public void Disconnect()
    {
        if (this.run is not { } run) return;
        run.Cancel();
        Stop(run);
        if (MainThread.IsCurrent) HandOverNow();
    }

    /// <summary>Disconnects without telling the network listener.</summary>
    public void Dispose()
    {
        NetworkListener = null;
        OnPushMessageReceived = null;
        Disconnect();
    }

    public void Pause()
    {
        lock (gate) resumed ??= new(TaskCreationOptions.RunContinuationsAsynchronously);
        if (config.disconnectOnPause) connection?.Close();
    }

    public void Resume()
    {
        TaskCompletionSource? resumed;
        lock (gate)
        {
            resumed = this.resumed;
            this.resumed = null;
        }
        resumed?.SetResult();
    }

    public void GoOnTrying() => Volatile.Write(ref triesUntil, (DateTime.UtcNow + config.retryTimeout).Ticks);

    public INetworkCall Send(
        ClientServerMessageHeader header, byte[] payload, INetworkResponseListener? listener, DateTime? expiryTime = null)
    {
        var call = CreateCall(header, payload, listener, expiryTime);
        bool isActive;
        lock (gate)
        {
            isActive = Active;
            if (isActive) outbound.Add(call);
            CountWait();
        }
        if (isActive) Tick();
        else call.Cancel(NetworkCallCancelledReason.DisconnectedBeforeSent);
        return call;
    }

    NetworkCall CreateCall(ClientServerMessageHeader header, byte[] payload, INetworkResponseListener? listener, DateTime? expiryTime) =>
        new(this, header, payload, listener, Interlocked.Increment(ref incrementalID), expiryTime ?? DateTime.UtcNow + config.retryTimeout);

    /// <summary>
    /// Removes a cancelled call from the queue. A call under way stays in its list, otherwise its answer would be taken for a push message.
    /// </summary>
    internal void CancelCall(NetworkCall call)
    {
        lock (gate)
        {
            if (!outbound.Remove(call)) return;
            CountWait();
        }
        logger.Debug("--- Cancelled:", call.Token);
    }

    public bool FlushCallsBlocking(TimeSpan timeGiven)
    {
        for (var end = DateTime.UtcNow + timeGiven; State == NetworkState.Connected && !Paused && DateTime.UtcNow < end; Thread.Sleep(1))
            if (NumberOfRequestsInQueue == 0)
            {
                if (MainThread.IsCurrent) HandOverNow();
                return true;
            }
        return false;
    }

    /// <summary>Stops the client and cancels all calls. Answers that have already arrived are still handled.</summary>
    /// <param name="run">The loop to stop. If it has ended already, nothing happens, and the result is false.</param>
    bool Stop(CancellationTokenSource run)
    {
        NetworkCall[] underWay, waiting;
        lock (gate)
        {
            if (this.run != run) return false;
            this.run = null;
            connection?.Close();
            connection = null;
            underWay = [.. currentCalls];
            waiting = [.. outbound];
            currentCalls.Clear();
            outbound.Clear();
            CountWait();
        }

        foreach (var call in underWay) HandOver(() => call.Cancel(NetworkCallCancelledReason.DisconnectedBeforeReceivedReply));
        foreach (var call in waiting) HandOver(() => call.Cancel(NetworkCallCancelledReason.DisconnectedBeforeSent));
        HandOver(() => NetworkListener?.OnNetworkDisconnected());
        return true;
    }

    /// <summary>Queues a callback for the main thread, where callbacks run in order.</summary>
    void HandOver(Action delivery)
    {
        lock (gate)
        {
            deliveries.Enqueue(delivery);
            if (deliveries.Count > 1) return;
        }
        post(HandOverNow);
    }

    void HandOverNow()
    {
        while (true)
        {
            Action? delivery;
            lock (gate)
                if (!deliveries.TryDequeue(out delivery)) return;
            try { delivery(); }
            catch (Exception e) { logger.Error(ErrorCodes.UnhandledException, e, "After a message:", e.Message); }
        }
    }

    /// <summary>
    /// Keeps stepped time (see <see cref="Time.Step"/>) from advancing while calls wait for an answer. Without a connection, time does
    /// advance, otherwise a song would never end.
    /// </summary>
    void CountWait()
    {
        var isWaiting = State != NetworkState.NotConnected && outbound.Count + currentCalls.Count > 0;
        if (isWaiting && wait is null && Time.Step is not null)
        {
            wait = new();
            _ = Background.Track(wait.Task);
        }
        if (isWaiting || wait is null) return;
        wait.SetResult(true);
        wait = null;
    }
}
