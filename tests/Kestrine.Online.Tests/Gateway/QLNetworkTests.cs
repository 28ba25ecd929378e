/*
 * Tests QLNetwork over real connections to a TestGateway, whose Serve function decides for each
 * call whether to answer, stay silent, drop the connection or send rubbish. The constructor
 * creates a network with patient timeouts, and tests that need other settings dispose it and
 * create their own. Two recording listeners collect what is reported: notices hears about the
 * connection, answers about the calls. Because the network works in the background, tests wait
 * with Until for a condition and then compare the recorded texts, whose order matters.
 */
using System.Collections.Concurrent;
using Kestrine.Online.Gateway;

namespace Kestrine.Online.Tests.Gateway;

public sealed class QLNetworkTests : IDisposable
{
    sealed class RecordingListener : INetworkResponseListener, NetworkListener
    {
        /// <summary>
        /// The queue is concurrent because the network adds to it from its own threads while the
        /// test reads it.
        /// </summary>
        public readonly ConcurrentQueue<string> Heard = new();
        /// <summary>
        /// Runs inside the callback, after the answer has been recorded, so a test can call the
        /// network from there.
        /// </summary>
        public Action Answered = static () => { };

        void INetworkResponseListener.OnNetworkResponse(NetworkResponse response)
        {
            Heard.Enqueue($"answer {response.payload.Length}");
            Answered();
        }
        void INetworkResponseListener.OnCancelled(NetworkCallCancelledReason reason) => Heard.Enqueue($"{reason}");
        void NetworkListener.OnNetworkConnected() => Heard.Enqueue("connected");
        void NetworkListener.OnNetworkDisconnected() => Heard.Enqueue("disconnected");
        void NetworkListener.OnNetworkConnectedAfterRetry(DateTime lastReceiveUtcTime) => Heard.Enqueue("again");
        void NetworkListener.OnNetworkCloseForRetry(DateTime lastReceiveUtcTime) => Heard.Enqueue("retry");
        void NetworkListener.OnFatalError(NetworkErrorType errorType) => Heard.Enqueue($"fatal {errorType}");
    }

    readonly TestGateway gateway = new();
    readonly RecordingListener notices = new(), answers = new();
    /// <summary>
    /// Not readonly, since some tests replace the network. They must dispose the old one first, as
    /// Dispose covers only the current one.
    /// </summary>
    QLNetwork network;

    public QLNetworkTests() => network = Create(Patient());

    /// <summary>
    /// A configuration that limits the number of attempts, but not their time, since a busy machine may need long for each.
    /// </summary>
    static NetworkConfiguration Patient() => new()
    {
        maxAttempts = 12,
        retryMaxWaitTimeMsecs = 100,
        retryTimeoutMsecs = 600_000,
        responseTimeoutMsecs = 600_000,
        connectionTimeoutMsecs = 600_000,
    };

    /// <summary>Replaces the network by one whose first attempt to get an answer times out soon. Later attempts may take long.</summary>
    void ExpectQuickAnswer()
    {
        network.Dispose();
        // The first answer is due within 500 ms. With the multiplier of 1000, a later attempt
        // isn't cut short on a busy machine.
        var config = Patient();
        (config.responseTimeoutMsecs, config.slowMultiplier) = (500, 1000);
        network = Create(config);
    }

    /// <summary>
    /// Callbacks are run at once on the thread that raises them instead of being queued for a
    /// frame, so these tests need no engine.
    /// </summary>
    QLNetwork Create(NetworkConfiguration config) =>
        new(config, TimeSpan.FromMilliseconds(20), static action => action()) { NetworkListener = notices };

    public void Dispose()
    {
        // The network is stopped before the gateway, or it would take the closing gateway for a
        // lost connection and try to reconnect.
        network.Dispose();
        gateway.Dispose();
    }

    /// <summary>
    /// The gateway usually returns the payload, so a distinct length tells the answers apart: a
    /// call with three bytes is recorded as "answer 3".
    /// </summary>
    INetworkCall Send(string service = "s", string token = "", int length = 0) =>
        network.Send(new() { service = service, tokenid = token }, new byte[length], answers);

    /// <summary>
    /// Two minutes are only the limit for a failing test. The wait ends as soon as the condition
    /// holds.
    /// </summary>
    static void Until(Func<bool> condition) => Assert.True(SpinWait.SpinUntil(condition, TimeSpan.FromMinutes(2)));

