namespace Kestrine.Peer.IntegrationTests;

/// <summary>Implemented by games whose rules are tested on a single context.</summary>
public interface IMorvicLocalIntegrationTest
{
    MorvicContext CreateContext();
}

/// <summary>
/// Implemented by games whose rules are tested with a device and a server. A state package contains everything that is needed to create a
/// context.
/// </summary>
public interface IMorvicRemoteIntegrationTest<TGameStatePackage> where TGameStatePackage : TesselItem
{
    MorvicContext CreateContext(TGameStatePackage gameStatePackage, DateTime dateTime);
    /// <summary>Returns the state itself, not a copy: commands that run on the local context change it.</summary>
    TGameStatePackage GetClientGameState();
    void SetGameState(TGameStatePackage gameStatePackage);
    TGameStatePackage CreateServerResponseGameState(MorvicContext serverContext);
}

/// <summary>Determines where each command is run again to compare the results. By default, commands are run only once, locally.</summary>
public sealed class MorvicRemoteIntegrationTestSettings
{
    /// <summary>Whether commands run again in this process, on a copy of the state.</summary>
    public bool FakeServer;
    public string? RemoteUrl;
    /// <summary>
    /// The server program, which is started for each command with the address as its argument. If null, a server must be running already.
    /// </summary>
    public string? RemoteExePath;
}

/// <summary>A command, in one of the first three fields, and the state before it. All are records in Base64.</summary>
public sealed class MorvicRemoteIntegrationTestRequest
{
    public string? StartSessionString;
    public string? AuditString;
    public string? RequestString;
    public string? GameStateBytesString;
}

public sealed class MorvicRemoteIntegrationTestResponse
{
    public int ErrorCode;
    public string? ErrorMessage;
    /// <summary>The answer to a request.</summary>
    public string? ResponseString;
    /// <summary>The state after the command.</summary>
    public string? GameStateBytesString;

    public MorvicResult GetMorvicResult() =>
        ErrorCode == 0 ? MorvicResult.SuccessfulResult : MorvicResult.CreateFail(ErrorCode, ErrorMessage);
}

/// <summary>Helpers for both sides of a test, the device's and the server's.</summary>
static class IntegrationTestUtils
{
    public const string NotSynchronous =
        "GenerateResponse's callback did not generate the morvic response result immediately, it needs to be synchronous in tests.";

    public static DateTime Now => MorvicTime.GetTesselSafeTime(DateTime.UtcNow);

    /// <summary>Returns null if the rules don't answer at once.</summary>
    public static MorvicResponseResult? GenerateResponse(this MorvicContext context, MorvicRpcRequest request)
    {
        MorvicResponseResult? result = null;
        context.CmdsExecuter.GenerateResponse(context, request, answer => result = answer);
        return result;
    }

    public static string ToText(ProtoItem item) => Convert.ToBase64String(item.ToBytes());

    public static T FromText<T>(string? text, TesselRoot root) where T : ProtoItem =>
        ProtoItem.FromBytes<T>(Convert.FromBase64String(text ?? ""), root);
}
