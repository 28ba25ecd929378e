/*
 * Runs a message through the context's CmdsExecuter and wraps the outcome, with the events
 * collected by a fresh dispatcher, in a MorvicResultWithEvents. Session starts and audits return
 * it, while ExecuteRpc hands it to a callback because the response may come later. Arguments are
 * checked and the context is created before any try block, so exceptions from there reach the
 * caller; those thrown while the message runs become results.
 */
namespace Kestrine.Rules.Execution;

/// <summary>The result of a message that a server has run, with the events that the rules raised. A failure has no events.</summary>
public sealed record MorvicResultWithEvents(
    MorvicResult Result, List<object> Events, Optional<Exception> Exception, Optional<MorvicRpcResponse> RpcResponse)
{
    public bool IsSuccessful => Result.IsSuccessful;

    /// <summary>
    /// Keeps the given list itself, not a copy, so events added to it later show up in the result,
    /// too.
    /// </summary>
    public static MorvicResultWithEvents CreateSuccess(List<object> events, MorvicRpcResponse? rpcResponse = null) =>
        new(MorvicResult.SuccessfulResult, events, default, Optional.Create(rpcResponse));

    /// <summary>
    /// Throws for a successful result, so callers must check for failure first.
    /// </summary>
    public static MorvicResultWithEvents CreateFail(MorvicResult result) => result.IsSuccessful
        ? throw new ArgumentException("Calling CreateError but actual result is successful.", nameof(result))
        : new(result, [], Optional.Create(result.Exception), default);

    /// <summary>
    /// The thrown exception is kept in the Exception property only. Result.Exception is a new one,
    /// made from customMessage.
    /// </summary>
    public static MorvicResultWithEvents CreateException(Exception exception, string customMessage) =>
        new(MorvicResult.CreateFail(MorvicErrorCodes.ExceptionWasThrown, customMessage), [], Optional.Create(exception), default);
}

/// <summary>
/// Runs players' messages on a server, each in a context of its own. Failures and exceptions are returned as results. What a failed message
/// had changed by then is still in the profile.
/// </summary>
public static class ServerExecutorUtils
{
    /// <summary>Creates the context for a message. Here, a host can set it up, for example with a container.</summary>
    public delegate MorvicContext ContextSetup(ListMorvicEventDispatcher events);

    public static MorvicResultWithEvents ExecuteStartSession(
        IMorvicGameSetup sharedSetup, TesselItem profileTo, StartSessionRequest request, ContextSetup? customContextSetup = null)
    {
        Require(sharedSetup, profileTo);
        Require(request, "request param is required");
        (var context, var events) = CreateContext(sharedSetup, profileTo, customContextSetup);
        var name = request.GetType().Name;
        try
        {
            var result = context.CmdsExecuter.ExecuteStartSession(context, request);
            return result.IsSuccessful ? MorvicResultWithEvents.CreateSuccess(events) : CreateFail(result, name);
        }
        catch (Exception exception)
        {
            return MorvicResultWithEvents.CreateException(exception, name);
        }
    }

    public static MorvicResultWithEvents ExecuteAuditRequest(
        IMorvicGameSetup sharedSetup, TesselItem profileTo, ExecuteMorvicAuditReq auditReq, ContextSetup? customContextSetup = null)
    {
        Require(sharedSetup, profileTo);
        Require(auditReq, "request param is required");
        // A single audit runs as a batch of one, and so shares the error handling of
        // ExecuteAudits.
        return auditReq.audit is { } audit ? ExecuteAudits(sharedSetup, profileTo, [audit], customContextSetup)
            : MorvicResultWithEvents.CreateFail(MorvicResult.CreateFail(MorvicErrorCodes.ExceptionWasThrown, "The request holds no audit"));
    }

    /// <summary>
    /// Runs the audits in order in one shared context, and stops at the first failure. If the
    /// second of three fails, the third doesn't run, and the result leaves out even the events of
    /// the first, though its changes remain in the profile. An empty sequence succeeds.
    /// </summary>
    public static MorvicResultWithEvents ExecuteAudits(
        IMorvicGameSetup sharedSetup, TesselItem profileTo, IEnumerable<MorvicCmdAudit> cmds, ContextSetup? customContextSetup = null)
    {
        Require(sharedSetup, profileTo);
        (var context, var events) = CreateContext(sharedSetup, profileTo, customContextSetup);
        // Used if the sequence throws before it yields its first audit. After that, the name is
        // that of the latest audit reached.
        var name = "UNKNOWN AUDIT";

        try
        {
            foreach (var audit in cmds)
            {
                name = audit.GetType().Name;
                var result = context.CmdsExecuter.Execute(context, audit);
                if (!result.IsSuccessful) return CreateFail(result, name);
            }
            return MorvicResultWithEvents.CreateSuccess(events);
        }
        catch (Exception exception)
        {
            return MorvicResultWithEvents.CreateException(exception, name);
        }
    }

