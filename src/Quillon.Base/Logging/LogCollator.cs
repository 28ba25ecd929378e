using System.Text;

namespace Quillon.Base.Logging;

/// <summary>Writes the latest log entries as text, for reports.</summary>
public static class LogCollator
{
    public const string DefaultGapString = "...";

    const int ReportedMessages = 200;

    [ThreadStatic] static List<int>? tempUsedIndices;

    /// <summary>The maximum number of entries of each level in a report.</summary>
    public sealed class CollaterConfig
    {
        public int MaxDebug = 20;
        public int MaxInfo = 20;
        public int MaxLog = 20;
        public int MaxWarning = 20;
        public int MaxError = 20;

        internal int MaxOf(LogLevel level) => level switch
        {
            LogLevel.Debug => MaxDebug,
            LogLevel.Info => MaxInfo,
            LogLevel.Log => MaxLog,
            LogLevel.Warn => MaxWarning,
            LogLevel.Error => MaxError,
            _ => throw new ArgumentOutOfRangeException(nameof(level), level, "Unknown log level"),
        };
    }

    /// <summary>
    /// Returns a whole report: the message, the newest entries, all errors, all warnings, and one channel's entries if requested.
    /// </summary>
    public static string Collate(string? messageStr, string? calloutLogChannel = null)
    {
        StringBuilder report = new();
        if (!string.IsNullOrEmpty(messageStr))
            report.AppendLine(messageStr).AppendLine();
        report.AppendLine("FULL LOG:\n");
        CollateLatestMessagesTo(report, ReportedMessages);

        var latest = Logger.Ring.GetLatestIndex();
        report.AppendLine("\n\nERRORS:\n");
        AppendWhere(report, latest, entry => entry.level == LogLevel.Error);
        report.AppendLine("\n\nWARNINGS:\n");
        AppendWhere(report, latest, entry => entry.level == LogLevel.Warn);
        if (!string.IsNullOrEmpty(calloutLogChannel))
        {
            report.AppendLine("\n").AppendLine(calloutLogChannel + " TIMELINE:\n");
            AppendWhere(report, latest, entry => string.Equals(entry.channel, calloutLogChannel, StringComparison.OrdinalIgnoreCase));
        }
        return report.ToString();
    }

    /// <summary>Appends the newest entry and up to <paramref name="numToCollate"/> entries before it, oldest first.</summary>
    public static void CollateLatestMessagesTo(StringBuilder msg, int numToCollate)
    {
        var ring = Logger.Ring;
        var latest = ring.GetLatestIndex();
        if (latest < 0) return;
        for (var i = Math.Max(ring.GetEarliestIndex(), latest - numToCollate); i <= latest; i++)
            ring.AppendLogLine(msg, i);
    }

    public static void CollateCountedMessages(StringBuilder msg, CollaterConfig maxes, string gapString = DefaultGapString) =>
        CollateCountedMessages(msg, Logger.Ring, maxes, gapString);

    /// <summary>Appends the newest entries of each level in the order of time. A line marks each gap where entries were left out.</summary>
    public static void CollateCountedMessages(StringBuilder msg, LogRing logRing, CollaterConfig maxes, string gapString = DefaultGapString)
    {
        var latest = logRing.GetLatestIndex();
        if (latest < 0) return;

        var chosen = tempUsedIndices ??= [];
        chosen.Clear();
        Span<int> taken = stackalloc int[(int)LogLevel.Error + 1];
        for (int i = latest, earliest = logRing.GetEarliestIndex(); i >= earliest; i--)
        {
            var level = logRing.GetLogLine(i).level;
            if (taken[(int)level]++ < maxes.MaxOf(level))
                chosen.Add(i);
        }

        for (var k = chosen.Count - 1; k >= 0; k--)
        {
            if (k < chosen.Count - 1 && chosen[k] != chosen[k + 1] + 1)
                msg.AppendLine(gapString);
            logRing.AppendLogLine(msg, chosen[k]);
        }
    }

    static void AppendWhere(StringBuilder report, int latest, Func<LogEntry, bool> wanted)
    {
        var ring = Logger.Ring;
        for (var i = Math.Max(0, ring.GetEarliestIndex()); i <= latest; i++)
            if (wanted(ring.GetLogLine(i)))
                ring.AppendLogLine(report, i);
    }
}
