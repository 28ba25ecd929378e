using System.Collections;
using Kestrine.Online.Gateway;

namespace Kestrine.Online.Rpc;

/// <summary>A report to a service, whose answer carries no data.</summary>
public abstract class AbstractAuditCommand<ReqType> : IAuditCommand where ReqType : ProtoItem, new()
{
    /// <summary>The service that sends this command. Setting it resets the command, so that a cancelled one can be sent again.</summary>
    public IRpcService? Service
    {
        get;
        set
        {
            field = value;
            CallStatus = null;
            Error = null;
            WasCancelled = false;
        }
    }

    public INetworkCall? CallStatus { get; set; }
    public bool WasCancelled { get; private set; }
    public bool HasReceived => CallStatus is { Status: NetworkCallStatus.Received };
    public bool IsExecuting => !HasReceived && !WasCancelled;
    public bool WasSuccess => !WasCancelled && HasReceived && Error is null;
    public Action? OnSuccess { get; set; }
    /// <summary>Called after the error has been handled.</summary>
    public Action? OnError { get; set; }
    public Action? OnCancelled { get; set; }
    public RpcError? Error { get; private set; }

    public abstract int RpcTypeCode { get; }
    public virtual FlushMode FlushMode => FlushMode.Batched;
    protected abstract void PopulateRequest(ReqType request);

    public virtual ProtoItem? GetRequestBody()
    {
        var request = new ReqType();
        PopulateRequest(request);
        return request;
    }

    public virtual void HandleMocked() { }

    public void HandleComplete()
    {
        if (WasSuccess) OnSuccess?.Invoke();
    }

    public void ReceivedError(RpcError error)
    {
        Error = error;
        Service?.Parent.Log.LogResponse(this, error);
        HandleError(error);
        OnError?.Invoke();
    }

    /// <summary>Handles an error. Unless a command overrides this, the error ends the connection for all services.</summary>
    protected virtual void HandleError(RpcError error)
    {
        if (Service is null) throw new InvalidOperationException($"RPC ERROR: {error.code}: {error.message}");
        Service.ReceivedUnhandledError(error);
    }

    /// <summary>
    /// Cancels the command. If it isn't in a batch yet, its request is still sent and the answer handled, but <see cref="OnSuccess"/> isn't
    /// called. If its batch is queued, the whole batch is cancelled. If the batch has been sent already, nothing happens.
    /// </summary>
    public void Cancel()
    {
        if (WasCancelled) return;
        if (CallStatus is null) ReceivedCancelled();
        else if (CallStatus.Status == NetworkCallStatus.Queued) CallStatus.Cancel();
    }

    public void ReceivedCancelled()
    {
        if (WasCancelled) return;
        WasCancelled = true;
        HandleCancelled();
    }

    public virtual void HandleCancelled() => OnCancelled?.Invoke();
}

/// <summary>A request to a service, whose answer carries data.</summary>
public abstract class AbstractRpcCommand<ReqType, RespType> : AbstractAuditCommand<ReqType>, IRpcCommand
    where ReqType : ProtoItem, new() where RespType : ProtoItem
{
    const int UnreadableResponse = -2;

    public RespType? Response { get; private set; }
    public override FlushMode FlushMode => FlushMode.NextFrame;
    /// <summary>The root that the answer's records belong to, if any.</summary>
    protected virtual TesselRoot? ResponseRoot => null;

    /// <param name="response">Null when the answer has no body.</param>
    protected abstract void HandleResponse(RespType? response);

    public void ReceivedResponseBody(byte[]? bytes)
    {
        if (bytes is not null)
        {
            try { Response = ProtoItem.FromBytes<RespType>(bytes, ResponseRoot); }
            catch (Exception e)
            {
                ReceivedError(new() { code = UnreadableResponse, message = e.ToString() });
                return;
            }
            Service?.Parent.Log.LogResponse(this, Response, bytes.Length);
        }
        HandleResponse(Response);
    }

    public override void HandleMocked() => throw new NotImplementedException(GetType().FullName + ".HandleMocked()");

    public IEnumerator CoroutineExecution(Action<IRpcCommand> executeMethod)
    {
        for (executeMethod(this); IsExecuting;) yield return null;
    }
}
