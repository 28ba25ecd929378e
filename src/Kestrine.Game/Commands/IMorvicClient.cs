namespace Kestrine.Game.Commands;

/// <summary>
/// The only way in which screens change the player's state: each command runs its rules at once, and what it changed is kept.
/// </summary>
public interface IMorvicClient
{
    /// <summary>The rules' own services. Only for reading: changes need a command.</summary>
    DiContainer? DiContainer { get; }
    IMorvicContext? Context { get; }
    MorvicClientSettings Settings { get; }
    bool WaitingForResult { get; }
    /// <summary>Whether a request still waits for its answer. Until it arrives, no events can be captured.</summary>
    bool WaitingForRpcResult { get; }

    void StartSession(StartSessionRequest loginRequest, Action? callback);

    /// <summary>
    /// Executes a command that can't be refused: at once, or after the answer if a request is waiting for one. A refusal throws, which ends
    /// the session. Where the rules may refuse, use <see cref="ExecuteAndCaptureEvent"/> or <see cref="ExecuteAndCaptureEvents"/>.
    /// </summary>
    void Execute(MorvicCmdAudit cmdAudit);

    /// <summary>
    /// Executes a command, and returns the last event of that type. Empty if the command refused before it changed anything.
    /// </summary>
    Optional<T> ExecuteAndCaptureEvent<T>(MorvicCmdAudit cmdAudit);

    /// <summary>
    /// Executes a command, then calls back with each event of that type. If the command refused and changed nothing, the result only gives
    /// the reason.
    /// </summary>
    MorvicResult ExecuteAndCaptureEvents<T>(MorvicCmdAudit cmdAudit, Action<T> callback);

    /// <summary>
    /// Sends a request, after earlier ones have been answered. The callback is always called, without a response if the request failed or
    /// its answer was lost.
    /// </summary>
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
