/*
 * Logs the player in to the user service and renews the login's ticket, with a single request for
 * each. Both public methods build a request and leave the exchange to Ask, which numbers it, sends
 * it and turns the listener's callbacks into a task that can be awaited. Ask returns null when no
 * usable answer came, and each caller translates that into its own result.
 */
using Kestrine.Model.Accounts;
using Kestrine.Online.Gateway;
using Kestrine.Online.Rpc;

namespace Kestrine.Game.Server;

/// <summary>Signs in with the id that this device gave its player.</summary>
sealed class PlayerAuthenticator(RpcServices services, string playerId) : IAuthenticator
{
    const string ServiceName = "userservice";

    /// <summary>
    /// Id of the latest request. It is raised before use, so the first request gets 1, and logins
    /// and renewals share the count.
    /// </summary>
    int lastId;

    public async Task<AuthResult> AuthenticateAsync(IAuthConfig? authConfig, Action<AuthTicket?> applyAuth, CancellationToken token)
    {
        var answer = await Ask(new() { type = ReqRepType.AllInOneLogin, reqAllInOneLogin = new() { username = playerId } }, token);
        // No answer means offline rather than refused, so that the caller can tell a lost
        // connection from a rejected login.
        if (answer is null) return AuthResult.OfflineResult;
        // Success needs both an OK status and a ticket that isn't empty.
        return answer.respAllInOneLogin is { authenticationTicket.Length: > 0 } login && answer.status == ReqRepStatus.OK
            ? AuthResult.SuccessResult(new() { Ticket = login.authenticationTicket, Clide = login.clide, ExpiryTime = login.expiryTime })
            : AuthResult.FailedResult;
    }

    public async Task<IAuthenticator.RefreshTicketResult> RefreshTicketAsync(string authTicket, CancellationToken token)
    {
        var answer = await Ask(new() { type = ReqRepType.RefreshTicket, authenticationTicket = authTicket, reqRefreshTicket = new() }, token);
        // The expiry time counts milliseconds since 1970 in UTC. Without a new ticket, the result
        // is the type's default value.
        return answer?.respRefreshTicket is { authenticationTicket.Length: > 0 } renewed
            ? new(renewed.authenticationTicket, DateTimeOffset.FromUnixTimeMilliseconds(renewed.expiryTime)) : default;
    }

    /// <summary>Null when the server can't be reached, or doesn't serve.</summary>
    async Task<BaseResp?> Ask(BaseReq request, CancellationToken token)
    {
        (request.id, request.appVersion) = (++lastId, services.AppVersion);
        var header = services.HeaderHandler.CreateClientServerHeader();
        header.service = ServiceName;
        var answer = new Answer();
        if (services.Send(header, request.ToBytes(), answer) is not { } call) return null;
        // Ties the token to this call only: the registration is removed when the method ends, so a
        // later cancellation doesn't touch a finished call.
        await using var cancelling = token.Register(call.Cancel);
        // The header is checked first, and the payload is only parsed if the header handler
        // accepts it.
        return await answer.Task is { } response && services.HeaderHandler.ReceiveServerClientHeader(response.header)
            ? ProtoItem.FromBytes<BaseResp>(response.payload) : null;
    }

    /// <summary>
    /// Completes with whichever callback comes first. TrySetResult ignores a later one, where
    /// SetResult would throw.
    /// </summary>
    sealed class Answer : TaskCompletionSource<NetworkResponse?>, INetworkResponseListener
    {
        public void OnNetworkResponse(NetworkResponse response) => TrySetResult(response);
        public void OnCancelled(NetworkCallCancelledReason reason) => TrySetResult(null);
    }
}
