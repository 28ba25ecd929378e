/*
 * Turns an author's text into a value of the type that the caller asks for. Parse tries the types
 * with their own notation first and leaves the rest to the general conversion; durations go
 * through ParseDuration, which checks the form, and AddUp, which sums the pieces. Numbers and
 * dates are read with the invariant culture, so the machine's settings don't change the result.
 * Wrong builds the messages, which quote the text and name what was expected.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Kestrine.Baker;

/// <summary>Reads single values as authors write them.</summary>
public static partial class Values
{
    /// <summary>Reads a value of this type, or throws a <see cref="FormatException"/> that says what was expected.</summary>
    public static object Parse(string text, Type type)
    {
        if (type == typeof(string)) return text;
        if (type == typeof(bool))
            return text switch { "true" => true, "false" => false, _ => throw Wrong(text, "true or false") };
        if (type == typeof(TimeSpan)) return ParseDuration(text);
        // A date without a zone counts as UTC, and one with an offset is converted to UTC.
        if (type == typeof(DateTime))
            return DateTime.TryParse(
                text, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal, out var time)
                ? time : throw Wrong(text, "a date like 2026-01-05 or 2026-01-05T18:00");
        // TryParse also accepts numbers, so IsDefined is needed to reject one that belongs to no
        // member.
        if (type.IsEnum)
            return Enum.TryParse(type, text, out var member) && Enum.IsDefined(type, member)
                ? member : throw Wrong(text, "one of " + string.Join(", ", Enum.GetNames(type)));
        // A text with # that is no colour falls through to the conversion, which fails and reports
        // "a whole number or a colour".
        if (text.StartsWith('#') && type == typeof(int) && Vantor.Color.TryParse(text, out var colour))
            return ColourUtils.ToInt(colour);

        try
        {
            // The conversion would ignore a comma, and read 0,27 as 27.
            return text.Contains(',') ? throw new FormatException() : Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        }
        catch (OverflowException)
        {
            // The limits come from the type itself: 300 for a byte reports 0 to 255.
            var least = type.GetField("MinValue")!.GetValue(null);
            var most = type.GetField("MaxValue")!.GetValue(null);
            throw Wrong(text, $"a whole number from {least} to {most}");
        }
        catch (Exception e) when (e is FormatException or InvalidCastException)
        {
            var wanted =
                type == typeof(int) ? "a whole number or a colour"
                : type == typeof(uint) ? "a whole number from 0 up"
                : "a number";
            throw Wrong(text, wanted);
        }
    }

    /// <summary>Reads numbers with units, the largest unit first: 90s, 1d 12h, 250ms.</summary>
    static TimeSpan ParseDuration(string text)
    {
        var match = Duration().Match(text);
        if (!match.Success)
            throw Wrong(text, "a duration like 90s, 250ms or 1d 12h");
        try
        {
            return AddUp(match);
        }
        catch (OverflowException)
        {
            throw Wrong(text, $"shorter than {TimeSpan.MaxValue.Days}d");
        }
    }

    /// <summary>
    /// Each repetition in the pattern captures one number and one unit, so equal indexes belong
    /// together: "1.5h 30m" gives 2 hours.
    /// </summary>
    static TimeSpan AddUp(Match match)
    {
        var total = TimeSpan.Zero;
        for (var i = 0; i < match.Groups["number"].Captures.Count; i++)
        {
            var number = double.Parse(match.Groups["number"].Captures[i].Value, CultureInfo.InvariantCulture);
            total += match.Groups["unit"].Captures[i].Value switch
            {
                "d" => TimeSpan.FromDays(number),
                "h" => TimeSpan.FromHours(number),
                "m" => TimeSpan.FromMinutes(number),
                "s" => TimeSpan.FromSeconds(number),
                _ => TimeSpan.FromMilliseconds(number),
            };
        }
        // The sign applies to the whole sum: "-1d 12h" is minus 36 hours.
        return match.Groups["sign"].Success ? -total : total;
    }

    static FormatException Wrong(string text, string expected) => new($"\"{text}\" should be {expected}");

    /// <summary>
    /// Each number needs a unit, so a bare "90" doesn't match, while the space between pieces is
    /// optional.
    /// </summary>
    [GeneratedRegex(@"^(?<sign>-)?(?:(?<number>\d+(?:\.\d+)?)(?<unit>ms|[dhms])\s*)+$")]
    private static partial Regex Duration();
}
