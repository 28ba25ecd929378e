namespace Kestrine.Online.Gateway;

public sealed partial class QLNetwork
{
    const string ERROR_TOKEN = "ERROR", PING = "ping";
    /// <summary>The maximum number of redirects in a row. Further ones count as a failure, since they may form a circle.</summary>
    const int MaxRedirects = 10;

    readonly SemaphoreSlim tick = new(0);

    /// <summary>Makes the loop check for work at once.</summary>
    void Tick()
    {
        if (tick.CurrentCount == 0) tick.Release();
    }

    /// <summary>Keeps the client connected until it stops: sends and receives, detects timeouts, and reconnects.</summary>
    sealed class Loop(QLNetwork network, CancellationTokenSource run)
    {
        readonly NetworkConfiguration config = network.config;
        NetworkErrorType error;
        NetworkConnection connection = null!;
        Task writing = Task.CompletedTask;
        DateTime lastSend, lastReceive;
        int attempt = 1, redirects;
        bool isAnnounced, isReconnect, isRedirected;

        CancellationToken Token => run.Token;

        public void BeginConnection()
        {
            lock (network.gate)
            {
                Token.ThrowIfCancellationRequested();
                var endPoint = network.endPoint!;
                connection = new(endPoint.host, endPoint.port, endPoint.useSsl, network.Tick, network.logger, config.soReadTimeout,
                    config.soWriteTimeout);
                network.connection = connection;
            }
            error = NetworkErrorType.DISCONNECT;
            isRedirected = false;
            isReconnect = isAnnounced;
            lastSend = DateTime.UtcNow;
            network.Stats.ConnectionAttempts++;
            _ = connection.Run();
        }

        public async Task Run()
        {
            try
            {
                for (var retryEnd = DateTime.MinValue; ; attempt++)
                {
                    await WatchConnection();
                    lock (network.gate) network.CountWait();

                    // Only the first line of the message is logged: the stack trace below would be repeated with each retry.
                    network.logger.Info("Disconnected:", connection.ErrorMessage?.Split('\n')[0] ?? error.ToString());
                    network.Stats.ConnectionFailures++;
                    await WaitWhilePaused();

                    var now = DateTime.UtcNow;
                    if (attempt == 1) retryEnd = now + config.retryTimeout;
                    var delay = network.backoffStrategy.DelayBeforeNextRetry(lastSend, attempt, now);
                    var hasTime = now + delay < retryEnd && (config.maxAttempts == 0 || attempt < config.maxAttempts)
                        || now.Ticks < Volatile.Read(ref network.triesUntil);
                    if (error == NetworkErrorType.GW_ERROR || connection.IsUntrusted || !hasTime && !isRedirected) break;

                    if (delay > TimeSpan.Zero)
                    {
                        network.logger.Debug("Retry in", (int)delay.TotalMilliseconds);
                        await Task.Delay(delay, Token);
                    }
                    ResetForRetry();
                    BeginConnection();
                }
            }
            catch (OperationCanceledException) when (Token.IsCancellationRequested)
            {
                network.logger.Debug("Stopped Gracefully");
                return;
            }
            catch (Exception e)
            {
                error = NetworkErrorType.UNKNOWN;
                network.logger.Error(ErrorCodes.UnhandledException, "Exception in loop", e.Message, "\n", e.StackTrace);
            }

            network.logger.Debug("Stopped:", connection.ErrorMessage);
            // If the game disconnects while a connection breaks, it must not be told of a failure: it would connect again.
            if (!network.Stop(run)) return;
            network.Stats.ConnectionFatalFailures++;
            Notify(listener => listener.OnFatalError(error));
        }

        /// <summary>Sends and receives until the connection has ended.</summary>
        async Task WatchConnection()
        {
            while (connection.State != NetworkState.NotConnected)
            {
                await WaitWhilePaused();
                CheckDeadlines();
                if (connection.State == NetworkState.Connected)
                {
                    Announce();
                    // Answers are received first, since each one allows the next call to its service. If calls were sent first,
                    // the next one would wait until the loop wakes again.
                    Receive();
                    KeepAlive();
                    Send();
                }

                lock (network.gate) network.CountWait();
                await network.tick.WaitAsync(network.tickDelay, Token);
            }

            // If the server closed the connection, the messages that came before are still handled. After any other error, they are
            // ignored.
            if (error == NetworkErrorType.DISCONNECT && !isRedirected) Receive();
        }

