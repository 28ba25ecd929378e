using System.Runtime.CompilerServices;

namespace Quillon.Base.Logging;

/// <summary>
/// The process's log. Usually, callers pass values, which are written with spaces between them. Where nothing may be allocated, callers
/// write the message into a buffer from <see cref="Start"/>, and pass this buffer instead.
/// </summary>
public static class Logger
{
    /// <summary>Used while no other ring is installed.</summary>
    public static LogRing FallbackLogRing = new([new ConsoleLogger()], 8);

    static LogRing? ring = new([new ConsoleLogger()], 8);

    public static LogRing Ring
    {
        get => ring ?? FallbackLogRing;
        set => ring = value;
    }

    /// <summary>Installs a ring with these handlers. Must be called at start-up, before other threads log.</summary>
    public static void Init(ILogHandler[] newLogHandlers, int logRingSize = 1024) => SetRing(new LogRing(newLogHandlers, logRingSize));

    public static void SetRing(LogRing ringIn)
    {
        ring?.Dispose();
        ring = ringIn;
    }

    public static void Destroy()
    {
        try
        {
            ring?.Dispose();
        }
        catch (Exception e)
        {
            LogConsole.WriteLine("Failed to destroy log ring: " + e.Message);
        }
        ring = null;
    }

    public static void Clear() => Ring.Clear();

    // The methods below are never inlined, since an entry may record its call stack, which also determines an error's code.

    // Messages that the caller writes into a buffer

    /// <summary>An empty buffer from the ring's pool. It returns to the pool when the message is logged.</summary>
    public static CharArray Start => Ring.GetCharArray;

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void EndMessage(
        CharArray message, LogLevel level, string? channel, LogSource source = LogSource.Direct, int errorCode = 0,
        Exception? exception = null, int skipStackFrames = 1) =>
        Ring.EndMessageInternal(message, level, channel, source, errorCode, exception, skipStackFrames + 1);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Debug(CharArray message, string? channel = null) => End(message, LogLevel.Debug, channel);
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Info(CharArray message, string? channel = null) => End(message, LogLevel.Info, channel);
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Log(CharArray message, string? channel = null) => End(message, LogLevel.Log, channel);
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Warn(CharArray message, string? channel = null) => End(message, LogLevel.Warn, channel);
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Warn(CharArray message, int errorCode, string? channel = null) => End(message, LogLevel.Warn, channel, errorCode);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Error(CharArray message, int errorCode, string? channel = null) => End(message, LogLevel.Error, channel, errorCode);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Error(CharArray message, int errorCode, Exception? exception, string? channel = null) =>
        End(message, LogLevel.Error, channel, errorCode, exception);

    // Messages that consist of values

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Debug(params ReadOnlySpan<object?> values) => End(Start.WriteValues(values), LogLevel.Debug, null);
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Info(params ReadOnlySpan<object?> values) => End(Start.WriteValues(values), LogLevel.Info, null);
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Log(params ReadOnlySpan<object?> values) => End(Start.WriteValues(values), LogLevel.Log, null);
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Warn(params ReadOnlySpan<object?> values) => End(Start.WriteValues(values), LogLevel.Warn, null);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Error(int errorCode, params ReadOnlySpan<object?> values) =>
        End(Start.WriteValues(values), LogLevel.Error, null, errorCode);

    // The same for messages that belong to a channel

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void DebugCh(string? channel, params ReadOnlySpan<object?> values) =>
        End(Start.WriteValues(values), LogLevel.Debug, channel);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void InfoCh(string? channel, params ReadOnlySpan<object?> values) =>
        End(Start.WriteValues(values), LogLevel.Info, channel);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void LogCh(string? channel, params ReadOnlySpan<object?> values) =>
        End(Start.WriteValues(values), LogLevel.Log, channel);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void WarnCh(string? channel, params ReadOnlySpan<object?> values) =>
        End(Start.WriteValues(values), LogLevel.Warn, channel);

    /// <summary>Logs an error that the game survives, as a warning. Because of its code, it is still sent to the remote log.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void WarnWithCode(string? channel, int errorCode, params ReadOnlySpan<object?> values) =>
        End(Start.WriteValues(values), LogLevel.Warn, channel, errorCode);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void ErrorCh(string? channel, int errorCode, params ReadOnlySpan<object?> values) =>
        End(Start.WriteValues(values), LogLevel.Error, channel, errorCode);

    // Helpers for texts

    /// <summary>Returns the values' texts with single spaces between them. For null, only the space is added.</summary>
    public static string GetStringOf(params ReadOnlySpan<object?> objects) => string.Join(' ', objects);

    /// <summary>
    /// Returns a code 9AAABBBBB: BBBBB is a hash of the whole text, AAA is a hash of its first ten characters, or 000 if it isn't longer.
    /// </summary>
    public static int CreateErrorHash(string? logString)
    {
        const int lowest = 900_000_000;
        if (logString == null) return lowest;
        var beginning = logString.Length > 10 ? Magnitude(logString.GetStableMessageHash(0, 10), 1000) : 0;
        return lowest + beginning * 100_000 + Magnitude(logString.GetStableMessageHash(), 100_000);
    }

    static int Magnitude(int hash, int limit) => (int)(Math.Abs((long)hash) % limit);

    [MethodImpl(MethodImplOptions.NoInlining)]
    static void End(CharArray message, LogLevel level, string? channel, int errorCode = 0, Exception? exception = null) =>
        Ring.EndMessageInternal(message, level, channel, LogSource.Direct, errorCode, exception, skipStackFrames: 2);
}
