/*
 * Connects the executer's untyped header hooks to typed methods that a game can override. Each
 * interface method casts the context, passes the header on as the expected type and calls the
 * matching protected hook, which succeeds by default. Before a command, the client's side stamps
 * the header with its save count, and the server's side checks that count in ValidateServerHeader
 * before the game's hook runs. HeaderProcessor fixes the context type to MorvicContext and
 * forwards the hooks to overloads without a context.
 */
namespace Kestrine.Rules.Execution;

/// <summary>
/// Handles the common part of command headers: the device writes how many saves it has counted, and the server compares that with its own
/// number. Games override methods to add data of their own. If a header is missing or has another type, these methods get null.
/// </summary>
public abstract class HeaderProcessorWithContext<TContext, TAuditHeader, TRequestHeader, TResponseHeader> : IHeaderProcessor
    where TContext : MorvicContext
    where TAuditHeader : MorvicCmdHeader, new() where TRequestHeader : MorvicCmdHeader, new() where TResponseHeader : MorvicCmdHeader
{
    MorvicResult IHeaderProcessor.OnBeforeClientExecuteAuditBase(IMorvicContext context, MorvicCmdAudit audit)
    {
        // An existing header is kept, with whatever the game has put into it, and is stamped
        // again; a new one is made only if there is none.
        audit.cmdHeader = Stamp(audit.cmdHeader ?? new TAuditHeader(), context);
        // A context of another type throws an InvalidCastException, while a header of another type
        // merely becomes null.
        return OnBeforeClientExecuteAudit((TContext)context, audit.cmdHeader as TAuditHeader, audit);
    }

    /// <summary>
    /// The header is not stamped again, so its saveCount still holds the number written before the
    /// command ran.
    /// </summary>
    MorvicResult IHeaderProcessor.OnAfterClientExecuteAuditBase(IMorvicContext context, MorvicCmdAudit audit) =>
        OnAfterClientExecuteAudit((TContext)context, audit.cmdHeader as TAuditHeader, audit);

    /// <summary>
    /// The game's hook runs only once the save count is accepted. A missing header has already
    /// failed by then, so a null header in that hook means one of another type.
    /// </summary>
    MorvicResult IHeaderProcessor.OnBeforeServerExecuteAuditBase(IMorvicContext context, MorvicCmdAudit audit) =>
        ValidateServerHeader(context, audit.cmdHeader) is { IsSuccessful: false } failure
            ? failure : OnBeforeServerExecuteAudit((TContext)context, audit.cmdHeader as TAuditHeader, audit);

    /// <summary>
    /// The counts are not compared again, since the executer records the save before it calls this
    /// hook.
    /// </summary>
    MorvicResult IHeaderProcessor.OnAfterServerExecuteAuditBase(IMorvicContext context, MorvicCmdAudit audit) =>
        OnAfterServerExecuteAudit((TContext)context, audit.cmdHeader as TAuditHeader, audit);

    /// <summary>
    /// Works as for audits, but a missing header is created as TRequestHeader, which can be a
    /// different type from the audits' header.
    /// </summary>
    MorvicResult IHeaderProcessor.OnBeforeClientExecuteRequestBase(IMorvicContext context, MorvicRpcRequest rpcRequest)
    {
        rpcRequest.cmdHeader = Stamp(rpcRequest.cmdHeader ?? new TRequestHeader(), context);
        return OnBeforeClientExecuteRequest((TContext)context, rpcRequest.cmdHeader as TRequestHeader, rpcRequest);
    }

    /// <summary>
    /// As for audits, a missing header or a differing count stops the request before its command
    /// runs.
    /// </summary>
    MorvicResult IHeaderProcessor.OnBeforeServerExecuteRequestBase(IMorvicContext context, MorvicRpcRequest rpcRequest) =>
        ValidateServerHeader(context, rpcRequest.cmdHeader) is { IsSuccessful: false } failure
            ? failure : OnBeforeServerExecuteRequest((TContext)context, rpcRequest.cmdHeader as TRequestHeader, rpcRequest);

    /// <summary>
    /// The header is that of the response, not of the request. It is neither created, stamped nor
    /// checked here, which is why TResponseHeader has no new() constraint.
    /// </summary>
    MorvicResult IHeaderProcessor.OnAfterServerExecuteResponseBase(
        IMorvicContext context, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse) =>
        OnAfterServerExecuteResponse((TContext)context, rpcResponse.cmdHeader as TResponseHeader, rpcRequest, rpcResponse);

    /// <summary>
    /// The command has already handled the response at this point, so a failure from the hook is
    /// reported but undoes nothing.
    /// </summary>
    MorvicResult IHeaderProcessor.OnAfterClientExecuteResponseBase(
        IMorvicContext context, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse) =>
        OnAfterClientExecuteResponse((TContext)context, rpcResponse.cmdHeader as TResponseHeader, rpcRequest, rpcResponse);

    /// <summary>
    /// A failure from a hook that runs before the command keeps the command from running and
    /// becomes the result, so an override must return success to let it go on.
    /// </summary>
    protected virtual MorvicResult OnBeforeClientExecuteAudit(TContext context, TAuditHeader? header, MorvicCmdAudit audit) =>
        MorvicResult.SuccessfulResult;
    /// <summary>
    /// A failure from a hook that runs after the command replaces the command's successful result.
    /// </summary>
    protected virtual MorvicResult OnAfterClientExecuteAudit(TContext context, TAuditHeader? header, MorvicCmdAudit audit) =>
        MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnBeforeServerExecuteAudit(TContext context, TAuditHeader? header, MorvicCmdAudit audit) =>
        MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnAfterServerExecuteAudit(TContext context, TAuditHeader? header, MorvicCmdAudit audit) =>
        MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnBeforeClientExecuteRequest(TContext context, TRequestHeader? header, MorvicRpcRequest rpcRequest) =>
        MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnBeforeServerExecuteRequest(TContext context, TRequestHeader? header, MorvicRpcRequest rpcRequest) =>
        MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnAfterServerExecuteResponse(
        TContext context, TResponseHeader? header, MorvicRpcRequest rpcRequest,
        MorvicRpcResponse rpcResponse) => MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnAfterClientExecuteResponse(
        TContext context, TResponseHeader? header, MorvicRpcRequest rpcRequest,
        MorvicRpcResponse rpcResponse) => MorvicResult.SuccessfulResult;

    /// <summary>
    /// Changes the header in place and returns the same object. The save count is overwritten each
    /// time, so a header that is used again carries the current number.
    /// </summary>
    static MorvicCmdHeader Stamp(MorvicCmdHeader header, IMorvicContext context)
    {
        header.SetRoot(context.TesselRoot);
        header.saveCount = context.MorvicPlayerData.SaveCount;
        return header;
    }

    /// <summary>Compares the save counts. A count below 1 means that the sender doesn't count saves.</summary>
    static MorvicResult ValidateServerHeader(IMorvicContext context, MorvicCmdHeader? header)
    {
        if (header == null) return MorvicResult.CreateFail(MorvicErrorCodes.NoHeader, "No header in rpc/audit.");
        var ours = context.MorvicPlayerData.SaveCount;
        // The counts must match exactly. With ours at 7, a header with 7 passes, 6 and 8 fail, and
        // 0 passes because it isn't compared.
        if (header.saveCount == ours || header.saveCount < 1) return MorvicResult.SuccessfulResult;
        return MorvicResult.CreateFail(MorvicErrorCodes.SaveCountOutOfSync, $"SaveCountOutOfSync: {ours} Theirs: {header.saveCount}");
    }
}

