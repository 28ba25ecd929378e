using System.Text;

namespace Quillon.Base.Logging;

/// <summary>Prints every entry: warnings and errors to the error stream, the rest to standard output.</summary>
public sealed class ConsoleLogger : ILogHandler
{
    [ThreadStatic] private static StringBuilder? builder;

    public void Init() { }

    public void Destroy() { }

    public void HandleLog(int entryIndex, LogEntry entry)
    {
        TextWriter stream = entry.level switch
        {
            <= LogLevel.Log => Console.Out,
            <= LogLevel.Error => Console.Error,
            _ => throw new ArgumentOutOfRangeException(nameof(entry), entry.level, "Unknown log level"),
        };
        builder ??= new StringBuilder();
        builder.Clear();
        builder.Append(entry.GetFullMessageTemp());
        if (entry.exception != null)
            builder.AppendLine().Append(entry.exception);
        LogConsole.WriteLine(stream, builder.ToString());
    }
}
