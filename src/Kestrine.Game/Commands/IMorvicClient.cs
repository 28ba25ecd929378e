namespace Kestrine.Game.Commands;

/// <summary>
/// Executes player commands, which are the only way for screens to change the player's state. Each command runs its rules at once, and its
/// changes are saved or sent to the server.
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
    /// Executes a command: at once, or after the answer if a request is waiting for one. If the rules refuse the command, an exception ends
    /// the session. Where that can happen, use <see cref="ExecuteAndCaptureEvent"/> or <see cref="ExecuteAndCaptureEvents"/>.
    /// </summary>
    void Execute(MorvicCmdAudit cmdAudit);

    /// <summary>
    /// Executes a command, and returns the last event of type T. Empty if there was none, or if the rules refuse the command.
    /// </summary>
    Optional<T> ExecuteAndCaptureEvent<T>(MorvicCmdAudit cmdAudit);

    /// <summary>
    /// Executes a command, then calls back with each event of type T. If the rules refuse the command, the callback isn't called, and the
    /// result gives the reason.
    /// </summary>
    MorvicResult ExecuteAndCaptureEvents<T>(MorvicCmdAudit cmdAudit, Action<T> callback);

    /// <summary>
    /// Sends a request, after earlier ones have been answered. The callback is always called, without a response if the request failed or
    /// its answer was lost.
    /// </summary>
    void Request(MorvicRpcRequest rpcRequest, Action<MorvicResponseResult>? callback);

    void RequestAndCaptureEvents<T>(MorvicRpcRequest rpcRequest, Action<T> eventsCallback, Action<MorvicResponseResult>? callback);
}

/// <summary>The client's connection to the server. It is also told when a command has failed on the device.</summary>
public interface IMorvicServerHook<TProfileTO>
{
    void OnLocalExecutionFailure(MorvicResult result);
    void ExecuteStartSessionCommand(StartSessionRequest loginRequest, Action<TProfileTO?> callback);
    void ExecuteAuditCommand(ExecuteMorvicAuditReq audit);
    /// <summary>Sends a request to the server. The callback is called once, with null if the answer was lost.</summary>
    void ExecuteRpcCommand(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> resultCallback);
}
