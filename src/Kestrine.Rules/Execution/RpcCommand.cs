namespace Kestrine.Rules.Execution;

public interface IRpcBaseCommand
{
    MorvicResult ExecuteBaseRequestOnBoth(IMorvicContext context, MorvicRpcRequest rpcRequest);
    void GenerateBaseResponseOnServer(IMorvicContext context, MorvicRpcRequest rpcRequest, Action<MorvicResponseResult> responseCallback);
    MorvicResult ExecuteBaseResponseOnBoth(IMorvicContext context, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse);
}

/// <summary>Marks the command that runs one kind of request.</summary>
public interface IRpcCommand<TRequest, TResponse> : IRpcBaseCommand where TRequest : MorvicRpcRequest where TResponse : MorvicRpcResponse;

/// <summary>
/// A command that needs something only a server knows. Device and server both run the request, the server creates the response, and both
/// run the response. The rules for an <see cref="AuditCommand{TAudit}"/> apply here, too.
/// </summary>
public abstract class RpcCommand<TRequest, TResponse> : IRpcCommand<TRequest, TResponse> where TRequest : MorvicRpcRequest
    where TResponse : MorvicRpcResponse
{
    MorvicResult IRpcBaseCommand.ExecuteBaseRequestOnBoth(IMorvicContext context, MorvicRpcRequest rpcRequest) =>
        ExecuteRequestOnBoth((TRequest)rpcRequest);

    void IRpcBaseCommand.GenerateBaseResponseOnServer(
        IMorvicContext context, MorvicRpcRequest rpcRequest, Action<MorvicResponseResult> responseCallback) =>
        GenerateResponseOnServer((TRequest)rpcRequest, responseCallback);

    MorvicResult IRpcBaseCommand.ExecuteBaseResponseOnBoth(
        IMorvicContext context, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse) =>
        ExecuteResponseOnBoth((TRequest)rpcRequest, (TResponse)rpcResponse);

    public abstract MorvicResult ExecuteRequestOnBoth(TRequest rpcRequest);

    /// <summary>Creates the response, and passes it to the callback exactly once, now or later.</summary>
    public abstract void GenerateResponseOnServer(TRequest rpcRequest, Action<MorvicResponseResult> responseCallback);

    public abstract MorvicResult ExecuteResponseOnBoth(TRequest rpcRequest, TResponse rpcResponse);
}

/// <summary>An <see cref="RpcCommand{TRequest, TResponse}"/> for games whose commands work on a context of their own type.</summary>
public abstract class RpcCommandWithContext<TContext, TRequest, TResponse> : IRpcCommand<TRequest, TResponse>
    where TContext : MorvicContext where TRequest : MorvicRpcRequest where TResponse : MorvicRpcResponse
{
    MorvicResult IRpcBaseCommand.ExecuteBaseRequestOnBoth(IMorvicContext context, MorvicRpcRequest rpcRequest) =>
        ExecuteRequestOnBoth((TContext)context, (TRequest)rpcRequest);

    void IRpcBaseCommand.GenerateBaseResponseOnServer(
        IMorvicContext context, MorvicRpcRequest rpcRequest, Action<MorvicResponseResult> responseCallback) =>
        GenerateResponseOnServer((TContext)context, (TRequest)rpcRequest, responseCallback);

    MorvicResult IRpcBaseCommand.ExecuteBaseResponseOnBoth(
        IMorvicContext context, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse) =>
        ExecuteResponseOnBoth((TContext)context, (TRequest)rpcRequest, (TResponse)rpcResponse);

    public abstract MorvicResult ExecuteRequestOnBoth(TContext context, TRequest rpcRequest);
    public abstract void GenerateResponseOnServer(TContext context, TRequest rpcRequest, Action<MorvicResponseResult> responseCallback);
    public abstract MorvicResult ExecuteResponseOnBoth(TContext context, TRequest rpcRequest, TResponse rpcResponse);
}
