namespace Quillon.Hosting.Logging;

/// <summary>Copies the engine's log into the game's, and reports unobserved exceptions of tasks.</summary>
public static class VantorLogHandler
{
    /// <summary>When false, the engine's messages are ignored.</summary>
    public static bool VantorLogsToLogger = true;

    /// <summary>Set while this thread writes into the engine's log, so that nothing comes back.</summary>
    [ThreadStatic] internal static bool BlockIncomingVantorLogs;

    static IVantorLogErrorCodeGenerator errorCodeGenerator = new DefaultVantorLogErrorCodeGenerator();

    /// <summary>Starts to pass on the engine's messages, on the threads that log or on the main thread alone.</summary>
    public static void Install(bool multiThreaded = true, IVantorLogErrorCodeGenerator? errorCodeGenerator = null)
    {
        VantorLogHandler.errorCodeGenerator = errorCodeGenerator ?? new DefaultVantorLogErrorCodeGenerator();
        Uninstall();
        if (multiThreaded)
            EngineLog.Written += OnMessage;
        else
            EngineLog.WrittenOnMain += OnMessage;
        TaskScheduler.UnobservedTaskException += UnobservedTaskException;
    }

    public static void Uninstall()
    {
        EngineLog.Written -= OnMessage;
        EngineLog.WrittenOnMain -= OnMessage;
        TaskScheduler.UnobservedTaskException -= UnobservedTaskException;
    }

    static void UnobservedTaskException(object? sender, UnobservedTaskExceptionEventArgs e) => EngineLog.Exception(e.Exception);

    static void OnMessage(EngineLogEntry entry)
    {
        if (!VantorLogsToLogger || BlockIncomingVantorLogs) return;
        var message = Logger.Start.Write(entry.Message);
        (var level, var code) = entry.Kind switch
        {
            LogKind.Warning => (LogLevel.Warn, 0),
            LogKind.Info => (LogLevel.Info, 0),
            LogKind.Error or LogKind.Assert or LogKind.Exception =>
                (LogLevel.Error, errorCodeGenerator.GenerateErrorCode(message, entry.StackTrace, entry.Kind)),
            _ => throw new ArgumentOutOfRangeException(nameof(entry), entry.Kind, "Unknown kind of message"),
        };
        Logger.Ring.EndMessageInternal(
            message, level, channel: null, LogSource.VantorLog, code, exception: null, skipStackFrames: 1, entry.StackTrace);
    }
}
