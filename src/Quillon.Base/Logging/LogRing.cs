using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Text;

namespace Quillon.Base.Logging;

/// <summary>
/// Keeps the newest entries in a fixed number of slots, combines repeated ones into one entry with a count, and passes each to the
/// handlers. Any thread may log. Handlers run outside the locks, on the logging thread, so they may log themselves.
/// </summary>
public sealed class LogRing : IDisposable
{
    public const int DefaultMessageCapacity = 256;
    /// <summary>
    /// The maximum number of message buffers that are allocated in advance. More would cost time at the start without saving any later.
    /// </summary>
    const int MostBuffersBeforehand = 1028;

    [ThreadStatic] static List<ILogHandler>? currentLogHandlers;

    readonly Lock ringLock = new();
    // This lock may be taken while the ring lock is held. The opposite order could cause a deadlock.
    readonly Lock poolLock = new();
    readonly Stack<CharArray> charArrayPool = new();
    volatile ILogHandler[] logHandlers;
    LogEntry[]? circularLog;
    int latestIndex = -1;

    public Func<CharArray> CharArrayAllocator = () => new CharArray(DefaultMessageCapacity);
    public Func<LogEntry, bool> ShouldRecordStack = entry => entry.level > LogLevel.Warn;
    /// <summary>Whether recorded call stacks contain file names and line numbers.</summary>
    public bool StackTraceFileLine = true;

    public LogRing(ILogHandler[]? newLogHandlers, int logRingSize = 1024)
    {
        logHandlers = newLogHandlers ?? [];
        foreach (var handler in logHandlers)
            handler.Init();
        ClearLogRing(logRingSize);
    }

    public ILogHandler[] LogHandlers => logHandlers;

    public void AddHandler(ILogHandler handler)
    {
        handler.Init();
        lock (ringLock) logHandlers = [.. logHandlers, handler];
    }

    public void RemoveHandler(ILogHandler handler)
    {
        lock (ringLock) logHandlers = [.. logHandlers.Where(other => other != handler)];
        handler.Destroy();
    }

    public int CircularLogLength => circularLog?.Length ?? 0;

    /// <summary>An empty message buffer from the pool. It returns to the pool when the message is logged.</summary>
    public CharArray Start => GetCharArray;

    public CharArray GetCharArray
    {
        get
        {
            lock (poolLock)
                if (charArrayPool.TryPop(out var pooled)) return pooled;
            return CharArrayAllocator();
        }
    }

    public void Debug(CharArray message, string? channel = null) =>
        EndMessageInternal(message, LogLevel.Debug, channel, skipStackFrames: 2);

    public void Info(CharArray message, string? channel = null) =>
        EndMessageInternal(message, LogLevel.Info, channel, skipStackFrames: 2);

    public void Log(CharArray message, string? channel = null) =>
        EndMessageInternal(message, LogLevel.Log, channel, skipStackFrames: 2);

    public void Warn(CharArray message, string? channel = null) =>
        EndMessageInternal(message, LogLevel.Warn, channel, skipStackFrames: 2);

    public void Error(CharArray message, int errorCode, string? channel = null) =>
        EndMessageInternal(message, LogLevel.Error, channel, errorCode: errorCode, skipStackFrames: 2);

    public void EndMessage(
        CharArray message, LogLevel level, string? channel, LogSource source = LogSource.Direct, int errorCode = 0,
        Exception? exception = null, int skipStackFrames = 0) =>
        EndMessageInternal(message, level, channel, source, errorCode, exception, skipStackFrames + 1);

