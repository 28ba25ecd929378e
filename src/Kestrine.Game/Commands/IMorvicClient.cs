namespace Kestrine.Game.Commands;

/// <summary>
/// The only way in which screens change the player's state: each command runs its rules at once, and what it changed is kept.
/// </summary>
public interface IMorvicClient
{
    /// <summary>The rules' own services, for asking.</summary>
    DiContainer? DiContainer { get; }
    IMorvicContext? Context { get; }
    MorvicClientSettings Settings { get; }
    bool WaitingForResult { get; }
    /// <summary>A request's answer is still to come. Whoever wants to capture events has to wait for it.</summary>
    bool WaitingForRpcResult { get; }

    void StartSession(StartSessionRequest loginRequest, Action? callback);

    /// <summary>At once, or after the answer that a request still waits for.</summary>
    void Execute(MorvicCmdAudit cmdAudit);

    /// <summary>The last event of that type that the command raised; empty when it refused before it changed anything.</summary>
    Optional<T> ExecuteAndCaptureEvent<T>(MorvicCmdAudit cmdAudit);

    /// <summary>The same for all of them; the callback comes after the command. A refusal that changed nothing only gives its reason.</summary>
    MorvicResult ExecuteAndCaptureEvents<T>(MorvicCmdAudit cmdAudit, Action<T> callback);

    /// <summary>One after the other. The callback comes in every case, without a response when the request failed or its answer was lost.</summary>
    void Request(MorvicRpcRequest rpcRequest, Action<MorvicResponseResult>? callback);

    void RequestAndCaptureEvents<T>(MorvicRpcRequest rpcRequest, Action<T> eventsCallback, Action<MorvicResponseResult>? callback);
}

/// <summary>What the client calls where there is a server, and whenever a command has failed.</summary>
public interface IMorvicServerHook<TProfileTO>
{
    void OnLocalExecutionFailure(MorvicResult result);
    void ExecuteStartSessionCommand(StartSessionRequest loginRequest, Action<TProfileTO?> callback);
    void ExecuteAuditCommand(ExecuteMorvicAuditReq audit);
    /// <summary>Calls back once, with nothing when the answer was lost.</summary>
    void ExecuteRpcCommand(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> resultCallback);
}
