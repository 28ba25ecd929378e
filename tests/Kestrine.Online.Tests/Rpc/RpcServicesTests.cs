using System.Globalization;
using Kestrine.Model.Notifications.Service;
using Kestrine.Online.Gateway;
using Kestrine.Online.Notifications;
using Kestrine.Online.Rpc;
using Kestrine.Online.Tests.Gateway;
using Quillon.Base;
using Quillon.Base.Logging;
using Quillon.Hosting.Routines;
using Response = Kestrine.Model.Rpc.Response;

namespace Kestrine.Online.Tests.Rpc;

/// <summary>Tests the example service with a gateway on this machine, in an engine whose time is stepped.</summary>
public sealed class RpcServicesTests : EngineTest, IMaintenanceListener, IAuthenticator
{
    readonly TestGateway gateway = new();
    readonly ExampleLegacyService service = new();
    readonly List<string> heard = [];
    readonly List<BatchRequest> batches = [];
    readonly HashSet<string> tokens = [];
    readonly RpcServices services;
    Func<BatchRequest, BatchResponse> answer;
    GatewayStatus status = GatewayStatus.GW_OK;
    TimeSpan ticketLife = TimeSpan.FromHours(1);
    int signIns, renewals;

    public RpcServicesTests()
    {
        answer = AnswerAll;
        gateway.Serve = (header, payload, stream) =>
        {
            var batch = ProtoItem.FromBytes<BatchRequest>(payload);
            // On a busy machine, a call may time out and be sent again. It is recorded only once.
            lock (batches) if (tokens.Add(header.tokenid)) batches.Add(batch);
            return TestGateway.Answer(stream, header.tokenid, answer(batch).ToBytes(), reply => reply.status = status);
        };
        services = RpcServices.Create("1.2", new() { NetConfig = new() { retryTimeoutMsecs = 500 } }, this, null, LogLevel.Warn);
        services.Authenticator = this;
        services.Register(service);
        services.OnOnline += () => heard.Add("online");
        services.OnOffline += () => heard.Add("offline");
        services.OnError += error => heard.Add($"error {error.ErrorCode}");
    }

    public override void Dispose()
    {
        services.Object.Destroy();
        base.Dispose();
        gateway.Dispose();
        ServerTime.Instance = new BasicServerTime();
    }

    void IMaintenanceListener.OnSystemInMaintenance() => heard.Add("maintenance");
    void IMaintenanceListener.OnSystemOutOfMaintenance() => heard.Add("maintenance over");
    void IMaintenanceListener.OnForceUpgrade(VersionInfoTO? info) => heard.Add("upgrade");
    void IMaintenanceListener.OnOptionalUpgrade(VersionInfoTO? info) => heard.Add("new version");
    bool IMaintenanceListener.IgnoreMaintenance => false;

    async Task<AuthResult> IAuthenticator.AuthenticateAsync(IAuthConfig? config, Action<AuthTicket?> applyAuth, CancellationToken token)
    {
        signIns++;
        while (!services.IsMocked && services.NumberOfRequestsInQueue == 0 && gateway.Connections == 0) await Task.Yield();
        // A real login sends requests itself, too.
        if (!services.IsMocked) Assert.True(await Ask("login"));
        return AuthResult.SuccessResult(new()
        {
            Ticket = $"sesame {signIns}", Clide = "me", ExpiryTime = (DateTimeOffset.UtcNow + ticketLife).ToUnixTimeMilliseconds(),
        });
    }

    Task<IAuthenticator.RefreshTicketResult> IAuthenticator.RefreshTicketAsync(string ticket, CancellationToken token)
    {
        renewals++;
        return Task.FromResult(new IAuthenticator.RefreshTicketResult("renewed", DateTimeOffset.UtcNow.AddHours(2)));
    }

    async Task<bool> Ask(string input)
    {
        var command = new ExampleGetCommand(input);
        await service.ExecuteTask(command).ToTask(services);
        return command.WasSuccess && command.output == input;
    }

    static BatchResponse AnswerAll(BatchRequest batch) => new()
    {
        id = batch.id,
        responses = [.. batch.requests.Select(request => new Response
        {
            id = request.id,
            body = new ExampleGetResp { outputs = ProtoItem.FromBytes<ExampleGetReq>(request.body!).input }.ToBytes(),
        })],
    };

    void Connect(EndPointConfig? endPoint = null)
    {
        var connecting = services.ConnectAsync(new(endPoint ?? gateway.EndPoint), default);
        FramesUntil(() => connecting.IsCompleted);
        connecting.GetAwaiter().GetResult();
        Assert.Equal(["online"], heard);
        heard.Clear();
        batches.Clear();
    }

