namespace Quillon.Hosting.Logging;

/// <summary>Copies the engine's log into the game's, and reports unobserved exceptions of tasks.</summary>
public static class VantorLogHandler
{
    /// <summary>Whether the engine's messages are copied into the game's log.</summary>
    public static bool VantorLogsToLogger = true;

    /// <summary>Set while this thread writes into the engine's log, so that the entry isn't copied back.</summary>
    [ThreadStatic] internal static bool BlockIncomingVantorLogs;

    static IVantorLogErrorCodeGenerator errorCodeGenerator = new DefaultVantorLogErrorCodeGenerator();

    /// <summary>
    /// Starts copying the engine's messages. If <paramref name="multiThreaded"/> is true, each is copied at once, on the thread that logs
    /// it. Otherwise, it is copied later, on the main thread.
    /// </summary>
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
