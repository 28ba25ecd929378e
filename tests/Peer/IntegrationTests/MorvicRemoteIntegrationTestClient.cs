/*
 * Runs a command on the local context and, depending on the settings, again on a server, then
 * keeps the resulting state for the test. An address in the settings selects the remote server,
 * otherwise FakeServer selects a second context in this process, and without either the command
 * runs locally. Begin clears the previous result and fills in the time before a command runs. The
 * server has to get the state from before the local run, since that run changes the client's state
 * in place. LocalContext lasts until Reset, but ResultContext only until the next command.
 */
using static Kestrine.Peer.IntegrationTests.IntegrationTestUtils;

namespace Kestrine.Peer.IntegrationTests;

/// <summary>
/// Runs commands locally, and again on the server that the settings name. Throws an exception if a <see cref="MorvicCmdAudit"/> fails on
/// only one side, since a player's device and the server would then have different profiles.
/// </summary>
public sealed class MorvicRemoteIntegrationTestClient<TGameStatePackage> where TGameStatePackage : TesselItem
{
    readonly MorvicRemoteIntegrationTestSettings remoteSettings;
    IMorvicRemoteIntegrationTest<TGameStatePackage> gameInterface = null!;
    TGameStatePackage? lastExecutedResultState;
    MorvicContext? localContext, resultContext;

    public MorvicRemoteIntegrationTestClient(
        IMorvicRemoteIntegrationTest<TGameStatePackage> gameInterface, MorvicRemoteIntegrationTestSettings? remoteSettings = null)
    {
        this.remoteSettings = remoteSettings ?? new();
        Reset(gameInterface);
    }

    /// <summary>The time for commands without a timestamp, and for the contexts' clock.</summary>
    public DateTime? Time { get; set; }
    /// <summary>
    /// The address takes precedence: if it is set, FakeServer has no effect.
    /// </summary>
    public bool TestingAgainstRemote => !string.IsNullOrEmpty(remoteSettings.RemoteUrl);

    public MorvicContext LocalContext
    {
        get
        {
            if (localContext is not null) return localContext;
            // The clock gets the time of the first use. Setting Time later changes the timestamps
            // of commands, but not the clock of this context until Reset.
            localContext = gameInterface.CreateContext(gameInterface.GetClientGameState(), Time ?? Now);
            // With a remote server, the local context handles headers as a device only. Otherwise
            // it takes the server's part as well.
            var config = localContext.GameSetup.Config;
            (config.ProcessHeadersAsClient, config.ProcessHeadersAsServer) = (true, !TestingAgainstRemote);
            return localContext;
        }
    }

    public IMorvicEventDispatcher? LocalEventDispatcher => LocalContext.Events.Dispatcher;

    /// <summary>The state after the last command.</summary>
    public TGameStatePackage LastExecutedResultState
    {
        get => lastExecutedResultState ?? throw new InvalidOperationException(
            "No LastExecutedServerState, have you actually executed / requested any commands before you call this property?");
        private set => lastExecutedResultState = value;
    }

    /// <summary>
    /// Created when first asked for, from the state of the last command. Throws as that property
    /// does if there is none.
    /// </summary>
    public MorvicContext ResultContext => resultContext ??= gameInterface.CreateContext(LastExecutedResultState, Time ?? Now);

    CommandsExecuter Local => LocalContext.CmdsExecuter;

    /// <param name="gameInterface">Null keeps the previous one.</param>
    public void Reset(IMorvicRemoteIntegrationTest<TGameStatePackage>? gameInterface)
    {
        this.gameInterface = gameInterface ?? this.gameInterface;
        localContext = null;
        Forget();
        Time = Now;
    }

    /// <summary>
    /// Runs before each command, so that one which throws before it has stored a state doesn't
    /// leave the previous command's result behind.
    /// </summary>
    void Forget() => (lastExecutedResultState, resultContext) = (null, null);

    // Starts of sessions

    public MorvicResult ExecuteStartSession(StartSessionRequest request)
    {
        // Unlike audits, a start that goes to a server isn't run locally as well: the result is
        // the server's alone, and the client's state stays as it was.
        if (!TestingAgainstRemote && !remoteSettings.FakeServer) return ExecuteStartSessionLocalOnly(request);
        Begin(request);
        if (TestingAgainstRemote) return TestAgainstRemote(request);
        var server = CreateFakeServer(request.timestamp);
        // The request is copied into the server's root, so that the server shares no objects with
        // the caller.
        var result = server.CmdsExecuter.ExecuteStartSession(server, DeepCopy(request, server.TesselRoot));
        LastExecutedResultState = gameInterface.CreateServerResponseGameState(server);
        return result;
    }

    public MorvicResult ExecuteStartSessionLocalOnly(StartSessionRequest request)
    {
        Begin(request);
        var result = Local.ExecuteStartSession(LocalContext, request);
        LastExecutedResultState = gameInterface.GetClientGameState();
        return result;
    }