    /// <summary>
    /// Adds an entry with this message. Also records the call stack if <see cref="ShouldRecordStack"/> returns true, and calculates a code
    /// for errors that have none.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public void EndMessageInternal(
        CharArray message, LogLevel level, string? channel, LogSource source = LogSource.Direct, int errorCode = 0,
        Exception? exception = null, int skipStackFrames = 0, string? stacktrace = null)
    {
        LogEntry entry = new()
        {
            timestamp = DateTime.Now,
            level = level,
            source = source,
            channel = channel,
            errorCode = errorCode,
            repetitions = 1,
            exception = exception,
            message = message,
        };

        if (ShouldRecordStack(entry))
        {
            if (stacktrace != null)
                message.Write("\nStack Track:").Write(stacktrace);
            entry.stackTrace = new StackTrace(skipStackFrames + 1, StackTraceFileLine);
        }

        entry.MaybeComputeErrorCode();
        AddLogEntry(entry);
    }

    public void AddLogEntry(LogEntry logEntry)
    {
        int index;
        lock (ringLock)
        {
            // The ring may be replaced and disposed while another thread logs into it.
            if (circularLog is not { } slots) return;
            if (latestIndex >= 0 && logEntry.IsDuplicateOf(slots[latestIndex % slots.Length]))
                logEntry.repetitions = slots[latestIndex % slots.Length].repetitions + 1;
            else
                latestIndex++;
            slots[latestIndex % slots.Length].CopyFrom(logEntry);
            index = latestIndex;
        }
        RunHandlers(index, logEntry);
        ReleaseCharArray(logEntry.message);
    }

    public void ReleaseCharArray(CharArray? message)
    {
        if (message == null) return;
        message.Length = 0;
        lock (poolLock)
            charArrayPool.Push(message);
    }

    public void Clear()
    {
        lock (ringLock)
            ClearLogContents();
    }

    /// <summary>Empties and resizes the ring. No other thread may log into it meanwhile.</summary>
    public void ClearLogRing(int newLength)
    {
        ClearLogContents();
        circularLog = new LogEntry[newLength];
        lock (poolLock)
            while (charArrayPool.Count < Math.Min(newLength + 4, MostBuffersBeforehand)) charArrayPool.Push(CharArrayAllocator());
    }

    public void Dispose()
    {
        foreach (var handler in logHandlers)
            handler.Destroy();
        lock (ringLock)
        {
            latestIndex = -1;
            circularLog = null;
        }
        lock (poolLock)
            charArrayPool.Clear();
    }

    public int GetLatestIndex()
    {
        lock (ringLock)
            return latestIndex;
    }

    public int GetEarliestIndex()
    {
        lock (ringLock)
            return latestIndex < 0 ? -1 : Math.Max(0, latestIndex - Slots.Length + 1);
    }

    public bool HaveLogEntry(int index)
    {
        lock (ringLock)
            return index >= 0 && index >= GetEarliestIndex() && index <= latestIndex;
    }

    /// <summary>
    /// Appends the line of the entry at an index. The ring is locked meanwhile, since another thread may be about to reuse the slot.
    /// </summary>
    public void AppendLogLine(StringBuilder text, int index)
    {
        lock (ringLock)
            text.AppendLine(GetLogLine(index).GetFullMessageTemp());
    }

    /// <summary>Returns the entry at an index. Its text may change at any time, since other threads reuse the message buffer.</summary>
    public LogEntry GetLogLine(int index)
    {
        lock (ringLock)
            return Slots[index % Slots.Length];
    }

    /// <summary>Copies an entry and its text into an entry that the caller owns. False if it is no longer in the ring.</summary>
    public bool TryRead(int index, ref LogEntry into)
    {
        lock (ringLock)
        {
            if (!HaveLogEntry(index)) return false;
            into.CopyFrom(Slots[index % Slots.Length]);
            return true;
        }
    }

    /// <summary>
    /// Finds the indices of all matching entries, oldest first. The predicate is called under the lock, so it must be quick.
    /// </summary>
    /// <param name="first">The index at which the search begins, usually the previous call's result.</param>
    /// <returns>The index at which the next search should begin.</returns>
    public int Find(Func<LogEntry, bool> isWanted, List<int> found, int first = 0)
    {
        // The lock is released after each block, so that other threads can log.
        const int block = 1024;
        for (var start = Math.Max(first, GetEarliestIndex()); ; start += block)
            lock (ringLock)
            {
                if (start > latestIndex) return latestIndex + 1;
                for (var i = Math.Max(start, GetEarliestIndex()); i <= Math.Min(latestIndex, start + block - 1); i++)
                    if (isWanted(Slots[i % Slots.Length])) found.Add(i);
            }
    }

    /// <summary>Returns an earlier entry, counted backwards from the newest one.</summary>
    public LogEntry GetLogLineReverse(int indexBackwardsFromLatest)
    {
        lock (ringLock)
            return Slots[(latestIndex + Slots.Length - indexBackwardsFromLatest) % Slots.Length];
    }

    public int GetLogSize() => Math.Min(latestIndex + 1, CircularLogLength);

    LogEntry[] Slots => circularLog ?? throw new ObjectDisposedException(nameof(LogRing));

    void RunHandlers(int index, LogEntry logEntry)
    {
        var running = currentLogHandlers ??= [];
        foreach (var handler in logHandlers)
        {
            // Skips a handler that logged from inside its own HandleLog.
            if (running.Contains(handler)) continue;
            running.Add(handler);
            try
            {
                handler.HandleLog(index, logEntry);
            }
            finally
            {
                running.Remove(handler);
            }
        }
    }

    void ClearLogContents()
    {
        latestIndex = -1;
        if (circularLog == null) return;
        foreach (ref var entry in circularLog.AsSpan())
        {
            ReleaseCharArray(entry.message);
            entry = default;
        }
    }
}
