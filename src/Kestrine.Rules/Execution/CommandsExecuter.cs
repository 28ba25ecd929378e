using System.Globalization;

namespace Kestrine.Rules.Execution;

/// <summary>
/// Runs commands on one context, the same way on device and server. What fails is returned, not thrown; what a rule had changed by then
/// stays changed, and whoever keeps the profile must not save it.
/// </summary>
public sealed class CommandsExecuter(IMorvicGameSetup gameSetup)
{
    const string TimeValidationLogChannel = "MorvicTimeValidation";

    readonly MorvicConfig config = gameSetup.Config;
    readonly CommandsRegistry registry = gameSetup.GetCommandsRegistry();
    readonly Dictionary<Type, object> commands = [];

    public MorvicResult Execute(IMorvicContext context, MorvicCmdAudit cmdAudit)
    {
        context.Time.ExecutionTimestamp = cmdAudit.timestamp;
        if (GetCommand<IAuditBaseCommand>(context, registry.GetAuditCommandType(cmdAudit.GetType())) is not { } command)
            return MorvicResult.CreateFail(MorvicErrorCodes.AuditCmdNotFound, "AuditCmdNotFound for " + cmdAudit.GetType().Name);
        if (CheckTimes(context, cmdAudit.timestamp) is { IsSuccessful: false } badTime) return badTime;

        var headers = context.HeaderProcessor;
        if (headers != null)
        {
            if (config.ProcessHeadersAsClient && headers.OnBeforeClientExecuteAuditBase(context, cmdAudit) is { IsSuccessful: false } client) return client;
            if (config.ProcessHeadersAsServer && headers.OnBeforeServerExecuteAuditBase(context, cmdAudit) is { IsSuccessful: false } server) return server;
        }
        var result = command.ExecuteBaseAudit(context, cmdAudit);
        if (!result.IsSuccessful) return result;

        CountSave(context, cmdAudit.timestamp);
        if (headers != null)
        {
            if (config.ProcessHeadersAsClient && headers.OnAfterClientExecuteAuditBase(context, cmdAudit) is { IsSuccessful: false } client) return client;
            if (config.ProcessHeadersAsServer && headers.OnAfterServerExecuteAuditBase(context, cmdAudit) is { IsSuccessful: false } server) return server;
        }
        return result;
    }

    /// <summary>One after another, up to the first that fails.</summary>
    public MorvicResult Execute(IMorvicContext context, IEnumerable<MorvicCmdAudit> cmdAudits)
    {
        foreach (var audit in cmdAudits)
            if (Execute(context, audit) is { IsSuccessful: false } failure) return failure;
        return MorvicResult.SuccessfulResult;
    }

    public MorvicResult ExecuteRpcRequest(IMorvicContext context, MorvicRpcRequest rpcRequest)
    {
        context.Time.ExecutionTimestamp = rpcRequest.timestamp;
        if (GetRpcCommand(context, rpcRequest) is not { } command) return RpcCmdNotFound(rpcRequest);
        if (CheckTimes(context, rpcRequest.timestamp) is { IsSuccessful: false } badTime) return badTime;

        if (context.HeaderProcessor is { } headers)
        {
            if (config.ProcessHeadersAsClient && headers.OnBeforeClientExecuteRequestBase(context, rpcRequest) is { IsSuccessful: false } client) return client;
            if (config.ProcessHeadersAsServer && headers.OnBeforeServerExecuteRequestBase(context, rpcRequest) is { IsSuccessful: false } server) return server;
        }
        var result = command.ExecuteBaseRequestOnBoth(context, rpcRequest);
        if (result.IsSuccessful) CountSave(context, rpcRequest.timestamp);
        return result;
    }

    /// <summary>The server's part. The callback is called exactly once.</summary>
    public void GenerateResponse(IMorvicContext context, MorvicRpcRequest rpcRequest, Action<MorvicResponseResult> resultCallback)
    {
        ArgumentNullException.ThrowIfNull(resultCallback);
        context.Time.ExecutionTimestamp = rpcRequest.timestamp;
        if (GetRpcCommand(context, rpcRequest) is { } command)
            command.GenerateBaseResponseOnServer(context, rpcRequest, resultCallback);
        else
            resultCallback(MorvicResponseResult.CreateFail(MorvicErrorCodes.RpcCmdNotFound, RpcCmdNotFound(rpcRequest).ErrorMessage));
    }

    public MorvicResult ExecuteRpcResponse(IMorvicContext context, MorvicRpcRequest rpcRequest, MorvicRpcResponse rpcResponse)
    {
        context.Time.ExecutionTimestamp = rpcRequest.timestamp;
        if (GetRpcCommand(context, rpcRequest) is not { } command) return RpcCmdNotFound(rpcRequest);
        var result = command.ExecuteBaseResponseOnBoth(context, rpcRequest, rpcResponse);
        if (!result.IsSuccessful || context.HeaderProcessor is not { } headers) return result;

        // The server made the response, so it is the first to look at it.
        if (config.ProcessHeadersAsServer && headers.OnAfterServerExecuteResponseBase(context, rpcRequest, rpcResponse) is { IsSuccessful: false } server) return server;
        if (config.ProcessHeadersAsClient && headers.OnAfterClientExecuteResponseBase(context, rpcRequest, rpcResponse) is { IsSuccessful: false } client) return client;
        return result;
    }