    MorvicResult TestAgainstRemote(StartSessionRequest request)
    {
        var answer = Ask(new() { StartSessionString = ToText(request), GameStateBytesString = ToText(gameInterface.GetClientGameState()) });
        LastExecutedResultState = FromText<TGameStatePackage>(answer.GameStateBytesString, request.Root);
        return answer.GetMorvicResult();
    }

    void Begin(StartSessionRequest request)
    {
        Forget();
        if (Time is { } time && request.timestampMsecs == 0) request.timestamp = time;
    }

    // Audits

    public MorvicResult Execute(MorvicCmdAudit cmdAudit)
    {
        if (!TestingAgainstRemote && !remoteSettings.FakeServer) return ExecuteLocalOnly(cmdAudit);
        Begin(cmdAudit);
        if (TestingAgainstRemote) return TestAgainstRemote(cmdAudit);
        // Copies the state before the local run changes it.
        var server = CreateFakeServer(cmdAudit.timestamp);
        var local = Local.Execute(LocalContext, cmdAudit);
        // The copy includes the header that the local run has added.
        var remote = server.CmdsExecuter.Execute(server, DeepCopy(cmdAudit, server.TesselRoot));
        // Stored before the comparison, so that a test can still examine the server's state after
        // the exception.
        LastExecutedResultState = gameInterface.CreateServerResponseGameState(server);
        return local.Error == remote.Error ? local : throw new InvalidOperationException(
            $"Local and fake server result error codes are not the same, local error code: {local.Error}, fake server error code: " +
            $"{remote.Error} - Common cause is because you have a referenced template with blank id OR a list with null objects inside " +
            "(tessel treats them differently over the wire) - It is pointing to potential inconsistencies when ran against a server over " +
            "the wire. If you want to ignore, ran via ExecuteLocalOnly()");
    }

    public MorvicResult ExecuteLocalOnly(MorvicCmdAudit cmdAudit)
    {
        Begin(cmdAudit);
        var result = Local.Execute(LocalContext, cmdAudit);
        LastExecutedResultState = gameInterface.GetClientGameState();
        return result;
    }

    MorvicResult TestAgainstRemote(MorvicCmdAudit cmdAudit)
    {
        // Written out before the local run, which changes this very state. The server would
        // otherwise start from a state in which the command had already run.
        var before = ToText(gameInterface.GetClientGameState());
        var local = Local.Execute(LocalContext, cmdAudit);
        // The audit, in contrast to the state, is written after the local run, and so includes
        // what that run added to it.
        var answer = Ask(new() { AuditString = ToText(cmdAudit), GameStateBytesString = before });
        var remote = answer.GetMorvicResult();
        LastExecutedResultState = FromText<TGameStatePackage>(answer.GameStateBytesString, gameInterface.GetClientGameState().Root);
        // Less strict than with the fake server, which must return the same code. Local 0 and
        // remote 7 throw; local 5 and remote 7 both failed, so they just print a line, and the
        // local result is returned.
        if (local.IsSuccessful != remote.IsSuccessful)
            throw new InvalidOperationException($"Remote and local audit results did not match. local error code: {local.Error} " +
                $"remote error code: {remote.Error} - {remote.ErrorMessage}");
        if (local.Error != remote.Error)
            Console.WriteLine("Local and remote had different error codes but this is not necessarily a problem. " +
                $"local error code: {local.Error} remote error code: {remote.Error}");
        return local;
    }

    void Begin(MorvicCmdAudit cmdAudit)
    {
        Forget();
        if (Time is { } time && cmdAudit.timestampMsecs == 0) cmdAudit.timestamp = time;
    }

    // Requests

    public MorvicResult Execute(MorvicRpcRequest rpcRequest)
    {
        if (!TestingAgainstRemote && !remoteSettings.FakeServer) return ExecuteLocalOnly(rpcRequest);
        Begin(rpcRequest);
        return TestingAgainstRemote ? TestAgainstRemote(rpcRequest) : TestAgainstFakeServer(rpcRequest);
    }

    public MorvicResult ExecuteLocalOnly(MorvicRpcRequest rpcRequest)
    {
        Begin(rpcRequest);
        // If the request or its answer fails, Ask has already stored the state.
        if (Ask(LocalContext, rpcRequest, out var response) is { IsSuccessful: false } failure) return failure;
        var config = LocalContext.GameSetup.Config;
        // No server takes part here, so this context must also handle the response's headers as
        // one, even if the settings name an address. Afterwards the flag gets the value that
        // LocalContext gave it.
        config.ProcessHeadersAsServer = true;
        var result = Local.ExecuteRpcResponse(LocalContext, rpcRequest, response!);
        config.ProcessHeadersAsServer = !TestingAgainstRemote;
        LastExecutedResultState = gameInterface.GetClientGameState();
        return result;
    }

