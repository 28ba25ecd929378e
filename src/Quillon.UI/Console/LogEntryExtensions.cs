using System.Text;

namespace Quillon.UI.Console;

/// <summary>Formats log entries for the console.</summary>
public static class LogEntryExtensions
{
    /// <summary>Maximum number of characters that are shown of an entry. Longer texts would take too long to lay out.</summary>
    public const int VantorMaxStringLength = 16_000;
    public const string DefaultChannelName = " - ";

    static readonly Color[] levelColors =
        [new(0.62f, 0.82f, 0.62f), new(1, 0.87f, 0.87f), new(0.94f, 1, 0.78f), new(1, 0.47f, 0.47f), new(1, 0.133f, 0.133f)];

    public static string GetVantorLimitedMessage(this LogEntry entry)
    {
        var text = entry.message is { } message ? message.Span : [];
        return text[..Math.Min(text.Length, VantorMaxStringLength)].ToString();
    }

    /// <summary>Returns an entry's line for the built-in view. All channel names take the same width, which aligns the texts.</summary>
    public static string GetZephConsoleMessage(this LogEntry entry, bool includeChannel)
    {
        CharArray line = new(512);
        if (entry.repetitions < 2) line.WriteLogTime(entry.timestamp);
        else line.Write(entry.repetitions).Write(" x ");
        line.Write('-');
        if (includeChannel) line.Write($"{entry.channel,-10}".AsSpan(0, 10)).Write('-');
        var text = entry.message is { } message ? message.Span : [];
        return line.Write(text[..Math.Min(text.Length, VantorMaxStringLength - line.Length)]).ToString();
    }

    public static string GetChannel(this LogEntry entry) => string.IsNullOrEmpty(entry.channel) ? DefaultChannelName : entry.channel;

    public static Color GetColorForLevel(this LogEntry entry) => levelColors[entry.level <= LogLevel.Error ? (int)entry.level : 0];

    public static string GetMessageToShowInLog(this LogEntry entry, bool includeRepeats) =>
        (includeRepeats && entry.repetitions > 1 ? $"{entry.repetitions}x " : $"{entry.timestamp:T}-") + entry.GetVantorLimitedMessage();

    /// <summary>Returns the recorded call stack, with a line for each call. Null if there is none.</summary>
    public static string? DescribeStack(this LogEntry entry)
    {
        if (entry.stackTrace is null) return null;
        StringBuilder lines = new();
        foreach (var frame in entry.stackTrace.GetFrames())
        {
            lines.Append(Path.GetFileNameWithoutExtension(frame.GetFileName())).Append(":\t").Append(frame.GetMethod());
            if (frame.GetFileLineNumber() is > 0 and var line) lines.Append(" @ ").Append(line);
            lines.Append('\n');
        }
        return lines.ToString();
    }
}
