namespace Kestrine.Game.Commands;

/// <summary>Sends commands to the game's server, and ends the session when a command has failed on the device.</summary>
public sealed class MorvicToRpcExecuter(IWriteAccessGameService gameService) : IMorvicServerHook<MyProfileTO>
{
    /// <summary>Raised after each command that was handed to the server.</summary>
    public Signal Executed { get; } = new();

    public void OnLocalExecutionFailure(MorvicResult result)
    {
        var message = string.IsNullOrEmpty(result.ErrorMessage)
            ? ErrorCodeToNameExtractor.FindNameFromCode(result.Error, typeof(ErrorCodes), typeof(MorvicErrorCodes))
            : result.ErrorMessage;
        throw new InvalidOperationException($"Local Morvic execution failure. code: {result.Error} message: {message}");
    }

    public void ExecuteStartSessionCommand(StartSessionRequest loginRequest, Action<MyProfileTO?> callback) =>
        gameService.StartSession(loginRequest, callback);

    public void ExecuteAuditCommand(ExecuteMorvicAuditReq audit)
    {
        gameService.Queue(audit);
        Executed.Dispatch();
    }

    public void ExecuteRpcCommand(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> resultCallback)
    {
        gameService.Execute(request, resultCallback);
        Executed.Dispatch();
    }
}