        async Task WaitWhilePaused()
        {
            while (network.resumed is { } resumed) await resumed.Task.WaitAsync(Token);
        }

        void CheckDeadlines()
        {
            var now = DateTime.UtcNow;
            var elapsed = now - connection.LastActivity;
            NetworkCall? oldest;
            lock (network.gate) oldest = network.currentCalls.FirstOrDefault();

            if (elapsed + config.timeTravelTolerance < TimeSpan.Zero)
            {
                network.logger.Debug("!!! Time gone backward!", elapsed.TotalMilliseconds, "ms. Restarting to avoid confusion.");
                Close(NetworkErrorType.CLOCK_ERROR);
            }
            else if (connection.State == NetworkState.Connecting && elapsed > network.timeoutStrategy.ConnectionTimeout(attempt))
            {
                network.logger.Debug("!!! Waited too long (", elapsed.TotalMilliseconds, "ms) for connection to be established.");
                Close(NetworkErrorType.TIMEOUT);
            }
            else if (oldest is not null && oldest.ExpiryTime < now)
            {
                network.logger.Debug("!!! Waited too long (", elapsed.TotalMilliseconds, "ms) for response.");
                // If a cancelled call gets no answer, perhaps only its service hangs. So this timeout doesn't add to earlier failures.
                if (oldest.Status == NetworkCallStatus.Cancelled) attempt = 1;
                Close(NetworkErrorType.TIMEOUT);
                network.Stats.SendTimeouts++;
            }
        }

        void Close(NetworkErrorType error)
        {
            this.error = error;
            connection.Close();
        }

        void Announce()
        {
            if (isAnnounced && !isReconnect) return;
            network.Stats.ConnectionSuccess++;
            var lastReceive = this.lastReceive;
            if (isAnnounced) Notify(listener => listener.OnNetworkConnectedAfterRetry(lastReceive));
            else Notify(static listener => listener.OnNetworkConnected());
            isAnnounced = true;
            isReconnect = false;
        }

        void Notify(Action<NetworkListener> notice) => network.HandOver(() =>
        {
            if (network.NetworkListener is { } listener) notice(listener);
        });

        /// <summary>Pings the server when idle, since a broken connection isn't noticed until something is sent.</summary>
        void KeepAlive()
        {
            if (config.keepAliveTimer <= TimeSpan.Zero || DateTime.UtcNow - lastSend <= config.keepAliveTimer) return;
            lock (network.gate)
                if (network.outbound.Count + network.currentCalls.Count == 0)
                    network.outbound.Add(network.CreateCall(new() { service = PING, tokenid = PING }, [], null, null));
        }

        /// <summary>Sends the queued calls one by one. If writing one takes longer, the loop wakes afterwards and sends the next.</summary>
        void Send()
        {
            while (writing.IsCompleted && TakeSendable() is { } call)
            {
                lastSend = DateTime.UtcNow;
                if (lastSend > call.RetryExpiryTime)
                {
                    network.logger.Debug("Call has expired before send:", call.Token);
                    Forget(call);
                    network.HandOver(() => call.Cancel(NetworkCallCancelledReason.DisconnectedBeforeSent));
                    continue;
                }
                if (call.PrepareToSend(network.timeoutStrategy.ResponseTimeout(attempt), config.useCompression) is not { } frame)
                {
                    Forget(call);
                    continue;
                }

                network.logger.Debug(">>> Send:\t\t", call.Token, "@", call.Service, "\t\tsize:", frame.Length);
                network.OnSend?.Invoke(frame);
                var stats = network.Stats;
                stats.MaxSend = Math.Max(stats.MaxSend, frame.Length);
                stats.SentBytes += frame.Length;
                stats.Sends++;

                writing = connection.Send(frame);
                if (!writing.IsCompleted) writing.ContinueWith(
                    static (_, network) => ((QLNetwork)network!).Tick(), network, TaskScheduler.Default);
            }
        }

