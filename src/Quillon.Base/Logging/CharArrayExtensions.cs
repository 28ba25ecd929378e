using System.Text;

namespace Quillon.Base.Logging;

public static class CharArrayExtensions
{
    /// <summary>Writes the time of day with milliseconds: 14:03:07.042.</summary>
    public static CharArray WriteLogTime(this CharArray charArray, DateTime dateTime) => charArray
        .WriteRaw(dateTime.Hour, 2).Write(':')
        .WriteRaw(dateTime.Minute, 2).Write(':')
        .WriteRaw(dateTime.Second, 2).Write('.')
        .WriteRaw(dateTime.Millisecond, 3);

    /// <summary>Returns the position of a word, ignoring case, or -1. Much faster than comparing one character after the other.</summary>
    public static int FindSequenceIgnoreCase(this CharArray buffer, string word) =>
        buffer.Span.IndexOf(word, StringComparison.OrdinalIgnoreCase);

    public static CharArray Write(this CharArray charArray, object? o) => charArray.Write(o == null ? "NULL" : o.ToString());

    /// <summary>Writes the values with single spaces between them.</summary>
    public static CharArray WriteValues(this CharArray charArray, ReadOnlySpan<object?> values)
    {
        for (var i = 0; i < values.Length; i++)
        {
            if (i > 0)
                charArray.Write(' ');
            charArray.Write(values[i]);
        }
        return charArray;
    }

    /// <summary>Returns a hash that is the same in every run. The first '\0' and everything after it are ignored.</summary>
    public static int GetStableMessageHash(this CharArray message) => GetStableMessageHash(message.Span);

    public static int GetStableMessageHash(this CharArray message, int start, int end) => GetStableMessageHash(message.Span[start..end]);

    public static int GetStableMessageHash(this string str) => GetStableMessageHash(str.AsSpan());

    public static int GetStableMessageHash(this string str, int start, int end) => GetStableMessageHash(str.AsSpan(start, end - start));

    public static StringBuilder Append(this StringBuilder sb, CharArray charArray) => sb.Append(charArray.Span);

    public static StringBuilder AppendLine(this StringBuilder sb, CharArray charArray) => sb.Append(charArray.Span).AppendLine();

    static int GetStableMessageHash(ReadOnlySpan<char> text)
    {
        var zero = text.IndexOf('\0');
        return StableHash.Of(zero < 0 ? text : text[..zero]);
    }
}
