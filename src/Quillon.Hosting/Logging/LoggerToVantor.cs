namespace Quillon.Hosting.Logging;

/// <summary>Copies the game's log into the engine's, except entries that came from the engine.</summary>
public sealed class LoggerToVantor : ILogHandler
{
    public bool LogDebug = true;
    public bool LogInfo = true;
    public bool LogLog = true;
    public bool LogWarn = true;
    public bool LogError = true;

    /// <summary>Sends entries to the engine's log while no ring is installed.</summary>
    public static void InstallLoggerFallback() => Logger.FallbackLogRing = new LogRing([new LoggerToVantor()], 8);

    public void Init() { }

    public void Destroy() { }

    public void HandleLog(int entryIndex, LogEntry entry)
    {
        if (entry.source == LogSource.VantorLog || !IsOn(entry.level)) return;
        var text = entry.GetFullMessageTemp().ToString();
        var before = VantorLogHandler.BlockIncomingVantorLogs;
        VantorLogHandler.BlockIncomingVantorLogs = true;
        try
        {
            Write(entry.level, text);
        }
        finally
        {
            VantorLogHandler.BlockIncomingVantorLogs = before;
        }
    }

    bool IsOn(LogLevel level) => level switch
    {
        LogLevel.Debug => LogDebug,
        LogLevel.Info => LogInfo,
        LogLevel.Log => LogLog,
        LogLevel.Warn => LogWarn,
        LogLevel.Error => LogError,
        _ => false,
    };

    static void Write(LogLevel level, string text)
    {
        if (level == LogLevel.Error)
            EngineLog.Error(text);
        else if (level == LogLevel.Warn)
            EngineLog.Warning(text);
        else
            EngineLog.Info(text);
    }
}
