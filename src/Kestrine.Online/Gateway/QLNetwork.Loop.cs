namespace Kestrine.Online.Gateway;

public sealed partial class QLNetwork
{
    const string ERROR_TOKEN = "ERROR", PING = "ping";
    /// <summary>In a row, before one that goes round in a circle counts as a failure.</summary>
    const int MaxRedirects = 10;

    readonly SemaphoreSlim _tick = new(0);

    /// <summary>Wakes the loop. Several before it looks count as one, more or less.</summary>
    void Tick()
    {
        if (_tick.CurrentCount == 0) _tick.Release();
    }

    /// <summary>Looks after the connection from a connect to its end: sends, receives, gives up what takes too long, and tries again.</summary>
    sealed class Loop(QLNetwork network, CancellationTokenSource run)
    {
        readonly NetworkConfiguration _config = network._config;
        NetworkErrorType _error;
        NetworkConnection _connection = null!;
        Task _writing = Task.CompletedTask;
        DateTime _lastSend, _lastReceive;
        int _attempt = 1, _redirects;
        bool _isAnnounced, _isReconnect, _isRedirected;

        CancellationToken Token => run.Token;

        public void BeginConnection()
        {
            lock (network._gate)
            {
                Token.ThrowIfCancellationRequested();
                var endPoint = network._endPoint!;
                _connection = new(endPoint.host, endPoint.port, endPoint.useSsl, network.Tick, network._logger, _config.soReadTimeout,
                    _config.soWriteTimeout);
                network._connection = _connection;
            }
            (_error, _isRedirected, _isReconnect, _lastSend) = (NetworkErrorType.DISCONNECT, false, _isAnnounced, DateTime.UtcNow);
            network.Stats.ConnectionAttempts++;
            _ = _connection.Run();
        }

        public async Task Run()
        {
            try
            {
                for (var retryEnd = DateTime.MinValue; ; _attempt++)
                {
                    await WatchConnection();
                    lock (network._gate) network.CountWait();
                    network._logger.Debug("Disconnected:", _connection.ErrorMessage ?? _error.ToString());
                    network.Stats.ConnectionFailures++;
                    await WaitWhilePaused();
                    var now = DateTime.UtcNow;
                    if (_attempt == 1) retryEnd = now + _config.retryTimeout;
                    var delay = network._backoffStrategy.DelayBeforeNextRetry(_lastSend, _attempt, now);
                    var hasTime = now + delay < retryEnd && (_config.maxAttempts == 0 || _attempt < _config.maxAttempts)
                        || now.Ticks < Volatile.Read(ref network._triesUntil);
                    if (_error == NetworkErrorType.GW_ERROR || _connection.IsUntrusted || !hasTime && !_isRedirected) break;
                    if (delay > TimeSpan.Zero)
                    {
                        network._logger.Debug("Retry in", (int)delay.TotalMilliseconds);
                        await Task.Delay(delay, Token);
                    }
                    ResetForRetry();
                    BeginConnection();
                }
            }
            catch (OperationCanceledException) when (Token.IsCancellationRequested)
            {
                network._logger.Debug("Stopped Gracefully");
                return;
            }
            catch (Exception e)
            {
                _error = NetworkErrorType.UNKNOWN;
                network._logger.Error(ErrorCodes.UnhandledException, "Exception in loop", e.Message, "\n", e.StackTrace);
            }
            network._logger.Debug("Stopped:", _connection.ErrorMessage);
            // Whoever disconnects while a connection breaks must not be told of a failure: the game would connect again.
            if (!network.Stop(run)) return;
            network.Stats.ConnectionFatalFailures++;
            Notify(listener => listener.OnFatalError(_error));
        }

        /// <summary>Until the connection has ended.</summary>
        async Task WatchConnection()
        {
            while (_connection.State != NetworkState.NotConnected)
            {
                await WaitWhilePaused();
                CheckDeadlines();
                if (_connection.State == NetworkState.Connected)
                {
                    Announce();
                    // An answer frees its service for the call that waits: sent the other way round, that one would wait for the next wake-up.
                    Receive();
                    KeepAlive();
                    Send();
                }
                lock (network._gate) network.CountWait();
                await network._tick.WaitAsync(network._tickDelay, Token);
            }
            // What a server said before it closed the connection counts. After an error of our own nothing does.
            if (_error == NetworkErrorType.DISCONNECT && !_isRedirected) Receive();
        }

        async Task WaitWhilePaused()
        {
            while (network._resumed is { } resumed) await resumed.Task.WaitAsync(Token);
        }

