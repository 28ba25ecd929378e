using System.Collections.Concurrent;

namespace Vantor;

public enum LogKind { Error = 0, Assert = 1, Warning = 2, Info = 3, Exception = 4 }

public readonly record struct EngineLogEntry(LogKind Kind, string Message, string StackTrace);

/// <summary>
/// The engine's own log, which is also written to standard error. Exceptions in its listeners are only written there: if they were logged,
/// the listeners would fail again.
/// </summary>
public static class EngineLog
{
    static readonly ConcurrentQueue<EngineLogEntry> ForMain = new();

    /// <summary>Raised for each entry, on the thread that logs it.</summary>
    public static event Action<EngineLogEntry>? Written;
    /// <summary>Raised for each entry on the main thread, in the next frame.</summary>
    public static event Action<EngineLogEntry>? WrittenOnMain;

    public static void Info(string message) => Write(LogKind.Info, message, "");
    public static void Warning(string message) => Write(LogKind.Warning, message, "");
    public static void Error(string message) => Write(LogKind.Error, message, Environment.StackTrace);
    public static void Exception(Exception e, string? context = null) =>
        Write(
            LogKind.Exception, $"{(context is null ? "" : context + ": ")}{e.GetType().Name}: {e.Message}",
            e.InnerException is null ? e.StackTrace ?? "" : e.ToString());

    static void Write(LogKind kind, string message, string stack)
    {
        var entry = new EngineLogEntry(kind, message, stack);
        LogConsole.WriteLine(
            Console.Error, kind is LogKind.Info or LogKind.Warning ? $"[{kind}] {message}" : $"[{kind}] {message}\n{stack}");
        Raise(Written, entry);
        if (WrittenOnMain is not null) ForMain.Enqueue(entry);
    }

    internal static void Pump()
    {
        while (ForMain.TryDequeue(out var entry)) Raise(WrittenOnMain, entry);
    }

    internal static void Reset()
    {
        Written = null;
        WrittenOnMain = null;
        ForMain.Clear();
    }

    static void Raise(Action<EngineLogEntry>? listeners, EngineLogEntry entry)
    {
        if (listeners is null) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(entry); }
            catch (Exception e) { LogConsole.WriteLine(Console.Error, $"A log listener failed: {e}"); }
        }
    }
}