/// <summary>A base class for header processors that need no context.</summary>
public abstract class HeaderProcessor<TAuditHeader, TRequestHeader, TResponseHeader>
    : HeaderProcessorWithContext<MorvicContext, TAuditHeader, TRequestHeader, TResponseHeader>
    where TAuditHeader : MorvicCmdHeader, new() where TRequestHeader : MorvicCmdHeader, new() where TResponseHeader : MorvicCmdHeader
{
    /// <summary>
    /// Subclasses override these overloads. The ones with a context, sealed below, are those that
    /// the base class calls, and they forward to these.
    /// </summary>
    protected virtual MorvicResult OnBeforeClientExecuteAudit(TAuditHeader? header, MorvicCmdAudit audit) => MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnAfterClientExecuteAudit(TAuditHeader? header, MorvicCmdAudit audit) => MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnBeforeServerExecuteAudit(TAuditHeader? header, MorvicCmdAudit audit) => MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnAfterServerExecuteAudit(TAuditHeader? header, MorvicCmdAudit audit) => MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnBeforeClientExecuteRequest(TRequestHeader? header, MorvicRpcRequest rpcRequest) =>
        MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnBeforeServerExecuteRequest(TRequestHeader? header, MorvicRpcRequest rpcRequest) =>
        MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnAfterServerExecuteResponse(
        TResponseHeader? header, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse) => MorvicResult.SuccessfulResult;
    protected virtual MorvicResult OnAfterClientExecuteResponse(
        TResponseHeader? header, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse) => MorvicResult.SuccessfulResult;

    /// <summary>
    /// Sealed, so that a subclass can't replace the forwarding and leave the overload without a
    /// context uncalled. The number of arguments selects the overload. A game that needs the
    /// context in its hooks has to derive from HeaderProcessorWithContext.
    /// </summary>
    protected sealed override MorvicResult OnBeforeClientExecuteAudit(MorvicContext context, TAuditHeader? header, MorvicCmdAudit audit) =>
        OnBeforeClientExecuteAudit(header, audit);
    protected sealed override MorvicResult OnAfterClientExecuteAudit(MorvicContext context, TAuditHeader? header, MorvicCmdAudit audit) =>
        OnAfterClientExecuteAudit(header, audit);
    protected sealed override MorvicResult OnBeforeServerExecuteAudit(MorvicContext context, TAuditHeader? header, MorvicCmdAudit audit) =>
        OnBeforeServerExecuteAudit(header, audit);
    protected sealed override MorvicResult OnAfterServerExecuteAudit(MorvicContext context, TAuditHeader? header, MorvicCmdAudit audit) =>
        OnAfterServerExecuteAudit(header, audit);
    protected sealed override MorvicResult OnBeforeClientExecuteRequest(
        MorvicContext context, TRequestHeader? header, MorvicRpcRequest rpcRequest) =>
        OnBeforeClientExecuteRequest(header, rpcRequest);
    protected sealed override MorvicResult OnBeforeServerExecuteRequest(
        MorvicContext context, TRequestHeader? header, MorvicRpcRequest rpcRequest) =>
        OnBeforeServerExecuteRequest(header, rpcRequest);
    /// <summary>
    /// Here too only the context is dropped; the response's header, the request and the response
    /// are passed on unchanged.
    /// </summary>
    protected sealed override MorvicResult OnAfterServerExecuteResponse(
        MorvicContext context, TResponseHeader? header, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse) =>
        OnAfterServerExecuteResponse(header, rpcRequest, rpcResponse);
    protected sealed override MorvicResult OnAfterClientExecuteResponse(
        MorvicContext context, TResponseHeader? header, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse) =>
        OnAfterClientExecuteResponse(header, rpcRequest, rpcResponse);
}