        void CheckDeadlines()
        {
            var now = DateTime.UtcNow;
            var elapsed = now - _connection.LastActivity;
            NetworkCall? oldest;
            lock (network._gate) oldest = network._currentCalls.FirstOrDefault();
            if (elapsed + _config.timeTravelTolerance < TimeSpan.Zero)
            {
                network._logger.Debug("!!! Time gone backward!", elapsed.TotalMilliseconds, "ms. Restarting to avoid confusion.");
                Close(NetworkErrorType.CLOCK_ERROR);
            }
            else if (_connection.State == NetworkState.Connecting && elapsed > network._timeoutStrategy.ConnectionTimeout(_attempt))
            {
                network._logger.Debug("!!! Waited too long (", elapsed.TotalMilliseconds, "ms) for connection to be established.");
                Close(NetworkErrorType.TIMEOUT);
            }
            else if (oldest is not null && oldest.ExpiryTime < now)
            {
                network._logger.Debug("!!! Waited too long (", elapsed.TotalMilliseconds, "ms) for response.");
                // Nobody waits for it any more: one service that hangs isn't a server that is gone.
                if (oldest.Status == NetworkCallStatus.Cancelled) _attempt = 1;
                Close(NetworkErrorType.TIMEOUT);
                network.Stats.SendTimeouts++;
            }
        }

        void Close(NetworkErrorType error)
        {
            _error = error;
            _connection.Close();
        }

        void Announce()
        {
            if (_isAnnounced && !_isReconnect) return;
            network.Stats.ConnectionSuccess++;
            var lastReceive = _lastReceive;
            if (_isAnnounced) Notify(listener => listener.OnNetworkConnectedAfterRetry(lastReceive));
            else Notify(static listener => listener.OnNetworkConnected());
            (_isAnnounced, _isReconnect) = (true, false);
        }

        void Notify(Action<NetworkListener> notice) => network.HandOver(() =>
        {
            if (network.NetworkListener is { } listener) notice(listener);
        });

        /// <summary>An idle connection that broke looks like one that is well; a message shows it.</summary>
        void KeepAlive()
        {
            if (_config.keepAliveTimer <= TimeSpan.Zero || DateTime.UtcNow - _lastSend <= _config.keepAliveTimer) return;
            lock (network._gate)
                if (network._outbound.Count + network._currentCalls.Count == 0)
                    network._outbound.Add(network.CreateCall(new() { service = PING, tokenid = PING }, [], null, null));
        }

        /// <summary>Writes the next frame, unless one is still being written. Its end wakes the loop for the one after it.</summary>
        void Send()
        {
            while (_writing.IsCompleted && TakeSendable() is { } call)
            {
                _lastSend = DateTime.UtcNow;
                if (_lastSend > call.RetryExpiryTime)
                {
                    network._logger.Debug("Call has expired before send:", call.Token);
                    Forget(call);
                    network.HandOver(() => call.Cancel(NetworkCallCancelledReason.DisconnectedBeforeSent));
                    continue;
                }
                if (call.PrepareToSend(network._timeoutStrategy.ResponseTimeout(_attempt), _config.useCompression) is not { } frame)
                {
                    Forget(call);
                    continue;
                }
                network._logger.Debug(">>> Send:\t\t", call.Token, "@", call.Service, "\t\tsize:", frame.Length);
                network.OnSend?.Invoke(frame);
                var stats = network.Stats;
                stats.MaxSend = Math.Max(stats.MaxSend, frame.Length);
                stats.SentBytes += frame.Length;
                stats.Sends++;
                _writing = _connection.Send(frame);
                if (!_writing.IsCompleted) _writing.ContinueWith(
                    static (_, network) => ((QLNetwork)network!).Tick(), network, TaskScheduler.Default);
            }
        }

        /// <summary>
        /// The first call that waits and whose service is free. It is under way from here on: between the lists, a stop would forget it, and
        /// its listener would wait for ever.
        /// </summary>
        NetworkCall? TakeSendable()
        {
            lock (network._gate)
            {
                // What waits by now may belong to the next connect.
                Token.ThrowIfCancellationRequested();
                var (waiting, underWay) = (network._outbound, network._currentCalls);
                for (var i = 0; i < waiting.Count; i++)
                {
                    var call = waiting[i];
                    var isFree = _config.disableParallelServiceExecution ? underWay.Count == 0 : !underWay.Exists(other => other.Service == call.Service);
                    if (!isFree) continue;
                    waiting.RemoveAt(i);
                    underWay.Add(call);
                    return call;
                }
                return null;
            }
        }

        void Forget(NetworkCall call)
        {
            lock (network._gate) network._currentCalls.Remove(call);
        }