    public MorvicResult ExecuteStartSession(IMorvicContext context, StartSessionRequest request)
    {
        context.Time.ExecutionTimestamp = request.timestamp;
        if (gameSetup.CreateNewSessionCommand(ClassFactoryConstraintCreator.CreateClassFactory<IStartSessionCommand>(context)) is not { } command)
            return MorvicResult.CreateFail(MorvicErrorCodes.StartSessionCmdNotFound, "StartSessionCmdNotFound for " + request.GetType().Name);
        if (CheckTimes(context, request.timestamp) is { IsSuccessful: false } badTime) return badTime;
        if ((context.MorvicPlayerData as MorvicPlayerData)?.OnExecuteStartSession(request) is { IsSuccessful: false } refused) return refused;

        var result = command.ExecuteBaseStartSession(context, request);
        if (result.IsSuccessful) CountSave(context, request.timestamp);
        return result;
    }

    static void CountSave(IMorvicContext context, DateTime timestamp) => (context.MorvicPlayerData as MorvicPlayerData)?.OnPostExecution(timestamp);

    IRpcBaseCommand? GetRpcCommand(IMorvicContext context, MorvicRpcRequest request) =>
        GetCommand<IRpcBaseCommand>(context, registry.GetRpcCommandType(request.GetType()));

    static MorvicResult RpcCmdNotFound(MorvicRpcRequest request) =>
        MorvicResult.CreateFail(MorvicErrorCodes.RpcCmdNotFound, "RpcCmdNotFound for " + request.GetType().Name);

    /// <summary>Made once, and kept only when it could be made whole.</summary>
    T? GetCommand<T>(IMorvicContext context, Type? type) where T : class
    {
        if (type == null) return null;
        if (!commands.TryGetValue(type, out var command))
            commands[type] = command = context.DiContainer?.CreateInstance(type) ?? Activator.CreateInstance(type)!;
        return (T)command;
    }

    MorvicResult CheckTimes(IMorvicContext context, DateTime timestamp)
    {
        if (timestamp < DateTime.UnixEpoch.AddMilliseconds(config.MinTimestampMs))
            return MorvicResult.CreateFail(MorvicErrorCodes.TimestampBelowMinTime, "TimestampBelowMinTime: " + Format(timestamp));

        var now = context.Time.Now();
        if (config.FailIfTimeStampInFutureSecs >= 0 && (timestamp - now).TotalSeconds > config.FailIfTimeStampInFutureSecs
            && Refuse(MorvicErrorCodes.TimestampInFuture,
                $"Timestamp in future: {Format(timestamp)}, time now: {Format(now)}, difference: {timestamp - now}") is { IsSuccessful: false } inFuture) return inFuture;
        return ValidateSessionTiming(context, timestamp);
    }

    MorvicResult ValidateSessionTiming(IMorvicContext context, DateTime timestamp)
    {
        if (!config.ValidationsEnabled) return MorvicResult.SuccessfulResult;

        var lastSave = context.MorvicPlayerData.LastSavedTime;
        if ((lastSave - timestamp).TotalSeconds > config.TimestampBeforeLastSaveToleranceSecs
            && Refuse(MorvicErrorCodes.TimestampBeforeLastSave,
                $"TimestampBeforeLastSave. Their time: {Format(timestamp)}, lastSaveTime {Format(lastSave)}, serverTime {Format(context.Time.Now())}, " +
                $"difference: {lastSave - timestamp}, tolerance: {config.TimestampBeforeLastSaveToleranceSecs}s") is { IsSuccessful: false } beforeSave) return beforeSave;

        var sessionStart = context.MorvicPlayerData.SessionStartedTime;
        if ((sessionStart - timestamp).TotalSeconds > config.TimestampBeforeSessionStartToleranceSecs)
            return Refuse(MorvicErrorCodes.TimestampBeforeLastLogin,
                $"TimestampBeforeLastLogin. Their time: {Format(timestamp)}, lastSaveTime {Format(sessionStart)}, difference: {sessionStart - timestamp}, " +
                $"tolerance: {config.TimestampBeforeSessionStartToleranceSecs}s");
        return MorvicResult.SuccessfulResult;
    }

    MorvicResult Refuse(int error, string message)
    {
        if (!config.LenientTimeValidation) return MorvicResult.CreateFail(error, message);
        Logger.WarnCh(TimeValidationLogChannel, message);
        return MorvicResult.SuccessfulResult;
    }

    static string Format(DateTime time) => time.ToString("dd/MM/yyyy HH:mm:ss.fff", CultureInfo.InvariantCulture);
}
