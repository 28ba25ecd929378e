/*
 * Takes a message, finds the command for it and runs it on the context. An entry point first sets
 * the context's execution time to the message's timestamp, then gets the command through the
 * registry or the game setup. Audits, requests and session starts must pass CheckTimes, and audits
 * and requests also the header hooks, before the command runs; success is then counted as a save.
 * ExecuteRpcRequest, GenerateResponse and ExecuteRpcResponse each handle one stage of an RPC, and
 * the last two neither check times nor count a save.
 */
using System.Globalization;

namespace Kestrine.Rules.Execution;

/// <summary>
/// Runs commands on a context, in the same way on device and server. Failures are returned, not thrown. What a failed command had changed
/// by then stays changed, so the caller must not save the profile.
/// </summary>
public sealed class CommandsExecuter(IMorvicGameSetup gameSetup, MorvicConfig? ownConfig = null)
{
    const string TimeValidationLogChannel = "MorvicTimeValidation";

    /// <summary>
    /// A config of its own replaces the setup's config as a whole; the two are not merged.
    /// </summary>
    readonly MorvicConfig config = ownConfig ?? gameSetup.Config;
    readonly CommandsRegistry registry = gameSetup.GetCommandsRegistry();
    /// <summary>
    /// The key is the command's type, so messages that map to the same command share one object. A
    /// plain Dictionary doesn't support concurrent writes, so one executer must not be used by
    /// several threads at once.
    /// </summary>
    readonly Dictionary<Type, object> commands = [];

    public MorvicResult Execute(IMorvicContext context, MorvicCmdAudit cmdAudit)
    {
        // Set before the lookup and the checks, so even a refused message leaves its timestamp in
        // the context.
        context.Time.ExecutionTimestamp = cmdAudit.timestamp;
        if (GetCommand<IAuditBaseCommand>(context, registry.GetAuditCommandType(cmdAudit.GetType())) is not { } command)
            return MorvicResult.CreateFail(MorvicErrorCodes.AuditCmdNotFound, "AuditCmdNotFound for " + cmdAudit.GetType().Name);
        if (Fails(CheckTimes(context, cmdAudit.timestamp), out var failure)) return failure;

        var headers = context.HeaderProcessor;
        // Without a header processor, the hooks are skipped. If both flags are set, the client's
        // hook must come first, since in HeaderProcessorWithContext it writes the save count that
        // the server's hook then checks.
        if (headers != null)
        {
            if (config.ProcessHeadersAsClient && Fails(headers.OnBeforeClientExecuteAuditBase(context, cmdAudit), out failure))
                return failure;
            if (config.ProcessHeadersAsServer && Fails(headers.OnBeforeServerExecuteAuditBase(context, cmdAudit), out failure))
                return failure;
        }
        var result = command.ExecuteBaseAudit(context, cmdAudit);
        if (!result.IsSuccessful) return result;

        // Comes before the after hooks. If one of those fails, that failure is returned although
        // the save has been counted.
        CountSave(context, cmdAudit.timestamp);
        if (headers != null)
        {
            if (config.ProcessHeadersAsClient && Fails(headers.OnAfterClientExecuteAuditBase(context, cmdAudit), out failure))
                return failure;
            if (config.ProcessHeadersAsServer && Fails(headers.OnAfterServerExecuteAuditBase(context, cmdAudit), out failure))
                return failure;
        }
        return result;
    }

