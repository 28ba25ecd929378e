/*
 * Writes ordinals and time spans by picking a text id, getting its pattern from Lang.Tran, and
 * filling in placeholders such as [num]. The English pattern in the code serves as fallback if the
 * text is missing. The stopwatch format uses no texts and writes digits directly. The patterns
 * share one replacer per thread, which is cleared before each use.
 */
namespace Kestrine.Model.Languages;

public enum TimeFormat
{
    /// <summary>A time in its two largest units, as in 2d 3h.</summary>
    Friendly,
    /// <summary>A time in all of its units, as in 3:04.005.</summary>
    StopWatch,
}

/// <summary>Appends numbers and times to a buffer, in the format of the player's language.</summary>
public static class LocalisedWriters
{
    /// <summary>
    /// Has no initialiser, because that would run for just one thread. Clean creates the object on
    /// a thread's first use.
    /// </summary>
    [ThreadStatic] static CharReplacer? replacer;

    public static CharArray WriteLocOrdinal(this CharArray target, int num)
    {
        // The last two digits are tested before the last one, so that 111 gives "111th" but 121
        // gives "121st" in English. Only 1 itself uses "ordinal-first", which falls back to the
        // text of "ordinal-1".
        var (id, fallback) = (num % 100, num % 10) switch
        {
            _ when num == 1 => ("ordinal-first", Lang.Tran("ordinal-1", "[num]st")), // In French, 1er but 21e
            (11 or 12 or 13, _) => ("ordinal-4", "[num]th"),
            (_, 1) => ("ordinal-1", "[num]st"),
            (_, 2) => ("ordinal-2", "[num]nd"),
            (_, 3) => ("ordinal-3", "[num]rd"),
            _ => ("ordinal-4", "[num]th"),
        };
        return target.WriteReplaced(Lang.Tran(id, fallback), Clean.Bind("num", num));
    }

    public static CharArray WriteLocTimeSpan(this CharArray target, TimeSpan span, TimeFormat format) => format switch
    {
        TimeFormat.Friendly => WriteFriendly(target, span),
        TimeFormat.StopWatch => WriteStopWatch(target, span),
        _ => throw new ArgumentOutOfRangeException("tf"),
    };

    static CharArray WriteFriendly(CharArray target, TimeSpan span)
    {
        // A second unit is written only if it directly follows the largest and isn't zero: 2 days
        // and 5 minutes give "2d". Fractions of a second are cut off, so 0.9 seconds give "0s".
        // The parts of a negative span are never 1 or more, so -90 seconds reach the last case and
        // give "-90s".
        return span switch
        {
            { Days: >= 1, Hours: >= 1 } => Pair("day-hour", "[day]d [hour]h", "day", span.Days, "hour", span.Hours),
            { Days: >= 1 } => Single("day", "[day]d", span.Days),
            { Hours: >= 1, Minutes: >= 1 } => Pair("hour-minute", "[hour]h [minute]m", "hour", span.Hours, "minute", span.Minutes),
            { Hours: >= 1 } => Single("hour", "[hour]h", span.Hours),
            { Minutes: >= 1, Seconds: >= 1 } =>
                Pair("minute-second", "[minute]m [second]s", "minute", span.Minutes, "second", span.Seconds),
            { Minutes: >= 1 } => Single("minute", "[minute]m", span.Minutes),
            _ => Single("second", "[second]s", (int)span.TotalSeconds),
        };

        CharArray Single(string unit, string fallback, int value) =>
            target.WriteReplaced(Lang.Tran(unit, fallback), Clean.Bind(unit, value));

        CharArray Pair(string id, string fallback, string large, int largeValue, string small, int smallValue) =>
            target.WriteReplaced(Lang.Tran(id, fallback), Clean.Bind(large, largeValue).Bind(small, smallValue));
    }

    static CharArray WriteStopWatch(CharArray target, TimeSpan span)
    {
        if (span < TimeSpan.Zero)
            target.Write('-');
        // All parts of a negative span are negative, so without this each would bring its own
        // minus sign.
        span = span.Duration();
        if (span.Days != 0)
            target.WriteRaw(span.Days).Write(':').WriteRaw(span.Hours, 2).Write(':');
        else if (span.Hours != 0)
            target.WriteRaw(span.Hours).Write(':');
        // Minutes are written even if zero: 4.005 seconds give "00:04.005", and a day more gives
        // "1:00:00:04.005".
        return target.WriteRaw(span.Minutes, 2).Write(':').WriteRaw(span.Seconds, 2).Write('.').WriteRaw(span.Milliseconds, 3);
    }

    /// <summary>
    /// Separate from the Values of a LangParamTranslation, so a time span written while such a text
    /// is being filled in doesn't erase its values.
    /// </summary>
    static CharReplacer Clean
    {
        get
        {
            replacer ??= new();
            replacer.Clear();
            return replacer;
        }
    }
}
