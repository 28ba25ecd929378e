/*
 * Plays both sides of a command in a single MorvicContext, without a copy of the state or a second
 * run to compare with. Start requests and audits go straight to the context's CmdsExecuter once
 * missing values are filled in. Requests take three steps in ExecuteAsync: run the request,
 * generate its response, and apply that response to the same context. Reset begins anew with
 * another context, and the constructor uses it, too.
 */
using System.Reflection;

namespace Kestrine.Peer.IntegrationTests;

/// <summary>Runs commands on one context that is device and server at once.</summary>
public sealed class MorvicLocalIntegrationTest
{
    const string TestClide = "TestClide";

    IMorvicLocalIntegrationTest gameInterface = null!;

    public MorvicLocalIntegrationTest(IMorvicLocalIntegrationTest gameInterface) => Reset(gameInterface);

    /// <summary>The time for commands without a timestamp. If null, they stay without one.</summary>
    public DateTime? Time { get; set; }
    public MorvicContext LocalContext { get; private set; } = null!;

    /// <param name="gameInterface">Null keeps the previous one.</param>
    public void Reset(IMorvicLocalIntegrationTest? gameInterface)
    {
        this.gameInterface = gameInterface ?? this.gameInterface;
        // Stands still from here on: commands get the time of the reset until a test sets another.
        Time = IntegrationTestUtils.Now;
        try { LocalContext = this.gameInterface.CreateContext(); }
        catch (TargetInvocationException e) when (e.InnerException is { } cause)
        {
            // Reflection wraps an exception in a TargetInvocationException. Throwing the cause
            // with its own stack trace shows the test where creating the context really failed.
            System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(cause);
        }
        var config = LocalContext.GameSetup.Config;
        config.ProcessHeadersAsClient = config.ProcessHeadersAsServer = true;
    }

    public MorvicResult ExecuteStartSession(StartSessionRequest request)
    {
        // A timestamp of 0 counts as missing. The values are filled into the caller's object, so a
        // request that is used again keeps them.
        if (Time is { } time && request.timestampMsecs == 0) request.timestamp = time;
        if (string.IsNullOrEmpty(request.clide)) request.clide = TestClide;
        request.morvicData ??= new(request.Root) { version = LocalContext.GameSetup.CurrentVersion };
        return LocalContext.CmdsExecuter.ExecuteStartSession(LocalContext, request);
    }

    public MorvicResult Execute(MorvicCmdAudit cmdAudit)
    {
        if (Time is { } time && cmdAudit.timestampMsecs == 0) cmdAudit.timestamp = time;
        return LocalContext.CmdsExecuter.Execute(LocalContext, cmdAudit);
    }

    public MorvicResponseResult Execute(MorvicRpcRequest rpcRequest)
    {
        MorvicResponseResult? result = null;
        ExecuteAsync(rpcRequest, answer => result = answer);
        // Doesn't wait: the callback must have run before ExecuteAsync returns, or this throws.
        return result ?? throw new InvalidOperationException(IntegrationTestUtils.NotSynchronous);
    }

    /// <summary>Runs a command whose result may arrive later.</summary>
    public void ExecuteAsync(MorvicRpcRequest rpcRequest, Action<MorvicResponseResult> resultCallback)
    {
        if (Time is { } time && rpcRequest.timestampMsecs == 0) rpcRequest.timestamp = time;
        var asked = LocalContext.CmdsExecuter.ExecuteRpcRequest(LocalContext, rpcRequest);
        // No response is generated for a request that has failed. The callback gets its error at
        // once.
        if (!asked.IsSuccessful)
        {
            resultCallback(MorvicResponseResult.CreateFail(asked.Error, asked.ErrorMessage));
            return;
        }
        LocalContext.CmdsExecuter.GenerateResponse(LocalContext, rpcRequest, answer =>
        {
            // A successful answer counts only if its response can also be applied. If that fails,
            // the caller gets this error together with the response. Failed answers are passed on
            // as they are.
            if (answer is { IsSuccessful: true, Response: { } response }
                && LocalContext.CmdsExecuter.ExecuteRpcResponse(LocalContext, rpcRequest, response) is { IsSuccessful: false } failure)
                answer = MorvicResponseResult.CreateFail(failure.Error, failure.ErrorMessage, response);
            resultCallback(answer);
        });
    }
}
