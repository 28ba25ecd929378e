using System.Diagnostics;

namespace Quillon.Base.Logging;

public enum LogLevel : byte { Debug = 0, Info = 1, Log = 2, Warn = 3, Error = 4 }

public enum LogSource : byte
{
    Direct = 0,
    /// <summary>The entry was copied from the engine's log.</summary>
    VantorLog = 1,
}

/// <summary>One message of the log. Copies share the message buffer; <see cref="DeepCopy"/> has one of its own.</summary>
public struct LogEntry
{
    [ThreadStatic] static CharArray? tempFull;
    [ThreadStatic] static CharArray? tempHashCodeCharArray;

    public DateTime timestamp;
    public LogLevel level;
    public LogSource source;
    public string? channel;
    public int errorCode;
    /// <summary>How many times the entry was logged in succession.</summary>
    public uint repetitions;
    public Exception? exception;
    public StackTrace? stackTrace;
    public CharArray? message;

    /// <summary>Writes the entry as one line: time, level, channel, repetitions, text.</summary>
    public readonly void WriteFull(CharArray charArray)
    {
        WriteTimestamp(charArray);
        charArray.Write(' ');
        WriteLevelCharacter(charArray);
        charArray.Write('\t');
        WriteChannel(charArray);
        charArray.Write('\t');
        if (repetitions > 1)
            charArray.Write(repetitions).Write("x\t");
        if (message == null)
            charArray.Write("NULL");
        else
            charArray.Write(message.Span);
    }

    public readonly void WriteTimestamp(CharArray charArray) => charArray.WriteLogTime(timestamp);

    public readonly void WriteLevelCharacter(CharArray charArray)
    {
        if (level <= LogLevel.Error)
            charArray.Write("DILWE"[(int)level]);
    }

    public readonly void WriteChannel(CharArray charArray)
    {
        foreach (var c in channel.AsSpan())
            charArray.Write(char.ToUpperInvariant(c));
    }

    /// <summary>Returns the entry's line in this thread's scratch buffer, which the next call overwrites.</summary>
    public readonly CharArray GetFullMessageTemp()
    {
        tempFull ??= new CharArray(512);
        tempFull.Length = 0;
        WriteFull(tempFull);
        return tempFull;
    }

    /// <summary>
    /// Returns an error code from 900,000,000 on. Errors with the same call stack get the same code. Without a call stack, errors whose
    /// messages begin alike get the same code.
    /// </summary>
    public readonly int GetErrorHashCode()
    {
        int hash;
        if (stackTrace is { FrameCount: > 0 })
        {
            tempHashCodeCharArray ??= new CharArray();
            tempHashCodeCharArray.Length = 0;
            WriteStackTraceForHash(stackTrace, tempHashCodeCharArray);
            hash = tempHashCodeCharArray.GetStableMessageHash();
        }
        else
            hash = message == null ? 0 : message.GetStableMessageHash(0, Math.Min(10, message.Length));
        return 900_000_000 + Math.Abs(hash % 100_000_000);
    }

    public void MaybeComputeErrorCode()
    {
        if (level > LogLevel.Warn && errorCode == 0)
            errorCode = GetErrorHashCode();
    }

    public readonly bool IsDuplicateOf(in LogEntry previousLine) =>
        level == previousLine.level
        && errorCode == previousLine.errorCode
        && channel == previousLine.channel
        && (message == null ? previousLine.message == null : message.AreContentsEqual(previousLine.message));

    /// <summary>Copies all fields. The text is copied into this entry's own buffer.</summary>
    public void CopyFrom(in LogEntry source)
    {
        var own = message;
        this = source;
        if (source.message == null) return;
        own ??= new CharArray(source.message.Length);
        own.Length = 0;
        message = own.Write(source.message.Span);
    }

    public readonly LogEntry DeepCopy()
    {
        var copy = this;
        copy.message = message == null ? null : new CharArray().Write(message.Span);
        return copy;
    }

    static void WriteStackTraceForHash(StackTrace stack, CharArray text)
    {
        foreach (var frame in stack.GetFrames())
        {
            text.Write(frame.GetFileName()).Write(':').Write(frame.GetFileLineNumber()).Write(':').Write(frame.GetFileColumnNumber());
            if (frame.GetMethod() is { } method)
            {
                text.Write('\t').Write(method.Name);
                foreach (var parameter in method.GetParameters())
                    text.Write(parameter.ParameterType.FullName);
            }
            text.Write('\t').Write(frame.GetILOffset()).Write('\n');
        }
    }
}
