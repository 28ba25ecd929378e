using Kestrine.Online.Gateway;

namespace Kestrine.Online.Rpc;

/// <summary>An error in the communication between the game and its server.</summary>
/// <param name="tokenId">The token of the call that failed.</param>
public class CommsException(int errorCode, string message, string? tokenId = null) : Exception(message)
{
    public int ErrorCode => errorCode;
    public string? TokenId => tokenId;
}

public sealed class AuthenticationException(string message = "Auth Failed") : CommsException(70100, message);

public sealed class NetworkException(NetworkErrorType error) : CommsException(Map(error), Describe(error))
{
    public NetworkErrorType Error => error;

    public static int Map(NetworkErrorType error) => error switch
    {
        NetworkErrorType.TIMEOUT => 70101,
        NetworkErrorType.DECODE => 70102,
        NetworkErrorType.GW_ERROR => 5000,
        NetworkErrorType.CLOCK_ERROR => 70106,
        _ => 70103,
    };

    static string Describe(NetworkErrorType error) => error == NetworkErrorType.GW_ERROR
        ? "GW_ERROR - gateway failed to service the request. Check the underlying game service is running with a compatible version. " +
            "Check all 50xx gateway errors."
        : $"Network Error: {error}";
}

public sealed class ServiceException(RpcError error, string? tokenId)
    : CommsException(error.code, $"Error In Service: {error.code} {error.message}", tokenId)
{
    public RpcError Error => error;
}

public sealed class SocketException(GatewayStatus status, string? tokenId) : CommsException((int)status, $"Socket Error: {status}", tokenId)
{
    public GatewayStatus Error => status;
}