    /// <summary>Runs a request, and calls back once with the result.</summary>
    public static void ExecuteRpc(
        IMorvicGameSetup sharedSetup, TesselItem profileTo, MorvicRpcRequest request, Action<MorvicResultWithEvents> resultCallback,
        ContextSetup? customContextSetup = null)
    {
        Require(sharedSetup, profileTo);
        Require(request, "request param is required");
        Require(resultCallback, "resultCallback is required");
        (var context, var events) = CreateContext(sharedSetup, profileTo, customContextSetup);
        var name = request.GetType().Name;
        Guard(() =>
        {
            var requested = context.CmdsExecuter.ExecuteRpcRequest(context, request);
            if (!requested.IsSuccessful) return CreateFail(requested, name);
            // The callback may run after the outer Guard has returned, when its try block can't
            // catch anything more. Respond therefore gets a Guard of its own.
            context.CmdsExecuter.GenerateResponse(context, request, generated => Guard(() => Respond(generated)));
            // Null means that there is no answer yet: the callback above reports it.
            return null;
        });

        MorvicResultWithEvents Respond(MorvicResponseResult generated)
        {
            // A response that comes with an error code is a failure, too. Code 0 without a
            // response is turned into NoResult, because CreateFail would throw on a code that
            // means success.
            if (generated.Response == null || generated.Error != 0)
                return CreateFail(
                    new(generated.Error == 0 ? MorvicErrorCodes.NoResult : generated.Error, generated.ErrorMessage, generated.Exception),
                    name + "-GenerateResponse");
            // A failure from here on is named after the response's type, which tells it apart from
            // one in the request step.
            var responded = context.CmdsExecuter.ExecuteRpcResponse(context, request, generated.Response);
            return responded.IsSuccessful
                ? MorvicResultWithEvents.CreateSuccess(events, generated.Response) : CreateFail(
                    responded, generated.Response.GetType().Name);
        }

        // The host's callback is called outside the try block: its exceptions are for the host to handle.
        void Guard(Func<MorvicResultWithEvents?> run)
        {
            MorvicResultWithEvents? answer;
            try
            {
                answer = run();
            }
            catch (Exception exception)
            {
                answer = MorvicResultWithEvents.CreateException(exception, name);
            }
            if (answer != null) resultCallback(answer);
        }
    }

    /// <summary>
    /// Puts the name of the failed step before the message: "no gold" from BuyItem becomes
    /// "BuyItem: no gold". The code and the exception stay the same.
    /// </summary>
    public static MorvicResultWithEvents CreateFail(MorvicResult result, string fromCmdStr)
    {
        // Results built directly with the constructor, as in Respond, may still lack a message.
        var message = string.IsNullOrEmpty(result.ErrorMessage) ? $"Error with no message, code: {result.Error}" : result.ErrorMessage;
        return MorvicResultWithEvents.CreateFail(result.WithErrorMessage($"{fromCmdStr}: {message}"));
    }

    static void Require(IMorvicGameSetup? sharedSetup, TesselItem? profileTo)
    {
        Require(sharedSetup, "sharedSetup param is required");
        Require(profileTo, "profileTo param is required");
    }

    static void Require(object? argument, string complaint)
    {
        if (argument == null) throw new ArgumentException(complaint);
    }

    /// <summary>
    /// A custom setup has to connect the given dispatcher to its context, since only events that
    /// reach this list are returned. Without a setup, or if it returns null, a plain MorvicContext
    /// is used.
    /// </summary>
    static (MorvicContext Context, List<object> Events) CreateContext(
        IMorvicGameSetup sharedSetup, TesselItem profileTo, ContextSetup? customContextSetup)
    {
        ListMorvicEventDispatcher events = new();
        return (customContextSetup?.Invoke(events) ?? new MorvicContext(sharedSetup, profileTo, events), events.List);
    }
}
