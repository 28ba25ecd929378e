namespace Vantor;

public enum LogKind { Error = 0, Assert = 1, Warning = 2, Info = 3, Exception = 4 }

public readonly record struct LogEntry(LogKind Kind, string Message, string StackTrace);

/// <summary>The engine's own log. Listeners that throw are dropped from that entry, never logged back.</summary>
public static class Log
{
    /// <summary>Raised on the thread that logs.</summary>
    public static event Action<LogEntry>? Written { add => throw null!; remove => throw null!; }
    /// <summary>Raised on the main thread, in the next frame.</summary>
    public static event Action<LogEntry>? WrittenOnMain { add => throw null!; remove => throw null!; }

    public static void Info(string message) => throw null!;
    public static void Warning(string message) => throw null!;
    public static void Error(string message) => throw null!;
    public static void Exception(Exception e, string? context = null) => throw null!;
}