    [Fact]
    public void Each_service_has_at_most_one_call_in_progress()
    {
        // Without a connection, a call isn't queued but cancelled before Send returns.
        Assert.Equal(NetworkCallStatus.Cancelled, Send().Status);
        Assert.Equal(["DisconnectedBeforeSent"], answers.Heard);
        answers.Heard.Clear();

        using var release = new SemaphoreSlim(0);
        gateway.Serve = async (header, payload, stream) =>
        {
            // Holding back the answer to b1 keeps service b occupied while c1 can still be sent.
            if (header.tokenid == "b1") await release.WaitAsync();
            await TestGateway.Answer(stream, header.tokenid, payload);
        };
        network.Connect(gateway.EndPoint);
        Assert.Throws<InvalidOperationException>(() => network.Connect(gateway.EndPoint));
        Send("a", "a1", 1);
        Until(() => answers.Heard.Count == 1);
        Send("b", "b1", 2);
        Send("b", "b2", 3);
        Send("c", "c1", 4);
        // The three sends are a1, b1 and c1. The queue also counts calls that wait for their
        // answer, so it holds b1, b2 and c1.
        Until(() => gateway.Seen.Count >= 2 && network.Stats.Sends == 3);
        Assert.Equal(3, network.NumberOfRequestsInQueue);
        release.Release();
        Assert.True(network.FlushCallsBlocking(TimeSpan.FromMinutes(2)));
        Until(() => answers.Heard.Count == 4);
        // c1 overtakes b2, which was queued earlier but had to wait for the answer to b1.
        Assert.Equal(["a1", "b1", "c1", "b2"], gateway.Seen);
        Assert.Equal(["answer 1", "answer 2", "answer 4", "answer 3"], answers.Heard);
        network.Disconnect();
        Assert.Equal(["connected", "disconnected"], notices.Heard);
        // After the disconnect nothing can be flushed, so the result is false.
        Assert.False(network.FlushCallsBlocking(TimeSpan.FromSeconds(1)));
    }

    [Fact]
    public void The_next_call_is_sent_as_soon_as_an_answer_arrives()
    {
        // By itself, this network checks for work only every ten minutes. So the test fails if an answer doesn't wake it.
        using QLNetwork quiet = new(new(), TimeSpan.FromMinutes(10), static action => action());
        quiet.Connect(gateway.EndPoint);
        // The calls share a service, so each has to wait for the answer to the one before it. A
        // single missed wake-up would exceed the two minutes of Until.
        for (var i = 0; i < 30; i++) quiet.Send(new() { service = "s" }, [], answers);
        // Even a call without a listener is marked as received.
        var last = quiet.Send(new() { service = "s" }, [], null);
        Until(() => last.Status == NetworkCallStatus.Received);
        Assert.Equal(30, answers.Heard.Count);
    }

    [Fact]
    public void Unanswered_calls_are_resent_with_the_same_token_after_a_reconnect()
    {
        var isFirst = true;
        gateway.Serve = (header, payload, stream) =>
        {
            if (!isFirst) return TestGateway.Answer(stream, header.tokenid, payload);
            // This is cleared before the connections are dropped, so the resent call is sure to
            // get an answer.
            isFirst = false;
            gateway.DropAll();
            return Task.CompletedTask;
        };
        network.Connect(gateway.EndPoint);
        var first = Send(length: 1);
        Send(length: 2);
        Until(() => answers.Heard.Count == 2);
        Assert.Equal(["answer 1", "answer 2"], answers.Heard);
        var seen = gateway.Seen.ToArray();
        // The gateway sees three calls: the first one twice with the same token, then the second.
        // The second was still waiting for its turn when the connection broke, so it doesn't count
        // as a resend.
        Assert.Equal((3, seen[0]), (seen.Length, seen[1]));
        Assert.Equal(NetworkCallStatus.Received, first.Status);
        Assert.Equal(["connected", "retry", "again"], notices.Heard);
        Assert.Equal(1, network.Stats.Resends);
    }

    [Fact]
    public void The_network_stops_and_its_calls_fail_if_the_server_can_no_longer_be_reached()
    {
        gateway.Serve = (_, _, _) =>
        {
            // The gateway closes while it handles the first call, so all reconnects fail until the
            // attempts are used up. Dispose closes it again after the test.
            gateway.Dispose();
            return Task.CompletedTask;
        };
        network.Connect(gateway.EndPoint);
        Send();
        Send();
        Until(() => notices.Heard.Contains("fatal DISCONNECT"));
        // Both calls get the same reason, even though the first had reached the gateway: it was
        // waiting to be sent again.
        Assert.Equal(["DisconnectedBeforeSent", "DisconnectedBeforeSent"], answers.Heard);
        Assert.False(network.Active);
        Assert.Equal(1, network.Stats.ConnectionFatalFailures);
    }