        /// <summary>
        /// Returns the first queued call whose service is free, or null. The call is moved to the calls under way at once: if it were in
        /// neither list for a moment, a stop wouldn't cancel it, and its listener would wait for ever.
        /// </summary>
        NetworkCall? TakeSendable()
        {
            lock (network.gate)
            {
                // After a stop, the waiting calls may already belong to the next connection.
                Token.ThrowIfCancellationRequested();

                var waiting = network.outbound;
                var underWay = network.currentCalls;
                for (var i = 0; i < waiting.Count; i++)
                {
                    var call = waiting[i];
                    var isFree = config.disableParallelServiceExecution
                        ? underWay.Count == 0 : !underWay.Exists(other => other.Service == call.Service);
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
            lock (network.gate) network.currentCalls.Remove(call);
        }

        void Receive()
        {
            while (error == NetworkErrorType.DISCONNECT && !isRedirected && connection.PopReceivedMessage() is { } body)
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
                    network.logger.Debug("--- Decode message failed. length:", body.Length, "error:", e);
                    Close(NetworkErrorType.DECODE);
                    return;
                }

                network.logger.Debug("<<< Received:\t", response.header.tokenid, "\t\tsize:", response.payload.Length);
                Accept(response);
            }
        }

        void Accept(NetworkResponse response)
        {
            switch (response.header.status)
            {
                case GatewayStatus.GW_MAX_MESSAGE_LIMIT:
                    network.logger.Error(
                        ErrorCodes.MaxMessageSize, "--- GatewayStatus.GW_MAX_MESSAGE_LIMIT (Max Sent", network.Stats.MaxSend, ")");
                    Close(NetworkErrorType.GW_ERROR);
                    return;
                case GatewayStatus.GW_ERROR:
                    network.logger.Error(ErrorCodes.GatewayError, "--- GatewayStatus.GW_ERROR");
                    Close(NetworkErrorType.GW_ERROR);
                    return;
                case GatewayStatus.GW_WAIT_AND_RETRY:
                    network.logger.Debug("--- GatewayStatus.GW_WAIT_AND_RETRY, closing connection temporarily");
                    Close(NetworkErrorType.DISCONNECT);
                    return;
                case GatewayStatus.GW_REDIRECT:
                    Redirect(response.header);
                    return;
            }

            if (response.header.tokenid == ERROR_TOKEN)
            {
                network.logger.Error(ErrorCodes.ErrorTokenReceived, "--- ERROR");
                Close(NetworkErrorType.GW_ERROR);
                return;
            }

            lastReceive = DateTime.UtcNow;
            // The server works, so the next failure counts as the first one again.
            attempt = 1;
            redirects = 0;

            NetworkCall? answered;
            lock (network.gate) answered = network.currentCalls.Find(call => call.Token == response.header.tokenid);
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
            // Removed last: FlushCallsBlocking returns when no call is left, and by then, the listeners' callbacks must be queued.
            Forget(answered);
        }

        void Push(NetworkResponse response)
        {
            if (network.OnPushMessageReceived is { } push) push(response);
            else network.logger.Error(ErrorCodes.UnexpectedTokenReceived, "Could not find message with token id:",
                response.header.tokenid, ". No server push message handlers registered to service:", response.header.service);
        }

        /// <summary>
        /// Makes the next attempt connect to the address that the gateway names. Without TLS, only the port may change: otherwise, anybody
        /// could forge a redirect to another host, and get the player's ticket there.
        /// </summary>
        void Redirect(ServerClientMessageHeader header)
        {
            var endPoint = network.endPoint!;
            var isElsewhere = header.redirectHost.Length > 0
                && !header.redirectHost.Equals(endPoint.host, StringComparison.OrdinalIgnoreCase);
            connection.Close();
            if (isElsewhere && !endPoint.useSsl || ++redirects > MaxRedirects)
            {
                network.logger.Warn("Not redirected to", header.redirectHost, header.redirectPort);
                Close(NetworkErrorType.DISCONNECT);
                return;
            }

            network.logger.Debug("--- GatewayStatus.GW_REDIRECT, updating host to:", header.redirectHost, header.redirectPort);
            if (isElsewhere) endPoint.host = header.redirectHost;
            if (header.redirectPort != 0) endPoint.port = header.redirectPort;
            endPoint.useSsl |= endPoint.port == 443;
            isRedirected = true;
        }

        /// <summary>Puts calls without an answer back to the start of the queue, in their old order, for the next connection.</summary>
        void ResetForRetry()
        {
            lock (network.gate)
            {
                Token.ThrowIfCancellationRequested();
                var again = network.currentCalls.FindAll(call => call.ResetStatus());
                network.Stats.Resends += again.Count;
                network.outbound.InsertRange(0, again);
                network.currentCalls.Clear();
            }
            var lastReceive = this.lastReceive;
            Notify(listener => listener.OnNetworkCloseForRetry(lastReceive));
        }
    }
}
