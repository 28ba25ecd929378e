namespace Quillon.Base.Logging;

/// <summary>Refers to an entry of the current ring. The reference becomes invalid when the entry is overwritten.</summary>
public struct LogEntryReference(int logIndex = -1)
{
    // The index is stored increased by one, so that a default reference refers to no entry.
    int indexPlusOne = logIndex + 1;

    public readonly int LogIndex => indexPlusOne - 1;

    public void Clear() => indexPlusOne = 0;

    public readonly bool HasValue => Logger.Ring.HaveLogEntry(LogIndex);

    public readonly LogEntry Value => Logger.Ring.GetLogLine(LogIndex);

    public static explicit operator int(LogEntryReference reference) => reference.LogIndex;
    public static explicit operator LogEntryReference(int logIndex) => new(logIndex);
    public static implicit operator bool(LogEntryReference reference) => reference.HasValue;
    public static implicit operator LogEntry?(LogEntryReference reference) => reference.HasValue ? reference.Value : null;
}