    /// <summary>Runs the commands one after another, up to the first that fails.</summary>
    public MorvicResult Execute(IMorvicContext context, IEnumerable<MorvicCmdAudit> cmdAudits)
    {
        // Each audit gets its own checks and its own counted save. If the second of three fails,
        // the first stays applied and the third is not run. An empty sequence succeeds.
        foreach (var audit in cmdAudits)
            if (Fails(Execute(context, audit), out var failure)) return failure;
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Follows the same path as an audit, but has no after hooks; those run in ExecuteRpcResponse.
    /// </summary>
    public MorvicResult ExecuteRpcRequest(IMorvicContext context, MorvicRpcRequest rpcRequest)
    {
        context.Time.ExecutionTimestamp = rpcRequest.timestamp;
        if (GetRpcCommand(context, rpcRequest) is not { } command) return RpcCmdNotFound(rpcRequest);
        if (Fails(CheckTimes(context, rpcRequest.timestamp), out var failure)) return failure;

        if (context.HeaderProcessor is { } headers)
        {
            if (config.ProcessHeadersAsClient && Fails(headers.OnBeforeClientExecuteRequestBase(context, rpcRequest), out failure))
                return failure;
            if (config.ProcessHeadersAsServer && Fails(headers.OnBeforeServerExecuteRequestBase(context, rpcRequest), out failure))
                return failure;
        }
        var result = command.ExecuteBaseRequestOnBoth(context, rpcRequest);
        if (result.IsSuccessful) CountSave(context, rpcRequest.timestamp);
        return result;
    }

    /// <summary>Creates the response to a request, on the server. The callback is called exactly once.</summary>
    public void GenerateResponse(IMorvicContext context, MorvicRpcRequest rpcRequest, Action<MorvicResponseResult> resultCallback)
    {
        ArgumentNullException.ThrowIfNull(resultCallback);
        context.Time.ExecutionTimestamp = rpcRequest.timestamp;
        // The command takes over the callback, so it must make the single call itself; only a
        // missing command is answered here.
        if (GetRpcCommand(context, rpcRequest) is { } command)
            command.GenerateBaseResponseOnServer(context, rpcRequest, resultCallback);
        else
            resultCallback(MorvicResponseResult.CreateFail(MorvicErrorCodes.RpcCmdNotFound, RpcCmdNotFound(rpcRequest).ErrorMessage));
    }

    /// <summary>
    /// Uses the request's timestamp, so both stages of an RPC run at the same execution time. The
    /// command is found by the request's type too; the response's type plays no part.
    /// </summary>
    public MorvicResult ExecuteRpcResponse(IMorvicContext context, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse)
    {
        context.Time.ExecutionTimestamp = rpcRequest.timestamp;
        if (GetRpcCommand(context, rpcRequest) is not { } command) return RpcCmdNotFound(rpcRequest);
        var result = command.ExecuteBaseResponseOnBoth(context, rpcRequest, rpcResponse);
        if (!result.IsSuccessful || context.HeaderProcessor is not { } headers) return result;

        // The server created the response, so its checks come before the client's.
        if (config.ProcessHeadersAsServer
            && Fails(headers.OnAfterServerExecuteResponseBase(context, rpcRequest, rpcResponse), out var failure)) return failure;
        if (config.ProcessHeadersAsClient && Fails(headers.OnAfterClientExecuteResponseBase(context, rpcRequest, rpcResponse), out failure))
            return failure;
        return result;
    }

    public MorvicResult ExecuteStartSession(IMorvicContext context, StartSessionRequest request)
    {
        context.Time.ExecutionTimestamp = request.timestamp;
        // The game setup is asked on each call, so neither the registry nor the cache is involved.
        if (gameSetup.CreateNewSessionCommand(
            ClassFactoryConstraintCreator.CreateClassFactory<IStartSessionCommand>(context)) is not { } command)
            return MorvicResult.CreateFail(
                MorvicErrorCodes.StartSessionCmdNotFound, "StartSessionCmdNotFound for " + request.GetType().Name);
        if (Fails(CheckTimes(context, request.timestamp), out var failure)) return failure;
        // Runs before the command, so a failure here keeps the command from running. Player data
        // that is no MorvicPlayerData skips this step.
        if (context.MorvicPlayerData is MorvicPlayerData player && Fails(player.OnExecuteStartSession(request), out failure))
            return failure;

        var result = command.ExecuteBaseStartSession(context, request);
        if (result.IsSuccessful) CountSave(context, request.timestamp);
        return result;
    }

    static void CountSave(IMorvicContext context, DateTime timestamp) =>
        (context.MorvicPlayerData as MorvicPlayerData)?.OnPostExecution(timestamp);

    IRpcBaseCommand? GetRpcCommand(IMorvicContext context, MorvicRpcRequest request) =>
        GetCommand<IRpcBaseCommand>(context, registry.GetRpcCommandType(request.GetType()));

    static MorvicResult RpcCmdNotFound(MorvicRpcRequest request) =>
        MorvicResult.CreateFail(MorvicErrorCodes.RpcCmdNotFound, "RpcCmdNotFound for " + request.GetType().Name);

    /// <summary>Creates the command on first use, and caches it if that succeeds.</summary>
    T? GetCommand<T>(IMorvicContext context, Type? type) where T : class
    {
        if (type == null) return null;
        // The first context to need a command supplies the container, and later contexts get the
        // same object. Without a container, the type needs a public parameterless constructor.
        if (!commands.TryGetValue(type, out var command))
            commands[type] = command = context.DiContainer?.CreateInstance(type) ?? Activator.CreateInstance(type)!;
        return (T)command;
    }

    /// <summary>
    /// Compares the timestamp with a fixed minimum, the clock, the last save and the session start,
    /// in this order. The minimum doesn't go through Refuse, so it holds even with lenient
    /// validation. A violation that is let through goes on to the next check.
    /// </summary>
    MorvicResult CheckTimes(IMorvicContext context, DateTime timestamp)
    {
        if (timestamp < DateTime.UnixEpoch.AddMilliseconds(config.MinTimestampMs))
            return MorvicResult.CreateFail(MorvicErrorCodes.TimestampBelowMinTime, "TimestampBelowMinTime: " + Format(timestamp));

        var now = context.Time.Now();
        var ahead = timestamp - now;
        // A negative limit turns this check off. With a limit of 5, a lead of exactly 5 s passes
        // and 5.001 s doesn't. It applies even if ValidationsEnabled is false.
        if (config.FailIfTimeStampInFutureSecs >= 0 && ahead.TotalSeconds > config.FailIfTimeStampInFutureSecs
            && Fails(Refuse(MorvicErrorCodes.TimestampInFuture,
                $"Timestamp in future: {Format(timestamp)}, time now: {Format(now)}, difference: {ahead}"),
                out var failure)) return failure;
        if (!config.ValidationsEnabled) return MorvicResult.SuccessfulResult;

        var lastSave = context.MorvicPlayerData.LastSavedTime;
        var tolerance = config.TimestampBeforeLastSaveToleranceSecs;
        // With a last save at 12:00:10 and a tolerance of 3, a timestamp of 12:00:07 passes and
        // 12:00:06 is refused.
        if ((lastSave - timestamp).TotalSeconds > tolerance
            && Fails(Refuse(MorvicErrorCodes.TimestampBeforeLastSave,
                $"TimestampBeforeLastSave. Their time: {Format(timestamp)}, lastSaveTime {Format(lastSave)}, serverTime {Format(now)}, " +
                $"difference: {lastSave - timestamp}, tolerance: {tolerance}s"), out failure)) return failure;

        var sessionStart = context.MorvicPlayerData.SessionStartedTime;
        tolerance = config.TimestampBeforeSessionStartToleranceSecs;
        if ((sessionStart - timestamp).TotalSeconds <= tolerance) return MorvicResult.SuccessfulResult;
        return Refuse(MorvicErrorCodes.TimestampBeforeLastLogin,
            $"TimestampBeforeLastLogin. Their time: {Format(timestamp)}, lastSaveTime {Format(sessionStart)}, " +
            $"difference: {sessionStart - timestamp}, tolerance: {tolerance}s");
    }

    /// <summary>
    /// With lenient validation, a violation is only logged and counts as success, so the callers
    /// must test the result rather than assume a failure.
    /// </summary>
    MorvicResult Refuse(int error, string message)
    {
        if (!config.LenientTimeValidation) return MorvicResult.CreateFail(error, message);
        Logger.WarnCh(TimeValidationLogChannel, message);
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Sets failure in either case, so it holds a successful result when this returns false.
    /// </summary>
    static bool Fails(MorvicResult result, out MorvicResult failure) => !(failure = result).IsSuccessful;

    static string Format(DateTime time) => time.ToString("dd/MM/yyyy HH:mm:ss.fff", CultureInfo.InvariantCulture);
}
