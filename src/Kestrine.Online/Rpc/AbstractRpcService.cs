using System.Collections;
using Kestrine.Online.Gateway;
using Response = Kestrine.Model.Rpc.Response;

namespace Kestrine.Online.Rpc;

/// <summary>
/// The client of a service: collects the requests of commands, sends them in batches, and passes each command its answer. Every command
/// ends with an answer, an error or a cancellation. The type parameters are the service's four headers. For the main thread only.
/// </summary>
public abstract class AbstractRpcService<BatchReqHeader, BatchRespHeader, ReqHeader, RespHeader> : IRpcService
    where BatchReqHeader : ProtoItem, new() where BatchRespHeader : ProtoItem
    where ReqHeader : ProtoItem, new() where RespHeader : ProtoItem
{
    const float DefaultValue_FlushAuditDelaySeconds = 5;
    const int DefaultValue_FlushAuditsAtCount = 10;
    const int MissingResponse = -1, BatchHasFailures = -3, ServiceFailed = -4;

    /// <summary>The commands whose requests aren't built yet. While a request is built, its command may queue others.</summary>
    readonly Queue<IAuditCommand> cmdQueue = new();
    readonly List<Request> requestsQueue = [];
    /// <summary>The commands that haven't ended yet, by the ids of their requests.</summary>
    readonly Dictionary<int, INetworkCommand> reqIdToCommand = [];
    readonly Dictionary<int, List<int>> batchToReqIds = [];
    /// <summary>The time until which the queued requests may be sent. It is set when the first of them is queued.</summary>
    DateTime batchExpiryTimeout;
    int rpcSequenceId;
    bool processingCmd;
    /// <summary>Seconds until the queued requests are sent; 0 if no countdown is running.</summary>
    float timeToFlush;
    /// <summary>Frames until the queued requests are sent; -1 if no countdown is running.</summary>
    int framesUntilFlush = -1;

    /// <summary>How long queued requests wait to be sent together. A value that is set here overrides the configuration's.</summary>
    public float FlushAuditDelaySeconds { get; set; }
    /// <summary>If more requests than this are queued, they are sent immediately.</summary>
    public float FlushAuditsAtCount { get; set; }
    public int NumRequestsQueued => requestsQueue.Count;
    public int NumRequestsPending => reqIdToCommand.Count;
    public bool Sending => NumRequestsPending > 0;
    /// <summary>Called before the queued requests are sent: the last chance to add commands to the batch.</summary>
    public Action? PreFlush { get; set; }
    public event Action<NetworkResponse>? OnPushMessageReceived;

    public abstract string ServiceName { get; }
    public abstract Type RpcEnumType { get; }

    public RpcServices Parent
    {
        get;
        set
        {
            field = value;
            var config = value.Config;
            if (FlushAuditDelaySeconds <= 0)
                FlushAuditDelaySeconds = config.FlushAuditDelaySeconds > 0
                    ? config.FlushAuditDelaySeconds : DefaultValue_FlushAuditDelaySeconds;
            if (FlushAuditsAtCount <= 0)
                FlushAuditsAtCount = config.FlushAuditsAtCount >= 1 ? config.FlushAuditsAtCount : DefaultValue_FlushAuditsAtCount;
        }
    } = null!;

    // Methods that a service may override

    protected virtual void PopulateBatchRequest(BatchRequest batch)
    {
        batch.id = ++rpcSequenceId;
        batch.timestampMsecs = ServerTime.NowMs;
        batch.clientVersion = Parent.AppVersion;
        var header = new BatchReqHeader();
        PopulateBatchRequestHeader(header);
        batch.batchHeader = header.ToBytes();
    }

    protected virtual void PopulateBatchRequestHeader(BatchReqHeader header) { }
    protected virtual void ReceivedBatchResponseHeader(BatchRespHeader header) { }
    protected virtual void PopulatePreRequestHeader(ReqHeader header, INetworkCommand command) { }
    protected virtual void PopulatePostRequestHeader(ReqHeader header, INetworkCommand command) { }
    protected virtual void ReceivedResponseHeader(RespHeader header) { }
    protected virtual void PopulateClientServerHeader(ClientServerMessageHeader header) => header.service = ServiceName;
    /// <summary>Handles the header of an answer. Returns whether the answer may be read.</summary>
    protected virtual bool ReceiveServerClientHeader(ServerClientMessageHeader header) =>
        Parent.HeaderHandler.ReceiveServerClientHeader(header);
    protected virtual void ReceivedBatchRespError(RpcError error) => ReceivedUnhandledError(error);
    public virtual void ReceivedUnhandledError(RpcError error) => Parent.ReceivedUnhandledServiceError(error);

    public virtual void OnResume() { }

    public virtual void OnPause()
    {
        if (Parent.Config.NetConfig is not { skipFlushOnPause: true }) Flush();
    }

    public virtual void OnPushMessage(NetworkResponse networkResponse)
    {
        if (OnPushMessageReceived is { } push) push(networkResponse);
        else Logger.WarnCh("comms", "Push message received but no handler setup", ServiceName);
    }

    /// <summary>Sets the clock to the server's time. After the first answer, the clock can only be set forward.</summary>
    protected virtual void SetServerTime(BatchResponse batchResp)
    {
        var clock = ServerTime.Instance;
        var time = batchResp.serverTimeMsecs;
        if (time <= 0 || Parent.KnowsServerTime && clock.GetCurrentTimeLongMs() >= time) return;
        // This needs a flag of its own, since the clock's offset may be 0 even when the server's time is known.
        Parent.KnowsServerTime = true;
        clock.SetCurrentTime(time);
    }

    // Commands come in

    public void Execute(IRpcCommand command)
    {
        ArgumentNullException.ThrowIfNull(command);
        if (command.CallStatus is { Status: not NetworkCallStatus.Cancelled })
            throw new InvalidOperationException("Command already in call queue.");
        Queue(command);
    }

    /// <summary>Returns a routine that sends the command, and ends when it is answered or cancelled.</summary>
    public IEnumerator ExecuteTask(IRpcCommand command) => command.CoroutineExecution(Execute);

    public Routine? ExecuteCoroutine(IRpcCommand command) => Parent.StartCoroutine(ExecuteTask(command));

    public virtual void Queue(IAuditCommand command)
    {
        cmdQueue.Enqueue(command);
        if (processingCmd) return;

        processingCmd = true;
        try
        {
            while (cmdQueue.TryDequeue(out var next))
            {
                BuildRequest(next);
                if (requestsQueue.Count > FlushAuditsAtCount) Flush();
            }
        }
        finally
        {
            // If a command threw an exception, those behind it stay in the queue. They are processed when the next command is queued.
            processingCmd = false;
        }
    }

    void BuildRequest(IAuditCommand command)
    {
        command.Service = this;
        if (requestsQueue.Count == 0) batchExpiryTimeout = DateTime.UtcNow + Parent.Config.ExpiryTime;

        var header = new ReqHeader();
        PopulatePreRequestHeader(header, command);
        var request = new Request { id = ++rpcSequenceId, rpcType = command.RpcTypeCode };
        var body = command.GetRequestBody();
        PopulatePostRequestHeader(header, command);
        if (body is null) return;

        request.header = header.ToBytes();
        request.body = body.ToBytes();
        Parent.Log.LogRequest(this, command, body, request.id, request.body.Length);
        if (Parent.IsMocked)
        {
            command.CallStatus = new MockedNetworkCall();
            command.HandleMocked();
            return;
        }

        requestsQueue.Add(request);
        reqIdToCommand[request.id] = command;
        if (command.FlushMode == FlushMode.Immediate) Flush();
        else if (command.FlushMode == FlushMode.NextFrame) framesUntilFlush = 1;
    }

    // Batches go out

    public virtual void Update()
    {
        if (requestsQueue.Count == 0) return;
        // Starts a countdown if none is running, so that queued requests are sent even if no further command follows.
        if (timeToFlush <= 0 && batchToReqIds.Count == 0) timeToFlush = FlushAuditDelaySeconds;
        if (framesUntilFlush > 0 && --framesUntilFlush == 0) Flush();
        if (timeToFlush <= 0) return;
        timeToFlush -= Time.UnscaledDelta;
        if (timeToFlush <= 0) Flush();
    }

    public virtual void Flush()
    {
        PreFlush?.Invoke();
        if (requestsQueue.Count == 0) return;

        timeToFlush = 0;
        framesUntilFlush = -1;
        Parent.RenewTicketInTime();

        var batch = new BatchRequest { authenticationTicket = Parent.Authentication?.AuthTicket?.Ticket ?? "" };
        PopulateBatchRequest(batch);
        batch.requests = [.. requestsQueue];
        requestsQueue.Clear();
        List<int> ids = [.. batch.requests.Select(request => request.id).Where(reqIdToCommand.ContainsKey)];
        batchToReqIds[batch.id] = ids;

        var header = Parent.HeaderHandler.CreateClientServerHeader();
        PopulateClientServerHeader(header);
        Parent.Log.LogBatch(this, batch);
        var call = Parent.Send(header, batch.ToBytes(), new BatchListener(this, batch.id), batchExpiryTimeout);
        if (call is null) End(batch.id, static command => command.ReceivedCancelled());
        foreach (var id in ids)
            if (reqIdToCommand.TryGetValue(id, out var command)) command.CallStatus = call;
    }

    sealed class BatchListener(AbstractRpcService<BatchReqHeader, BatchRespHeader, ReqHeader, RespHeader> service, int batchId)
        : INetworkResponseListener
    {
        public void OnNetworkResponse(NetworkResponse response) => service.OnResponse(batchId, response);
        public void OnCancelled(NetworkCallCancelledReason reason) => service.End(batchId, static command => command.ReceivedCancelled());
    }

    public virtual void CancelCalls()
    {
        var commands = reqIdToCommand.Values.ToArray();
        requestsQueue.Clear();
        reqIdToCommand.Clear();
        batchToReqIds.Clear();
        foreach (var command in commands)
            Guard(() =>
            {
                if (command.CallStatus is { Status: NetworkCallStatus.Queued } call) call.Cancel();
                command.ReceivedCancelled();
            });
    }

    // Answers come back

    void OnResponse(int batchId, NetworkResponse response)
    {
        try { Read(batchId, response); }
        // Cancels the commands that haven't ended by then, since no other answer will follow.
        finally { End(batchId, static command => command.ReceivedCancelled()); }
    }

    void Read(int batchId, NetworkResponse response)
    {
        if (response.header.status == GatewayStatus.GW_SERVICE_FAILED)
            Fail(batchId, new()
            {
                code = ServiceFailed,
                message = $"{ServiceName} failed to respond (GW is connected, possibly service is unavailable)",
            });
        else if (!ReceiveServerClientHeader(response.header)) return;
        else if (response.payload.Length > 0) ProcessBatchResp(batchId, response.payload);
        else
            Logger.WarnCh("comms", "Missing payload from NetworkResponse", "token=", response.header.tokenid,
                "status=", response.header.status, "version=", response.header.version);
    }

    void Fail(int batchId, RpcError error) => End(batchId, command => command.ReceivedError(error));

    /// <summary>Ends all commands of a batch that haven't ended yet.</summary>
    void End(int batchId, Action<INetworkCommand> tell)
    {
        if (batchToReqIds.Remove(batchId, out var ids)) End(ids, tell);
    }

    void End(List<int> ids, Action<INetworkCommand> tell)
    {
        foreach (var id in ids)
            if (reqIdToCommand.Remove(id, out var command)) Guard(() => tell(command));
    }

    /// <summary>
    /// Keeps an exception in one callback from affecting other commands. The engine logs the exception, which makes the game begin a new
    /// session.
    /// </summary>
    static void Guard(Action tell)
    {
        try { tell(); }
        catch (Exception e) { EngineLog.Exception(e); }
    }

    static RpcError Unreadable(Exception e) =>
        new() { code = MissingResponse, message = "The server's answer can't be read: " + e.Message };

    void ProcessBatchResp(int batchId, byte[] payload)
    {
        BatchResponse batch;
        RpcError? batchError;
        BatchRespHeader? batchHeader;
        try
        {
            batch = ProtoItem.FromBytes<BatchResponse>(payload);
            batchError = batch.error ??
                (batch.responses.Any(static response => response.error is not null)
                    ? new RpcError { code = BatchHasFailures, message = "Batch has failures" } : null);
            batchHeader = batchError is null && batch.batchHeader is { } header ? ProtoItem.FromBytes<BatchRespHeader>(header) : null;
        }
        catch (Exception e)
        {
            Fail(batchId, Unreadable(e));
            return;
        }

        if (batchError is null)
        {
            SetServerTime(batch);
            if (batchHeader is not null) Guard(() => ReceivedBatchResponseHeader(batchHeader));
            timeToFlush = FlushAuditDelaySeconds;
        }

        // The batch ends before its callbacks run: if they queue commands, these must start a new countdown to the next batch.
        batchToReqIds.Remove(batchId, out var ids);
        // The command that caused the error comes first, since the player is told only of the first error.
        foreach (var response in batch.responses.OrderBy(static response => response.error is null)) ProcessResponse(response, batchError);

        // Ends the commands that got no response.
        var missing = batch.error ?? new() { code = MissingResponse, message = "missing-response" };
        End(ids ?? [], command => command.ReceivedError(missing));
        if (batch.error is { } error) ReceivedBatchRespError(error);
    }

    void ProcessResponse(Response response, RpcError? batchError)
    {
        // The command may have been cancelled meanwhile.
        if (!reqIdToCommand.Remove(response.id, out var command)) return;

        var error = response.error ?? batchError;
        RespHeader? header = null;
        try
        {
            if (error is null && response.header is { } bytes) header = ProtoItem.FromBytes<RespHeader>(bytes);
        }
        catch (Exception e) { error = Unreadable(e); }

        if (header is not null) Guard(() => ReceivedResponseHeader(header));
        Guard(() =>
        {
            if (error is not null) command.ReceivedError(error);
            else if (command is IRpcCommand rpcCommand) rpcCommand.ReceivedResponseBody(response.body);
            command.HandleComplete();
        });
    }
}

/// <summary>The call of a command that was answered without a server.</summary>
public sealed class MockedNetworkCall : INetworkCall
{
    public NetworkCallStatus Status { get; set; } = NetworkCallStatus.Received;
    public NetworkCallCancelledReason CancelledReason => NetworkCallCancelledReason.Unknown;
    public TimeSpan RTT => TimeSpan.Zero;
    public void Cancel() => Status = NetworkCallStatus.Cancelled;
    public void Cancel(NetworkCallCancelledReason reason) => Cancel();
}
