namespace Kestrine.Rules.Execution;

/// <summary>The errors for which the runtime refuses a command. The rules' own errors are in <see cref="ErrorCodes"/>.</summary>
public static class MorvicErrorCodes
{
    public const int
        None = 0,
        StartSessionCmdNotFound = 30001,
        AuditCmdNotFound = 30002,
        RpcCmdNotFound = 30003,
        ShadowValidationFailed = 30004,
        TimestampBelowMinTime = 30005,
        TimestampInFuture = 30006,
        NoResult = 30007,
        ExceptionWasThrown = 30008,
        // Misspelt, but reports have always used this name.
        IntergrationRpcResponse = 30009,
        TimeZoneIsOutOfRange = 30010,
        TimestampBeforeLastSave = 30011,
        TimestampBeforeLastLogin = 30012,
        PlayerDataIsNull = 30013,
        LogicVersionTooLow = 30015,
        LogicVersionTooHigh = 30016,
        RecursiveAuditExecution = 30017,
        AuditExecutionWhileWaitingForRpc = 30018,
        SaveCountOutOfSync = 30019,
        NoHeader = 30020;
}
