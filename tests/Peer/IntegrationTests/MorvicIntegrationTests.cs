namespace Kestrine.Peer.IntegrationTests;

/// <summary>What a test of the rules on one machine needs from a game.</summary>
public interface IMorvicLocalIntegrationTest
{
    MorvicContext CreateContext();
}

/// <summary>
/// What a test of the rules on a device and a server needs from a game. A state package holds everything that a context is made from.
/// </summary>
public interface IMorvicRemoteIntegrationTest<TGameStatePackage> where TGameStatePackage : TesselItem
{
    MorvicContext CreateContext(TGameStatePackage gameStatePackage, DateTime dateTime);
    /// <summary>The live one: commands that run on the local context change it.</summary>
    TGameStatePackage GetClientGameState();
    void SetGameState(TGameStatePackage gameStatePackage);
    TGameStatePackage CreateServerResponseGameState(MorvicContext serverContext);
}

/// <summary>Where else each command runs. Without an address or a fake server it runs only here.</summary>
public sealed class MorvicRemoteIntegrationTestSettings
{
    /// <summary>Whether commands run again in this process, on a copy of the state.</summary>
    public bool FakeServer;
    public string? RemoteUrl;
    /// <summary>Started for each command, with the address as its only argument. Without it, a server has to be there.</summary>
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

    /// <summary>Null when the rules don't answer at once.</summary>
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
