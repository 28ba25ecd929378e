namespace Quillon.Base.Text;

public static class CharArrayExtensions
{
    /// <summary>Writes a duration with at most two units: 2d 5h, 12m 5s.</summary>
    public static CharArray Write(this CharArray str, TimeSpan timespan, string? fallbackString = null, bool cutoffSeconds = false)
    {
        if (fallbackString != null && timespan < TimeSpan.Zero) return str.Write(fallbackString);
        if (timespan.Days >= 1) return Pair(str, timespan.Days, 'd', timespan.Hours, 'h');
        if (timespan.Hours >= 1) return Pair(str, timespan.Hours, 'h', timespan.Minutes, 'm');
        if (cutoffSeconds) return str.Write(timespan.Minutes).Write('m');
        return timespan.Minutes > 0
            ? str.Write(timespan.Minutes).Write("m ").Write(timespan.Seconds).Write('s')
            : str.Write(timespan.Seconds).Write('s');
    }

    /// <summary>Appends the text with its bracketed placeholders replaced.</summary>
    public static CharArray WriteReplaced(
        this CharArray str, string delimitedString, CharReplacer replacements,
        CharReplacer.DelimiterType delimiterType = CharReplacer.DelimiterType.SquareBracket)
    {
        replacements.WriteReplacedTo(str, delimitedString, delimiterType);
        return str;
    }

    public static CharArray WriteReplaced(
        this CharArray str, string delimitedString, Dictionary<string, string?> replacements,
        CharReplacer.DelimiterType delimiterType = CharReplacer.DelimiterType.SquareBracket)
    {
        CharReplacer.Write(str, delimitedString, new TextReplacements(replacements), delimiterType);
        return str;
    }

    readonly struct TextReplacements(Dictionary<string, string?> texts) : IReplacements
    {
        public bool TryWrite(ReadOnlySpan<char> key, CharArray target)
        {
            foreach ((var name, var text) in texts)
            {
                if (text == null || !key.SequenceEqual(name)) continue;
                target.Write(text);
                return true;
            }
            return false;
        }
    }

    static CharArray Pair(CharArray str, int large, char largeUnit, int small, char smallUnit)
    {
        str.Write(large).Write(largeUnit);
        return small >= 1 ? str.Write(' ').Write(small).Write(smallUnit) : str;
    }
}