        void Receive()
        {
            while (_error == NetworkErrorType.DISCONNECT && !_isRedirected && _connection.PopReceivedMessage() is { } body)
            {
                network.Stats.ReceivedBytes += body.Length;
                network.Stats.MaxReceived = Math.Max(network.Stats.MaxReceived, body.Length);
                NetworkResponse response;
                try
                {
                    var (header, payload) = Frames.Split<ServerClientMessageHeader>(body);
                    response = new(header, header.compressed ? Frames.Decompress(payload) : payload);
                }
                catch (Exception e)
                {
                    network._logger.Debug("--- Decode message failed. length:", body.Length, "error:", e);
                    Close(NetworkErrorType.DECODE);
                    return;
                }
                network._logger.Debug("<<< Received:\t", response.header.tokenid, "\t\tsize:", response.payload.Length);
                Accept(response);
            }
        }

        void Accept(NetworkResponse response)
        {
            switch (response.header.status)
            {
                case GatewayStatus.GW_MAX_MESSAGE_LIMIT:
                    network._logger.Error(
                        ErrorCodes.MaxMessageSize, "--- GatewayStatus.GW_MAX_MESSAGE_LIMIT (Max Sent", network.Stats.MaxSend, ")");
                    Close(NetworkErrorType.GW_ERROR);
                    return;
                case GatewayStatus.GW_ERROR:
                    network._logger.Error(ErrorCodes.GatewayError, "--- GatewayStatus.GW_ERROR");
                    Close(NetworkErrorType.GW_ERROR);
                    return;
                case GatewayStatus.GW_WAIT_AND_RETRY:
                    network._logger.Debug("--- GatewayStatus.GW_WAIT_AND_RETRY, closing connection temporarily");
                    Close(NetworkErrorType.DISCONNECT);
                    return;
                case GatewayStatus.GW_REDIRECT:
                    Redirect(response.header);
                    return;
            }
            if (response.header.tokenid == ERROR_TOKEN)
            {
                network._logger.Error(ErrorCodes.ErrorTokenReceived, "--- ERROR");
                Close(NetworkErrorType.GW_ERROR);
                return;
            }
            _lastReceive = DateTime.UtcNow;
            // The server is well: the next failure begins anew.
            (_attempt, _redirects) = (1, 0);
            NetworkCall? answered;
            lock (network._gate) answered = network._currentCalls.Find(call => call.Token == response.header.tokenid);
            if (answered is null)
            {
                network.HandOver(() => Push(response));
                return;
            }
            if (answered.Status != NetworkCallStatus.Cancelled)
            {
                answered.Arrived();
                network.Stats.rttHistogram.Record(answered.RTT);
            }
            if (answered.HasListener) network.HandOver(() => answered.ProcessResponse(response));
            else answered.ProcessResponse(response);
            // Only now: who waits until nothing is under way finds the answer handed over.
            Forget(answered);
        }

        void Push(NetworkResponse response)
        {
            if (network.OnPushMessageReceived is { } push) push(response);
            else network._logger.Error(ErrorCodes.UnexpectedTokenReceived, "Could not find message with token id:",
                response.header.tokenid, ". No server push message handlers registered to service:", response.header.service);
        }

        /// <summary>
        /// The next attempt goes where the gateway says. On a plain line anybody could say it, and would get the player's ticket: there only
        /// the port may change.
        /// </summary>
        void Redirect(ServerClientMessageHeader header)
        {
            var endPoint = network._endPoint!;
            var isElsewhere = header.redirectHost.Length > 0 && !header.redirectHost.Equals(endPoint.host, StringComparison.OrdinalIgnoreCase);
            _connection.Close();
            if (isElsewhere && !endPoint.useSsl || ++_redirects > MaxRedirects)
            {
                network._logger.Warn("Not redirected to", header.redirectHost, header.redirectPort);
                Close(NetworkErrorType.DISCONNECT);
                return;
            }
            network._logger.Debug("--- GatewayStatus.GW_REDIRECT, updating host to:", header.redirectHost, header.redirectPort);
            if (isElsewhere) endPoint.host = header.redirectHost;
            if (header.redirectPort != 0) endPoint.port = header.redirectPort;
            endPoint.useSsl |= endPoint.port == 443;
            _isRedirected = true;
        }

        /// <summary>What was sent and not answered goes first on the next connection, in its old order.</summary>
        void ResetForRetry()
        {
            lock (network._gate)
            {
                Token.ThrowIfCancellationRequested();
                var again = network._currentCalls.FindAll(call => call.ResetStatus());
                network.Stats.Resends += again.Count;
                network._outbound.InsertRange(0, again);
                network._currentCalls.Clear();
            }
            var lastReceive = _lastReceive;
            Notify(listener => listener.OnNetworkCloseForRetry(lastReceive));
        }
    }
}
