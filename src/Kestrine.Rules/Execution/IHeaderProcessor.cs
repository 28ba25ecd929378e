/*
 * Lets an implementation inspect a command on both sides of its run, with one set of hooks for
 * audits and another for RPCs. The request hooks get no response, since none exists before
 * execution, while the response hooks get the request as well. Each hook reports its outcome as a
 * MorvicResult.
 */
namespace Kestrine.Rules.Execution;

/// <summary>Called before and after each command, so that device and server can compare their data.</summary>
public interface IHeaderProcessor
{
    MorvicResult OnBeforeClientExecuteAuditBase(IMorvicContext context, MorvicCmdAudit audit);
    MorvicResult OnAfterClientExecuteAuditBase(IMorvicContext context, MorvicCmdAudit audit);
    MorvicResult OnBeforeServerExecuteAuditBase(IMorvicContext context, MorvicCmdAudit audit);
    MorvicResult OnAfterServerExecuteAuditBase(IMorvicContext context, MorvicCmdAudit audit);
    MorvicResult OnBeforeClientExecuteRequestBase(IMorvicContext context, MorvicRpcRequest rpcRequest);
    MorvicResult OnBeforeServerExecuteRequestBase(IMorvicContext context, MorvicRpcRequest rpcRequest);
    MorvicResult OnAfterServerExecuteResponseBase(IMorvicContext context, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse);
    MorvicResult OnAfterClientExecuteResponseBase(IMorvicContext context, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse);
}
