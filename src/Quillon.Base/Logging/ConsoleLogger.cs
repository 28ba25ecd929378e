namespace Quillon.Base.Logging;

/// <summary>Prints every entry: warnings and errors to the error stream, the rest to standard output.</summary>
public sealed class ConsoleLogger : ILogHandler
{
    public void Init() { }

    public void Destroy() { }

    public void HandleLog(int entryIndex, LogEntry entry)
    {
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