    MorvicResult TestAgainstFakeServer(MorvicRpcRequest rpcRequest)
    {
        // Created first, so that its copy of the state doesn't contain the local run.
        var server = CreateFakeServer(rpcRequest.timestamp);
        var local = Local.ExecuteRpcRequest(LocalContext, rpcRequest);
        // A request that fails locally isn't sent on. The result state is then the server's copy,
        // on which nothing has run.
        if (!local.IsSuccessful)
        {
            LastExecutedResultState = gameInterface.CreateServerResponseGameState(server);
            return local;
        }
        Console.WriteLine($"Running rpcRequest {rpcRequest} from fake server");
        // The server runs a copy in its own root, but generates the response for the original
        // object, which is also the one used to apply it.
        if (Ask(server, DeepCopy(rpcRequest, server.TesselRoot), out var response, rpcRequest) is { IsSuccessful: false } failure)
            return failure;
        var remote = server.CmdsExecuter.ExecuteRpcResponse(server, rpcRequest, response!);
        // The local context gets a copy of the same response.
        local = Local.ExecuteRpcResponse(LocalContext, rpcRequest, DeepCopy(response!, LocalContext.TesselRoot));
        // Here the result is the client's state, not the server's as with audits. The error codes
        // aren't compared either: a failure of the server is returned first, otherwise the local
        // result.
        LastExecutedResultState = gameInterface.GetClientGameState();
        return remote.IsSuccessful ? local : remote;
    }

    /// <summary>
    /// Runs a request, and creates the response. If either fails, stores the context's state as <see cref="LastExecutedResultState"/>.
    /// </summary>
    /// <param name="toAnswer">The request to answer, if that is another object than the one that was run.</param>
    MorvicResult Ask(MorvicContext context, MorvicRpcRequest rpcRequest, out MorvicRpcResponse? response, MorvicRpcRequest? toAnswer = null)
    {
        // Stays null unless the result is successful, so callers must check the result before they
        // use the response.
        response = null;
        var result = context.CmdsExecuter.ExecuteRpcRequest(context, rpcRequest);
        if (result.IsSuccessful)
        {
            var answer = context.GenerateResponse(toAnswer ?? rpcRequest) ?? throw new InvalidOperationException(NotSynchronous);
            if (answer.IsSuccessful)
            {
                response = answer.Response;
                return result;
            }
            // An answer can fail with error 0, which elsewhere means success. NoResult takes its
            // place, so that the failure keeps a code of its own.
            result = MorvicResult.CreateFail(answer.Error != 0 ? answer.Error : MorvicErrorCodes.NoResult, answer.ErrorMessage);
        }
        LastExecutedResultState = gameInterface.CreateServerResponseGameState(context);
        return result;
    }

    MorvicResult TestAgainstRemote(MorvicRpcRequest rpcRequest)
    {
        var before = ToText(gameInterface.GetClientGameState());
        // The result isn't looked at, since the server's answer decides. The run still comes
        // before the request is written out, so what it adds to the request is sent, too.
        Local.ExecuteRpcRequest(LocalContext, rpcRequest);
        var answer = Ask(new() { RequestString = ToText(rpcRequest), GameStateBytesString = before });
        var root = gameInterface.GetClientGameState().Root;
        // Stored before the errors are checked, so that the server's state is there after a failed
        // request as well.
        LastExecutedResultState = FromText<TGameStatePackage>(answer.GameStateBytesString, root);
        if (answer.GetMorvicResult() is { IsSuccessful: false } failure) return failure;
        // Errors can come on two levels: the line above checks the command's own code, and this
        // result has another for the response. The response is applied locally only if both are
        // successful, while the result state remains the server's.
        var result = MorvicResponseResult.CreateFromTO(FromText<MorvicRpcResultTO>(answer.ResponseString, root));
        return result is { IsSuccessful: true, Response: { } response }
            ? Local.ExecuteRpcResponse(LocalContext, rpcRequest, response)
            : MorvicResult.CreateFail(result.Error != 0 ? result.Error : MorvicErrorCodes.NoResult, null);
    }

    void Begin(MorvicRpcRequest rpcRequest)
    {
        Forget();
        if (Time is { } time && rpcRequest.timestampMsecs == 0) rpcRequest.timestamp = time;
    }

    // The server's side

    MorvicContext CreateFakeServer(DateTime time)
    {
        // The copy lives in a new root, so nothing that the server changes reaches the client's
        // state. The clock shows the command's timestamp.
        var server = gameInterface.CreateContext(DeepCopy(gameInterface.GetClientGameState(), new()), time);
        server.GameSetup.Config.ProcessHeadersAsServer = true;
        return server;
    }

    /// <summary>
    /// Writes the object to bytes and reads it back, as on the way to a real server. Uses the
    /// runtime type, since T may be just the base class, such as MorvicRpcRequest.
    /// </summary>
    static T DeepCopy<T>(T obj, TesselRoot root) where T : ProtoItem => (T)ProtoItem.FromBytes(obj.ToBytes(), obj.GetType(), root);

    MorvicRemoteIntegrationTestResponse Ask(MorvicRemoteIntegrationTestRequest request)
    {
        // The process is disposed after one answer. It needs no memory of earlier commands, since
        // each request brings the whole state along.
        using var server = TestServerProcess.Start(remoteSettings);
        return TestServerProcess.SendAndGetResponse(remoteSettings.RemoteUrl!, request, server);
    }
}