    [Fact]
    public void Queued_reports_are_sent_together_with_the_next_request()
    {
        Connect();
        var ends = 0;
        for (var i = 0; i < 10; i++) service.Queue(new ExampleAuditCommand($"{i}") { OnSuccess = () => ends++ });
        Frames(200);
        Assert.Empty(batches);
        var question = new ExampleGetCommand("why");
        service.ExecuteCoroutine(question);
        Assert.Throws<InvalidOperationException>(() => { for (var i = 0; i < 2; i++) { Frames(); service.Execute(question); } });
        FramesUntil(() => question.output == "why");
        Assert.Equal((10, 11, "sesame 1", "1.2"),
            (ends, batches[0].requests.Length, batches[0].authenticationTicket, batches[0].clientVersion));
        // When the eleventh report is queued, all are sent immediately. A single report is sent after some seconds.
        for (var i = 0; i < 11; i++) service.Queue(new ExampleAuditCommand($"{i}"));
        FramesUntil(() => batches.Count == 2 && !service.Sending);
        service.Queue(new ExampleAuditCommand("late"));
        Frames(310);
        FramesUntil(() => batches.Count == 3);
    }

    [Fact]
    public void Every_command_ends_with_an_answer_or_an_error()
    {
        Connect();
        var ends = new List<string>();
        answer = batch =>
        {
            var all = AnswerAll(batch);
            if (batch.requests.Length == 3)
                all.responses = [all.responses[0], new() { id = batch.requests[1].id, error = new() { code = 7 } }];
            if (batch.requests.Length == 2) all.responses = [all.responses[0]];
            return all;
        };
        Send(3);
        Assert.Equal([-3, 7, -1], Codes());
        Send(2);
        Assert.Equal([0, -1], Codes());
        status = GatewayStatus.GW_SERVICE_FAILED;
        Send(1);
        Assert.Equal([-4], Codes());
        status = GatewayStatus.GW_UNDER_MAINTENANCE;
        Send(1);
        Assert.True(commands[0].isOffline);
        status = GatewayStatus.GW_OK;
        Send(1);
        Assert.Equal([0], Codes());
        Assert.Equal(["maintenance", "maintenance over"], heard);
        // A command that throws while its request is built doesn't affect later ones.
        Assert.Throws<DivideByZeroException>(() => service.Queue(new Raising()));
        Send(1);
        Assert.Equal([0], Codes());
    }

    sealed class Raising : AbstractAuditCommand<ExampleGetReq>
    {
        public override int RpcTypeCode => 1;
        protected override void PopulateRequest(ExampleGetReq request) => throw new DivideByZeroException();
    }

    ExampleGetCommand[] commands = [];

    void Send(int count)
    {
        commands = [.. Enumerable.Range(0, count).Select(i => new ExampleGetCommand($"{i}"))];
        foreach (var command in commands) service.Execute(command);
        FramesUntil(() => !service.Sending);
    }

    int[] Codes() => [.. commands.Select(command => command.Error?.code ?? 0)];

    [Theory]
    [InlineData("batch header", -1, -1, -1)]
    [InlineData("header", -1, 0, 0)]
    public void Commands_whose_answer_cannot_be_read_end_with_an_error(string what, params int[] codes)
    {
        Connect();
        answer = batch =>
        {
            var all = AnswerAll(batch);
            if (what == "header") all.responses[0].header = [0xFF];
            else all.batchHeader = [0xFF];
            return all;
        };
        Send(3);
        Assert.Equal(codes, Codes());
        answer = AnswerAll;
        Send(1);
        Assert.Equal("0", commands[0].output);
    }

    [Fact]
    public void An_exception_in_the_callback_of_a_command_does_not_affect_other_commands()
    {
        Connect();
        commands = [.. Enumerable.Range(0, 3).Select(i => new ExampleGetCommand($"{i}"))];
        commands[0].OnSuccess = static () => throw new DivideByZeroException();
        foreach (var command in commands) service.Execute(command);
        FramesUntil(() => !service.Sending);
        Assert.Equal(["0", "1", "2"], commands.Select(static command => command.output));
        // The exception is logged, which makes the game begin a new session.
        Assert.Contains(nameof(DivideByZeroException), Assert.Single(TakeErrors()).Message);
    }

    [Fact]
    public void The_client_keeps_reconnecting_while_a_song_is_played()
    {
        Connect();
        var isPlaying = true;
        services.MustGoOn = () => isPlaying;
        services.Config.NetConfig!.retryTimeoutMsecs = 2000;
        gateway.Dispose();
        var question = new ExampleGetCommand("played");
        service.Execute(question);
        for (var end = DateTime.UtcNow.AddSeconds(5); DateTime.UtcNow < end; Thread.Sleep(1)) Frames();
        Assert.Empty(heard);
        Assert.True(question.IsExecuting);
        isPlaying = false;
        FramesUntil(() => heard.Count > 0);
        Assert.Equal(["offline"], heard);
        Assert.True(question.isOffline);
    }

    [Fact]
    public void An_unexpected_error_ends_all_calls()
    {
        Connect();
        answer = batch => new() { id = batch.id, responses = [new() { id = batch.requests[0].id, error = new() { code = 42 } }] };
        var report = new ExampleAuditCommand("waits");
        service.Execute(new ExampleGetCommand("") { PassErrorToBaseClass = true });
        Frames();
        service.Queue(report);
        FramesUntil(() => heard.Count == 2);
        Assert.Equal(["error 42", "offline"], heard);
        Assert.True(report.isOffline);
        // The next connect would throw an exception if the client hadn't stopped.
        heard.Clear();
        answer = AnswerAll;
        Connect();
    }

