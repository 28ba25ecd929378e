/*
 * Serves one test command over HTTP and then returns. StartServer takes a single request and hands
 * it to ListenerCallback on another thread, which reads the JSON, calls ProcessRequest and writes
 * the answer. ProcessRequest chooses the command by which text the request has filled in. Run then
 * gives the state to the test's game interface, executes the command and packs up its error and
 * the resulting state. An exception on the way is logged rather than passed to StartServer's
 * caller.
 */
using System.Globalization;
using System.Net;
using System.Text;
using static Kestrine.Peer.IntegrationTests.IntegrationTestUtils;

namespace Kestrine.Peer.IntegrationTests;

/// <summary>The server's side of a test: runs one command on the state in the request, and answers with the changed state.</summary>
public sealed class MorvicRemoteIntegrationTestServer<TGameStatePackage>(IMorvicRemoteIntegrationTest<TGameStatePackage> gameInterface)
    where TGameStatePackage : TesselItem
{
    public const string DefaultPath = "http://localhost:8011/";

    static readonly TimeSpan longestWait = TimeSpan.FromMinutes(1), longestRun = TimeSpan.FromMinutes(1);

    /// <summary>Listens until one request has been answered, or none has come for a while.</summary>
    public void StartServer(string? path)
    {
        using HttpListener listener = new();
        listener.Prefixes.Add(path ?? DefaultPath);
        listener.Start();
        Console.WriteLine("HTTP: Listening at " + listener.Prefixes.Single());
        var arrival = listener.GetContextAsync();
        // WaitAny returns the index of the finished task: 0 for a request, -1 when the time ran
        // out. A failed task also counts as finished, and ListenerCallback then meets its
        // exception.
        if (Task.WaitAny([arrival], longestWait) == 0) Task.Run(() => ListenerCallback(arrival)).Wait(longestRun);
        else Console.WriteLine("HTTP: Ended without handling any requests (timed out)");
    }

    void ListenerCallback(Task<HttpListenerContext> arrival)
    {
        HttpListenerResponse? response = null;
        try
        {
            var context = arrival.GetAwaiter().GetResult();
            response = context.Response;
            using StreamReader reader = new(context.Request.InputStream, Encoding.UTF8);
            var request = TesselJson.Deserialize<MorvicRemoteIntegrationTestRequest>(reader.ReadToEnd(), resolveOneOfs: true)!;
            var bytes = Encoding.UTF8.GetBytes(TesselJson.Serialize(ProcessRequest(request)));
            // Counts bytes, not characters, and has to be set before the first write, which sends
            // the headers.
            response.ContentLength64 = bytes.Length;
            response.OutputStream.Write(bytes);
            Console.WriteLine($"HTTP: Responded {bytes.Length.ToString("N0", CultureInfo.InvariantCulture)} bytes.");
        }
        catch (Exception e)
        {
            Console.WriteLine($"ERROR IN LISTENER: {e}\nInnerException: {e.InnerException}");
            // TestServerProcess reads this stream, and puts its text into an exception when the
            // response has no body.
            Console.Error.WriteLine($"Exception was thrown: {e}\nInnerException: {e.InnerException}");
        }
        finally { response?.Close(); }
    }

    public MorvicRemoteIntegrationTestResponse ProcessRequest(MorvicRemoteIntegrationTestRequest request)
    {
        // The state has to be read first, since each kind of command is read with its root. The
        // first filled text wins: audit, then RPC request, then session start.
        var state = FromText<TGameStatePackage>(request.GameStateBytesString, new());
        if (!string.IsNullOrEmpty(request.AuditString))
        {
            var audit = FromText<MorvicCmdAudit>(request.AuditString, state.Root);
            Console.WriteLine("HTTP: Processing audit: " + audit);
            return Run(state, audit.timestamp, context => context.CmdsExecuter.Execute(context, audit));
        }
        if (!string.IsNullOrEmpty(request.RequestString))
        {
            var rpcRequest = FromText<MorvicRpcRequest>(request.RequestString, state.Root);
            Console.WriteLine("HTTP: Processing RPC request: " + rpcRequest);
            MorvicResponseResult? answer = null;
            // Run calls the lambda before it returns, so the answer has its final value when the
            // next line reads it. It is null if the request failed or produced no answer.
            var response = Run(state, rpcRequest.timestamp, context => Execute(context, rpcRequest, out answer));
            response.ResponseString = answer is null ? null : ToText(answer.CreateTo(state.Root));
            return response;
        }
        if (!string.IsNullOrEmpty(request.StartSessionString))
        {
            var start = FromText<StartSessionRequest>(request.StartSessionString, state.Root);
            Console.WriteLine("HTTP: Processing start session request: " + start);
            return Run(state, start.timestamp, context => context.CmdsExecuter.ExecuteStartSession(context, start));
        }
        Console.WriteLine("HTTP: Processing No audit or rpc request... fail!");
        return new() { ErrorCode = MorvicErrorCodes.ShadowValidationFailed, ErrorMessage = "HTTP SERVER: NO AUDIT OR REQUEST STRING" };
    }

    MorvicRemoteIntegrationTestResponse Run(TGameStatePackage state, DateTime time, Func<MorvicContext, MorvicResult> execute)
    {
        gameInterface.SetGameState(state);
        var context = gameInterface.CreateContext(state, time);
        context.GameSetup.Config.ProcessHeadersAsServer = true;
        var result = execute(context);
        // The state is sent back even if the command failed, along with the error.
        return new()
        {
            ErrorCode = result.Error, ErrorMessage = result.ErrorMessage,
            GameStateBytesString = ToText(gameInterface.CreateServerResponseGameState(context)),
        };
    }

    /// <summary>
    /// Plays both halves of an RPC on one context, so the state that Run sends back has the effects
    /// of the request and of the response.
    /// </summary>
    static MorvicResult Execute(MorvicContext context, MorvicRpcRequest request, out MorvicResponseResult? answer)
    {
        answer = null;
        var result = context.CmdsExecuter.ExecuteRpcRequest(context, request);
        if (!result.IsSuccessful) return result;
        answer = context.GenerateResponse(request);
        // The order of the cases matters: Error 0 with a response executes it, while Error 0 with
        // a null Response falls through to the third case and succeeds.
        return answer switch
        {
            null => MorvicResult.CreateFail(MorvicErrorCodes.IntergrationRpcResponse, NotSynchronous),
            { Response: { } response, Error: 0 } => context.CmdsExecuter.ExecuteRpcResponse(context, request, response),
            { Error: 0 } => MorvicResult.SuccessfulResult,
            _ => MorvicResult.CreateFail(answer.Error, answer.ErrorMessage),
        };
    }
}
