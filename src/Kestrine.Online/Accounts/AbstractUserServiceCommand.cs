using System.Collections;
using Kestrine.Model.Accounts;
using Kestrine.Online.Gateway;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.Accounts;

/// <summary>One call to the user service.</summary>
public abstract class AbstractUserServiceCommand : INetworkCommand
{
    protected const string LOG_CH = "login";
    const int NoErrorCode = 5000;

    public IRpcService? Service { get; set; }
    public INetworkCall? CallStatus { get; set; }
    public bool WasCancelled { get; private set; }
    /// <summary>Whether the response has a status that this command counts as a success.</summary>
    public bool WasSuccess { get; private set; }
    public bool HasReceived => CallStatus is { Status: NetworkCallStatus.Received };
    public bool IsExecuting => !HasReceived && !WasCancelled;
    public Action? OnSuccess { get; set; }
    public Action? OnError { get; set; }
    public Action? OnCancelled { get; set; }
    public RpcError? Error { get; private set; }
    public FlushMode FlushMode => FlushMode.NextFrame;

    public abstract int RpcTypeCode { get; }
    /// <summary>Puts this command's request into its own field of the base request.</summary>
    public abstract void PopulateRequest(BaseReq baseRequest);
    protected abstract void HandleResponse(BaseResp response);

    protected virtual bool IsStatusOk(BaseResp response)
    {
        if (response.status == ReqRepStatus.OK) return true;
        Logger.ErrorCh(
            LOG_CH, response.errorCode == 0 ? NoErrorCode : response.errorCode, "UserService.ReceivedResponseHeader error status=",
            response.status, "errorCode=", response.errorCode, "message=", response.errorMessage);
        return false;
    }

    /// <summary>Marks the command as cancelled when the gateway refuses it because of maintenance or a required upgrade.</summary>
    public virtual void HandleGatewayFailure(ServerClientMessageHeader header) =>
        WasCancelled |= header.status is GatewayStatus.GW_UNDER_MAINTENANCE or GatewayStatus.GW_FORCED_UPGRADE_REQUIRED
            or GatewayStatus.GW_UNDER_MAINTENANCE_ALLOW_OFFLINE;

    public virtual IEnumerator CoroutineExecution(Action<AbstractUserServiceCommand> executeMethod)
    {
        for (executeMethod(this); IsExecuting;) yield return null;
    }

    /// <summary>Handles an error from the server. By default it counts as unexpected, and ends the connection for all services.</summary>
    protected virtual void HandleError(RpcError error) => Service?.ReceivedUnhandledError(error);

    public virtual void HandleMocked() { }
    public virtual void HandleCancelled() => OnCancelled?.Invoke();

    public void HandleComplete()
    {
        if (WasSuccess) OnSuccess?.Invoke();
    }

    internal void ReceivedResponse(BaseResp response)
    {
        if (IsStatusOk(response))
        {
            WasSuccess = true;
            Service?.Parent.Log.LogResponse(this, response);
            HandleResponse(response);
            HandleComplete();
        }
        else if (response.errorCode != 0) ReceivedError(new() { code = response.errorCode, message = response.errorMessage });
    }

    public void ReceivedError(RpcError error)
    {
        Error = error;
        Service?.Parent.Log.LogResponse(this, error);
        HandleError(error);
        OnError?.Invoke();
    }

    public void ReceivedCancelled()
    {
        if (WasCancelled) return;
        WasCancelled = true;
        HandleCancelled();
    }

    /// <summary>Cancels the command, unless it has been sent already.</summary>
    public void Cancel()
    {
        if (CallStatus is null) ReceivedCancelled();
        else if (CallStatus.Status == NetworkCallStatus.Queued) CallStatus.Cancel();
    }
}
