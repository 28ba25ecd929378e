using System.Globalization;
using System.Text;

namespace Kestrine.Automation.Reports;

/// <summary>Formats entries of the run's log.</summary>
public static class TrialwickLogUtils
{
    const string Line = "-----------------";

    public static string GetLogDate(TrialwickLogger.LogData entry) => entry.Date.ToString("[HH:mm:ss.fff]", CultureInfo.InvariantCulture);
    public static string GetLogType(TrialwickLogger.LogData entry) => entry.IsError ? "[Error]" : entry.IsWarning ? "[Warning]" : "";
    public static string GetLogContextInfo(TrialwickLogger.LogData entry) => entry.Step?.ContextInfo ?? "";
    public static string GetLogContextText(TrialwickLogger.LogData entry) => entry.Step?.ContextText ?? "";

    public static string GenerateLogfileLog(TrialwickLogger.LogData entry) => GetLogDate(entry) + GenerateTestmoLog(entry);
    public static string GenerateTestmoLog(TrialwickLogger.LogData entry) =>
        $" {GetLogType(entry)} {GetLogContextInfo(entry)}: {entry.Log}";

    /// <summary>Returns the errors and warnings, each with the messages right before it.</summary>
    /// <param name="breaksFirst">
    /// Whether a line break precedes each plain message instead of following it. Errors then have additional breaks around them.
    /// </param>
    public static string GenerateHtml(IReadOnlyList<TrialwickLogger.LogData> entries, bool breaksFirst)
    {
        StringBuilder html = new();
        for (var i = 0; i < entries.Count; i++)
        {
            var entry = entries[i];
            if (!entry.IsError && !entry.IsWarning) continue;

            for (var before = Math.Max(0, i - 5); before < i; before++)
            {
                if (entries[before].IsError || entries[before].IsWarning) continue;
                if (breaksFirst) html.Append("<br>");
                html.Append(Encode(entries[before]));
                if (!breaksFirst) html.Append("<br>");
            }

            if (entry.IsError)
            {
                if (breaksFirst) html.Append("<br>");
                html.Append("<br>" + Line + "<br><mark class=\"marker-red\">Error: ").Append(Encode(entry)).Append("</mark><br>" + Line);
                if (breaksFirst) html.Append("<br>");
            }
            else html.Append("<br>Warning: ").Append(Encode(entry));
        }
        return html.ToString();
    }

    /// <summary>Escapes HTML, since text that looks like a tag would vanish.</summary>
    static string Encode(TrialwickLogger.LogData entry) =>
        GenerateTestmoLog(entry).Replace("&", "&amp;").Replace("<", "&lt;").Replace(">", "&gt;");
}
