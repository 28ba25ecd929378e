using System.Collections;
using Kestrine.Model.Accounts;
using Kestrine.Online.Gateway;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.Accounts;

/// <summary>Provides the analytics context that is sent with each request.</summary>
public interface IUserServiceAnalytics
{
    Model.Analytics.AnalyticsContextTO ContextTO { get; }
}

/// <summary>The client of the user service. Its calls are sent immediately, not in batches, even before the player has signed in.</summary>
public sealed class UserService(IUserServiceAnalytics? serviceAnalytics = null) : IRpcService
{
    /// <summary>The error code for an answer that can't be read.</summary>
    const int UnreadableResponse = -2;

    IUserServiceAnalytics? serviceAnalytics = serviceAnalytics;
    int rpcSequenceId;

    static UserService()
    {
        NetworkLog.RegisterCustomFormatter<BaseReq>(UserServiceLog.Format);
        NetworkLog.RegisterCustomFormatter<BaseResp>(UserServiceLog.Format);
    }

    public RpcServices Parent { get; set; } = null!;
    public string ServiceName => "userservice";
    public Type RpcEnumType => typeof(ReqRepType);

    public void SetServiceAnalytics(IUserServiceAnalytics? analytics) => serviceAnalytics = analytics;

    // Calls are never queued here, so there is nothing to resume, flush or cancel.
    public void OnResume() { }
    public void OnPause() { }
    public void Flush() { }
    public void Update() { }
    public void CancelCalls() { }

    public void ReceivedUnhandledError(RpcError error) => Parent.ReceivedUnhandledServiceError(error);

    public void OnPushMessage(NetworkResponse networkResponse) =>
        Logger.WarnCh("comms", "Push message received but no handler setup", ServiceName);

    public void Execute(AbstractUserServiceCommand command)
    {
        command.Service = this;
        BaseReq request = new()
        {
            type = (ReqRepType)command.RpcTypeCode, id = ++rpcSequenceId, timestamp = ServerTime.NowMs, appVersion = Parent.AppVersion,
            authenticationTicket = Parent.Authentication?.AuthTicket?.Ticket ?? "", analyticsContext = serviceAnalytics?.ContextTO,
        };
        command.PopulateRequest(request);

        var header = Parent.HeaderHandler.CreateClientServerHeader();
        header.service = ServiceName;
        Parent.Log.LogRequest(this, command, request, request.id);
        if (Parent.IsMocked)
        {
            command.CallStatus = new MockedNetworkCall();
            command.HandleMocked();
            return;
        }

        command.CallStatus = Parent.Send(header, request.ToBytes(), new ResponseListener(this, command));
        if (command.CallStatus is null) command.ReceivedCancelled();
    }

    /// <summary>Returns a routine that sends the command, and ends when it is answered or cancelled.</summary>
    public IEnumerator ExecuteTask(AbstractUserServiceCommand command) => command.CoroutineExecution(Execute);

    public Routine? ExecuteCoroutine(AbstractUserServiceCommand command) => Parent.StartCoroutine(ExecuteTask(command));

    sealed class ResponseListener(UserService service, AbstractUserServiceCommand command) : INetworkResponseListener
    {
        public void OnNetworkResponse(NetworkResponse response)
        {
            if (!service.Parent.HeaderHandler.ReceiveServerClientHeader(response.header))
            {
                command.HandleGatewayFailure(response.header);
                return;
            }
            if (response.payload.Length == 0) return;
            BaseResp answer;
            try { answer = ProtoItem.FromBytes<BaseResp>(response.payload); }
            catch (Exception e)
            {
                command.ReceivedError(new() { code = UnreadableResponse, message = "The server's answer can't be read: " + e.Message });
                return;
            }
            command.ReceivedResponse(answer);
        }

        public void OnCancelled(NetworkCallCancelledReason reason) => command.ReceivedCancelled();
    }
}
