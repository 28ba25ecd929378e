using System.Globalization;
using System.Text;

namespace Quillon.Hosting.Performance.Writers;

/// <summary>Writes a report as one line of JSON in plain ASCII.</summary>
static class PerfJson
{
    /// <summary>
    /// Up to 2^53, a double holds every integer exactly. Many JSON readers parse numbers as
    /// doubles, so AppendValue writes longs beyond this limit as strings to keep their digits.
    /// </summary>
    const long LargestExact = 1L << 53;

    public static byte[] WriteLine(Dictionary<string, object> fields)
    {
        StringBuilder line = new("{\"@perf\":{");
        var isFirst = true;
        foreach (var (name, value) in fields)
        {
            if (!isFirst) line.Append(',');
            isFirst = false;
            AppendText(line, name);
            line.Append(':');
            AppendValue(line, value);
        }
        // AppendText has escaped the characters outside ASCII, which this encoding would otherwise
        // replace with question marks.
        return Encoding.ASCII.GetBytes(line.Append("}}\n").ToString());
    }

    static void AppendValue(StringBuilder line, object value)
    {
        switch (value)
        {
            case string text: AppendText(line, text); break;
            case bool flag: line.Append(flag ? "true" : "false"); break;
            // This case and the two for non-finite numbers must stay ahead of the general number
            // case, which matches these values too. JSON has no notation for NaN or infinity,
            // hence null.
            case long and (> LargestExact or < -LargestExact):
                AppendText(line, ((long)value).ToString(CultureInfo.InvariantCulture));
                break;
            case float number when !float.IsFinite(number): line.Append("null"); break;
            case double number when !double.IsFinite(number): line.Append("null"); break;
            case int or long or float or double: line.Append(CultureInfo.InvariantCulture, $"{value}"); break;
            case Array items:
                line.Append('[');
                for (var i = 0; i < items.Length; i++)
                {
                    if (i > 0) line.Append(',');
                    AppendValue(line, items.GetValue(i)!);
                }
                line.Append(']');
                break;
            default: throw new ArgumentException($"A report can't hold a {value.GetType().Name}.");
        }
    }

    static void AppendText(StringBuilder line, string text)
    {
        line.Append('"');
        foreach (var c in text)
            switch (c)
            {
                case '"': line.Append("\\\""); break;
                case '\\': line.Append("\\\\"); break;
                case '\b': line.Append("\\b"); break;
                case '\t': line.Append("\\t"); break;
                case '\n': line.Append("\\n"); break;
                case '\f': line.Append("\\f"); break;
                case '\r': line.Append("\\r"); break;
                case < ' ' or > '~': line.Append(CultureInfo.InvariantCulture, $"\\u{(int)c:X4}"); break;
                default: line.Append(c); break;
            }
        line.Append('"');
    }
}
