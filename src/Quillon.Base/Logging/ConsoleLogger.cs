namespace Quillon.Base.Logging;

/// <summary>
/// Prints the entries that the game has logged: warnings and errors to the error stream, all others to standard output. Entries copied from
/// the engine's log are skipped, since the engine prints them itself.
/// </summary>
public sealed class ConsoleLogger : ILogHandler
{
    public void Init() { }

    public void Destroy() { }

    public void HandleLog(int entryIndex, LogEntry entry)
    {
        if (entry.source == LogSource.VantorLog) return;
        var stream = entry.level switch
        {
            <= LogLevel.Log => Console.Out,
            <= LogLevel.Error => Console.Error,
            _ => throw new ArgumentOutOfRangeException(nameof(entry), entry.level, "Unknown log level"),
        };
        var message = entry.GetFullMessageTemp();
        if (entry.exception != null)
            message.Write(Environment.NewLine).Write(entry.exception.ToString());
        LogConsole.WriteLine(stream, message.Span);
    }
}
