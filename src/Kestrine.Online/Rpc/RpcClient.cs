/*
 * Sends each request as one message and turns what becomes of it into an RpcResult, so callers
 * mostly read a status instead of catching exceptions. SendAsync logs the request, then answers
 * Mock or has Ask refresh the sign-in, build a header and wait for the answer. Send turns the
 * gateway's callbacks into a task by means of Answer, where null stands for no connection. Read
 * maps the gateway's status to an RpcStatus, and passes news of maintenance, upgrades and
 * duplicate connections on to the shared RpcServices.
 */
using Kestrine.Online.Gateway;

namespace Kestrine.Online.Rpc;

public readonly record struct CallOptions(CancellationToken CancellationToken = default, DateTime? Deadline = null);

/// <summary>
/// Offline, Cancelled and Mock come with neither response nor error. Error may lack its RpcError
/// too, if the server's refusal held none.
/// </summary>
public enum RpcStatus { Ok, Offline, Cancelled, Error, Mock, ServerBusy }

/// <summary>The names of errors that servers return.</summary>
public static class RpcErrors
{
    public const string TooManyRequests = "TOO_MANY_REQUESTS";
}

/// <summary>
/// Response is null even with Ok if the server's answer is of another type than T.
/// </summary>
public readonly record struct RpcResult<T>(RpcStatus Status, T? Response = null, RpcError? Error = null) where T : ProtoItem;

/// <summary>Sends single requests to a service, each in a message of its own. Errors are in the result.</summary>
public interface IRpcClient
{
    Task<RpcResult<T>> SendAsync<T>(BaseRequest request, CallOptions callOptions = default) where T : BaseResponse;
}

sealed class RpcClient(string serviceName, RpcServices services) : IRpcClient
{
    const int ServiceFailed = -4, Unexpected = -5, AuthFailed = -6, DuplicateConnection = -7, NotProcessable = 5000;

    public async Task<RpcResult<T>> SendAsync<T>(BaseRequest request, CallOptions callOptions = default) where T : BaseResponse
    {
        var log = new RpcCommandLog { requestBody = request, rpcType = request.GetType().Name };
        services.Log.LogRequest(log);
        // A mocked call skips Ask, so it needs neither a sign-in nor a connection.
        var result = services.IsMocked ? new(RpcStatus.Mock) : await Ask<T>(request, callOptions);
        log.error = result.Error;
        log.responseBody = result.Response;
        services.Log.LogResponse(log);
        if (result.Error is { } error)
            Logger.WarnWithCode("comms", error.code, "RpcError", request.GetType().Name, error.name, error.message, error.tokenId);
        return result;
    }

    async Task<RpcResult<T>> Ask<T>(BaseRequest request, CallOptions callOptions) where T : BaseResponse
    {
        try
        {
            // Thrown inside the try, so the caller gets an Error result with code -5, not an
            // exception.
            if (services.Authentication is not { } authentication)
                throw new InvalidOperationException("Authentication is missing for request that requires authentication");
            var auth = await authentication.RefreshingAuthAsync(callOptions.CancellationToken);
            if (auth.code == AuthResult.Code.Offline) return new(RpcStatus.Offline);
            if (auth.code == AuthResult.Code.Failed) throw new AuthenticationException();

            var header = services.HeaderHandler.CreateClientServerHeader();
            header.service = serviceName;
            return Read<T>(await Send(header, request.ToBytes(), callOptions));
        }
        catch (OperationCanceledException) { return new(RpcStatus.Cancelled); }
        catch (AuthenticationException e) { return Fail<T>(AuthFailed, e.Message); }
        catch (Exception e)
        {
            // Cancellation and failed sign-ins are caught above. What arrives here is unforeseen,
            // so the whole exception is logged, while the result keeps just its message.
            Logger.WarnCh("comms", "Unexpected error", e);
            return Fail<T>(Unexpected, e.Message);
        }
    }

    /// <summary>Sends a message, and returns its answer. Null if there is no connection, or it was lost.</summary>
    async Task<NetworkResponse?> Send(ClientServerMessageHeader header, byte[] payload, CallOptions callOptions)
    {
        var answer = new Answer();
        if (services.Send(header, payload, answer, callOptions.Deadline) is not { } call) return null;
        // If the token is already cancelled, Register calls Cancel at once. Disposing the
        // registration after the answer keeps a long-lived token from holding on to finished
        // calls.
        await using var cancelling = callOptions.CancellationToken.Register(call.Cancel);
        return await answer.Task;
    }

    /// <summary>
    /// The Try methods let the first callback decide the result; a later one is ignored instead of
    /// throwing.
    /// </summary>
    sealed class Answer : TaskCompletionSource<NetworkResponse?>, INetworkResponseListener
    {
        public void OnNetworkResponse(NetworkResponse response) => TrySetResult(response);

        public void OnCancelled(NetworkCallCancelledReason reason)
        {
            // A requested cancellation makes the await in Send throw, which Ask turns into
            // Cancelled. Any other reason gives null, which Read turns into Offline.
            if (reason == NetworkCallCancelledReason.ApplicationRequestedCancellation) TrySetCanceled();
            else TrySetResult(null);
        }
    }

    RpcResult<T> Read<T>(NetworkResponse? answer) where T : BaseResponse
    {
        if (answer is null) return new(RpcStatus.Offline);

        var status = answer.header.status;
        var tokenId = answer.header.tokenid;
        switch (status)
        {
            case GatewayStatus.GW_OK:
                services.HeaderHandler.Maintenance.OnOk(answer.header.newversion);
                // GW_OK speaks for the gateway alone: the service can still refuse with an
                // ErrorResp. Hence the payload is read as a BaseResponse and its type decides.
                return ProtoItem.FromBytes<BaseResponse>(answer.payload, services.Root) switch
                {
                    ErrorResp refusal => new(
                        refusal.error?.name == RpcErrors.TooManyRequests ? RpcStatus.ServerBusy : RpcStatus.Error, null, refusal.error),
                    var response => new(RpcStatus.Ok, response as T),
                };
            case GatewayStatus.GW_UNDER_MAINTENANCE_ALLOW_OFFLINE or GatewayStatus.GW_OFFLINE:
                return new(RpcStatus.Offline);
            case GatewayStatus.GW_DUPLICATE_CONNECTION_FOUND:
                // This also disconnects the shared connection, so it affects the other clients and
                // services, not just this request.
                services.OnDuplicateConnection();
                return Fail<T>(
                    DuplicateConnection, "Found a duplicate connection for this player (player logged in on another device)", tokenId);
            case GatewayStatus.GW_SERVICE_FAILED:
                return Fail<T>(
                    ServiceFailed, $"{serviceName} failed to respond (GW is connected, possibly service is unavailable)", tokenId);
            case GatewayStatus.GW_UNDER_MAINTENANCE:
                services.HeaderHandler.Maintenance.OnMaintenance();
                break;
            case GatewayStatus.GW_FORCED_UPGRADE_REQUIRED:
                services.HeaderHandler.ForceUpgrade(answer.header.newversion);
                break;
        }

        // Maintenance and forced upgrades end here after their handlers were told, as do statuses
        // without a case, all with code 5000.
        return Fail<T>(NotProcessable, $"{serviceName} failed to get a processable response: {status}", tokenId);
    }

    static RpcResult<T> Fail<T>(int code, string message, string tokenId = "") where T : BaseResponse =>
        new(RpcStatus.Error, null, new() { code = code, message = message, tokenId = tokenId });
}