    [Fact]
    public void A_ticket_is_renewed_in_the_background_before_it_expires()
    {
        ticketLife = TimeSpan.FromMinutes(10);
        Connect();
        Send(1);
        FramesUntil(() => renewals == 1);
        Send(1);
        Assert.Equal((1, "renewed"), (renewals, batches[^1].authenticationTicket));
    }

    [Fact]
    public void A_server_that_cannot_be_reached_is_reported_as_offline()
    {
        ProbeResult? probed = null;
        services.Config.connectionProbeUrl = $"http://{gateway.EndPoint}/";
        services.OnConnectionFailedProbeResult = result => probed = result;
        Connect();
        var question = new ExampleGetCommand("");
        service.Execute(question);
        gateway.Dispose();
        FramesUntil(() => heard.Count > 0 && question.isOffline && probed != null);
        Assert.Equal(["offline"], heard);
        Assert.Equal(ProbeStatus.Offline, probed!.Value.Status);
    }

    [Fact]
    public void A_batch_includes_a_command_that_was_queued_just_before_sending()
    {
        Connect();
        service.PreFlush = () =>
        {
            service.PreFlush = null;
            service.Queue(new ExampleAuditCommand("last"));
        };
        service.Queue(new ExampleAuditCommand("first"));
        Frames(310);
        FramesUntil(() => batches.Count > 0);
        Assert.Equal(2, batches[0].requests.Length);
    }

    [Fact]
    public void A_queued_report_is_sent_even_if_a_command_fails_shortly_before_or_afterwards()
    {
        Connect();
        answer = batch => new() { id = batch.id, responses = [new() { id = batch.requests[0].id, error = new() { code = 42 } }] };
        service.Execute(new ExampleGetCommand("")
        {
            OnError = () =>
            {
                answer = AnswerAll;
                service.Queue(new ExampleAuditCommand("failed"));
            },
        });
        // The failing command has been sent, and the report from its callback is queued.
        FramesUntil(() => batches.Count == 1 && service.NumRequestsQueued == 1);
        Frames(310);
        Assert.Equal(0, service.NumRequestsQueued);

        // A report that is queued before the failure arrives is sent, too.
        FramesUntil(() => !service.Sending);
        answer = batch => new() { id = batch.id, error = new() { code = 42 } };
        service.Execute(new ExampleGetCommand(""));
        Frames();
        service.Queue(new ExampleAuditCommand("meanwhile"));
        FramesUntil(() => service.NumRequestsPending == 1);
        answer = AnswerAll;
        Frames(310);
        FramesUntil(() => !service.Sending);
    }

    [Fact]
    public void A_cancelled_command_does_not_make_later_commands_expire()
    {
        Connect();
        services.Config.ExpiryTime = TimeSpan.FromMinutes(-1);
        service.Queue(new ExampleAuditCommand("given up"));
        service.CancelCalls();
        services.Config.ExpiryTime = TimeSpan.FromMinutes(1);
        Send(1);
        Assert.Equal("0", commands[0].output);
    }

    [Fact]
    public void Commands_return_mocked_answers_without_a_server()
    {
        Connect(EndPointConfig.Mock);
        var question = new ExampleGetCommand("");
        service.ExecuteCoroutine(question);
        Assert.Equal(("mocked", true), (question.output, question.WasSuccess));
        Assert.Equal(0, gateway.Connections);
    }

    [Fact]
    public void A_desktop_does_not_identify_itself_as_a_phone()
    {
        NotificationService notifications = new();
        services.Register(notifications);
        Connect();
        notifications.Queue(new RegisterPlatformTokenCommand("token"));
        FramesUntil(() => batches.Count > 0);
        Assert.Equal(PlatformMessageType.NA, ProtoItem.FromBytes<RegisterPlatformToken>(batches[0].requests[0].body!).messageType);
        Assert.Equal(Model.App.Platform.NA, services.HeaderHandler.CreateClientServerHeader().platform);
    }

    [Fact]
    public void Logged_messages_contain_no_credentials()
    {
        var text = NetworkLog.Format(new BatchRequest { authenticationTicket = "a\"b", clientVersion = "ticket" });
        Assert.Contains("\"authenticationTicket\":\"…\"", text);
        Assert.DoesNotContain("a\\\"b", text);
        Assert.Contains("\"clientVersion\":\"ticket\"", text);
        Assert.Contains("\"tokenId\":\"rpc-1\"", NetworkLog.Format(new RpcError { tokenId = "rpc-1" }));
    }

    [Fact]
    public void The_command_log_has_the_same_format_in_every_culture()
    {
        var own = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("fi-FI");
        try { Assert.Matches(@"^\[\d\d:\d\d:\d\d\.\d{3}\] Req=\{\} $", new RpcCommandLog().ToString()); }
        finally { CultureInfo.CurrentCulture = own; }
    }
}