    [Fact]
    public void No_failure_is_reported_if_the_game_disconnects_while_the_connection_breaks()
    {
        network.Dispose();
        var config = Patient();
        // With a single attempt, the lost connection would normally lead to a failure notice right
        // away.
        config.maxAttempts = 1;
        network = Create(config);
        using var release = new SemaphoreSlim(0);
        gateway.Serve = async (header, payload, stream) =>
        {
            await release.WaitAsync();
            await TestGateway.Answer(stream, header.tokenid, payload);
            gateway.DropAll();
        };
        // The game disconnects from within the callback for the answer, just when the network has
        // to deal with the lost connection.
        answers.Answered = network.Disconnect;
        network.Connect(gateway.EndPoint);
        Send();
        Until(() => gateway.Seen.Count == 1);
        // The network is paused, so it reads the answer only after the connection has been lost.
        network.Pause();
        release.Release();
        Until(() => network.State == NetworkState.NotConnected);
        network.Resume();
        // The counter shows that the network has noticed the loss. The pause after it gives an
        // unwanted retry or fatal notice time to appear.
        Until(() => network.Stats.ConnectionFailures == 1);
        Thread.Sleep(100);
        Assert.Equal(["connected", "disconnected"], notices.Heard);
    }

    [Fact]
    public void A_disconnect_cancels_even_a_call_that_is_just_being_sent()
    {
        gateway.Serve = static (_, _, _) => Task.CompletedTask;
        // The gateway doesn't answer, so only the disconnect can end a call. Each round waits a
        // little longer before it, so that the disconnects hit different moments of sending.
        for (var i = 1; i <= 30; i++)
        {
            network.Connect(gateway.EndPoint);
            Until(() => network.State == NetworkState.Connected);
            // The call is so large that it is still being sent when the network disconnects.
            Send(length: 4 << 20);
            Thread.SpinWait(i * 500);
            network.Disconnect();
            // Each round adds one entry, so a call that was lost would keep the count below i.
            Until(() => answers.Heard.Count == i);
            Assert.Equal(0, network.NumberOfRequestsInQueue);
        }
    }

    [Fact]
    public void Simulated_time_stops_while_a_call_waits_for_its_answer_and_continues_after_a_disconnect()
    {
        gateway.Serve = static (_, _, _) => Task.CompletedTask;
        // The step is static, so it is reset in the finally block even if an assertion fails.
        // Otherwise later tests would run on simulated time.
        Time.Step = 1;
        try
        {
            network.Connect(gateway.EndPoint);
            Send();
            Until(() => gateway.Seen.Count == 1);
            // After this pause, the network's own background work has ended. Only the waiting call still keeps the time from advancing.
            Thread.Sleep(50);
            Assert.True(Background.IsBusy);
            network.Disconnect();
            Until(static () => !Background.IsBusy);
        }
        finally { Time.Step = null; }
    }

    [Fact]
    public void A_call_without_an_answer_times_out_and_is_resent()
    {
        ExpectQuickAnswer();
        // The first connection stays silent. After the timeout the network opens a second one, on
        // which the resent call is answered.
        gateway.Serve = (header, payload, stream) =>
            gateway.Connections == 1 ? Task.CompletedTask : TestGateway.Answer(stream, header.tokenid, payload);
        network.Connect(gateway.EndPoint);
        Send();
        Until(() => answers.Heard.Count == 1);
        Assert.Equal((1, 1), (network.Stats.SendTimeouts, network.Stats.Resends));
    }

    [Theory]
    [InlineData("FFFFFFFF")]
    [InlineData("7FFFFFFF")]
    [InlineData("0000000400000009")]
    [InlineData("000000060000000222FF")]
    [InlineData("0000000A00000002380101020304")]
    [InlineData("0000000901")]
    public void The_network_reconnects_after_an_unreadable_answer(string rubbish)
    {
        // The last row announces nine bytes but delivers one, so the network can only wait for the
        // rest. The short timeout ends that wait.
        ExpectQuickAnswer();
        // The first connection sends the rubbish, and the second a compressed answer. The recorded
        // length of 3 shows that the listener receives the unpacked payload.
        gateway.Serve = (header, payload, stream) => gateway.Connections == 1
            ? stream.WriteAsync(Convert.FromHexString(rubbish)).AsTask()
            : TestGateway.Answer(stream, header.tokenid, Frames.Compress([1, 2, 3]), answer => answer.compressed = true);
        network.Connect(gateway.EndPoint);
        Send();
        Until(() => answers.Heard.Count == 1);
        Assert.Equal(["answer 3"], answers.Heard);
        Assert.Equal(2, gateway.Connections);
    }

    [Fact]
    public void A_redirect_over_an_unencrypted_connection_may_only_change_the_port()
    {
        using var other = new TestGateway();
        gateway.Serve = (header, payload, stream) => TestGateway.Answer(stream, "", [], answer =>
        {
            answer.status = GatewayStatus.GW_REDIRECT;
            answer.redirectPort = other.EndPoint.port;
            if (gateway.Seen.Count == 1) answer.redirectHost = "localhost";
        });
        network.Connect(gateway.EndPoint);
        Send();
        Until(() => answers.Heard.Count == 1);
        Assert.Equal((2, 1), (gateway.Seen.Count, other.Seen.Count));
        Assert.Equal(("127.0.0.1", other.EndPoint.port), (network.EndPoint!.host, network.EndPoint.port));
    }

    [Fact]
    public void A_redirect_loop_is_abandoned()
    {
        // The redirect names no new target, so the call comes back to the same gateway again and
        // again until the network gives up. The call's listener hears of it once.
        gateway.Serve = (_, _, stream) => TestGateway.Answer(stream, "", [], answer => answer.status = GatewayStatus.GW_REDIRECT);
        network.Connect(gateway.EndPoint);
        Send();
        Until(() => notices.Heard.Contains("fatal DISCONNECT"));
        Assert.Single(answers.Heard);
    }

    [Fact]
    public void The_network_does_not_reconnect_after_the_gateway_refused_a_call()
    {
        gateway.Serve = (header, _, stream) =>
            TestGateway.Answer(stream, header.tokenid, [], answer => answer.status = GatewayStatus.GW_ERROR);
        network.Connect(gateway.EndPoint);
        Send();
        Until(() => notices.Heard.Contains("fatal GW_ERROR"));
        // There is no "retry" between these notices, and the network disconnects before it reports
        // the error.
        Assert.Equal(["connected", "disconnected", "fatal GW_ERROR"], notices.Heard);
        // The reason differs from that of an unsent call, because the gateway had already received
        // this one.
        Assert.Equal(["DisconnectedBeforeReceivedReply"], answers.Heard);
        Assert.Equal(1, gateway.Connections);
    }

    [Fact]
    public void A_call_receives_only_its_first_answer_and_none_after_being_cancelled()
    {
        // Answers that no longer belong to a waiting call are reported as pushes, which makes the
        // surplus ones visible.
        var pushes = new ConcurrentQueue<string>();
        network.OnPushMessageReceived += response => pushes.Enqueue(response.header.tokenid);
        using var release = new SemaphoreSlim(0);
        gateway.Serve = async (header, payload, stream) =>
        {
            await release.WaitAsync();
            await TestGateway.Answer(stream, header.tokenid, payload);
            await TestGateway.Answer(stream, header.tokenid, payload);
        };
        network.Connect(gateway.EndPoint);
        var cancelled = Send(token: "one");
        Until(() => gateway.Seen.Count == 1);
        cancelled.Cancel();
        // The second cancellation has no effect, as answers records just one.
        cancelled.Cancel();
        // One release for each of the two calls. Both are answered twice.
        release.Release(2);
        Send(token: "two");
        Until(() => pushes.Count == 2);
        Assert.Equal(["ApplicationRequestedCancellation", "answer 0"], answers.Heard);
        // The cancelled call's first answer is dropped silently and its second becomes a push. For
        // the other call, the first answer goes to the listener and the second becomes a push.
        Assert.Equal(["one", "two"], pushes);
    }

    [Fact]
    public void A_paused_network_disconnects_and_sends_nothing()
    {
        network.Dispose();
        var config = Patient();
        (config.disconnectOnPause, config.keepAliveTimerMsecs) = (true, 50);
        using var pausing = Create(config);
        pausing.Connect(gateway.EndPoint);
        // No call has been sent yet, so these sends and the measured round trips come from the
        // keep-alive messages, one every 50 ms.
        Until(() => pausing.Stats.rttHistogram.Buckets.Length > 0 && pausing.Stats.Sends > 2);
        pausing.Pause();
        // Unlike a call without a connection, this one isn't cancelled but stays queued until
        // Resume.
        pausing.Send(new() { service = "s" }, [], answers);
        Until(() => pausing.State == NetworkState.NotConnected);
        // Leaves time for a wrongly sent call to arrive. Seen stays empty, so it doesn't record
        // the keep-alive messages either.
        Thread.Sleep(100);
        Assert.Empty(gateway.Seen);
        pausing.Resume();
        Until(() => answers.Heard.Count == 1);
        // The pause is reported like a lost connection that is restored, not as a disconnect.
        Assert.Equal(["connected", "retry", "again"], notices.Heard);
    }
}
