using System.Globalization;
using System.Runtime.CompilerServices;

namespace Quillon.Base.Text;

/// <summary>
/// A growable text buffer, for log lines, translations and on-screen counters. Numbers are written into it without creating strings. Not
/// thread-safe.
/// </summary>
public class CharArray
{
    static readonly uint[] PowTens =
        [1, 10, 100, 1_000, 10_000, 100_000, 1_000_000, 10_000_000, 100_000_000, 1_000_000_000];

    [ThreadStatic] static CharArray? shared;

    public static readonly IEqualityComparer<char> CaseInsensitiveInvariantComparer = new CaseInsensitiveInvariantCharComparer();
    public static readonly IEqualityComparer<char> CaseSensitiveOrdinalComparer = EqualityComparer<char>.Default;

    protected readonly IAllocator<char> allocator;
    protected char[] chars;
    protected int length;
    string? stringCache;

    public CharArray(IAllocator<char>? allocatorIn = null) : this(32, allocatorIn) { }

    public CharArray(string value, IAllocator<char>? allocatorIn = null) : this(value.Length, allocatorIn) => Write(value);

    public CharArray(int capacity, IAllocator<char>? allocatorIn = null)
    {
        allocator = allocatorIn ?? new HeapAllocator<char>();
        chars = allocator.Allocate(capacity);
    }

    /// <summary>
    /// A buffer that all code on this thread shares. Each access empties it, so its text must be used before the next access.
    /// </summary>
    public static CharArray CleanShared
    {
        get
        {
            shared ??= new CharArray(1024);
            shared.Length = 0;
            return shared;
        }
    }

    public int Length
    {
        get => length;
        set
        {
            Reserve(Math.Max(0, value - length));
            length = value;
        }
    }

    /// <summary>The buffer's own array. Its first <see cref="Length"/> characters are the text.</summary>
    public char[] Chars => chars;

    /// <summary>The buffer's own array, with a '\0' after the text unless the array is full.</summary>
    public char[] CharsNullTerminated
    {
        get
        {
            if (length < chars.Length)
                chars[length] = '\0';
            return chars;
        }
    }

    public ReadOnlySpan<char> Span => chars.AsSpan(0, length);

    public CharArray Write(string? value) => Write(value.AsSpan());

    public CharArray Write(string? value, int index, int len = -1)
    {
        if (value == null) return this;
        return Write(len < 0 ? value.AsSpan(index) : value.AsSpan(index, len));
    }

    public CharArray Write(char[]? value) => Write(value.AsSpan());

    public CharArray Write(char[]? value, int index, int len = -1)
    {
        if (value == null) return this;
        return Write(len < 0 ? value.AsSpan(index) : value.AsSpan(index, len));
    }

    public CharArray Write(ReadOnlySpan<char> value)
    {
        Reserve(value.Length);
        value.CopyTo(chars.AsSpan(length));
        length += value.Length;
        return this;
    }

    public CharArray Write(char value)
    {
        Reserve(1);
        chars[length++] = value;
        return this;
    }

    public CharArray WriteRepeated(char value, int numTimes)
    {
        if (numTimes <= 0) return this;
        Reserve(numTimes);
        chars.AsSpan(length, numTimes).Fill(value);
        length += numTimes;
        return this;
    }

    public CharArray WriteRaw(int number, int padWithZeroesTo = 0) => WriteRaw((long)number, padWithZeroesTo);

    public CharArray WriteRaw(long number, int padWithZeroesTo = 0) => number < 0
        ? Write('-').WriteRaw(unchecked((ulong)-number), padWithZeroesTo)
        : WriteRaw((ulong)number, padWithZeroesTo);

    public CharArray WriteRaw(uint number, int padWithZeroesTo = 0) => WriteRaw((ulong)number, padWithZeroesTo);

    /// <summary>Writes plain digits, whatever the culture.</summary>
    public CharArray WriteRaw(ulong number, int padWithZeroesTo = 0)
    {
        var size = Math.Max(1, Math.Max(DigitCount(number), padWithZeroesTo));
        Reserve(size);
        for (var i = length + size - 1; i >= length; i--, number /= 10)
            chars[i] = (char)('0' + number % 10);
        length += size;
        return this;
    }

    /// <summary>Writes the digits in groups of three, with the current culture's separator.</summary>
    public CharArray Write(ulong number)
    {
        var separator = NumberFormatInfo.CurrentInfo.NumberGroupSeparator;
        var digits = Math.Max(1, DigitCount(number));
        var size = digits + (digits - 1) / 3 * separator.Length;
        Reserve(size);

        var end = length + size;
        for (var i = 0; i < digits; i++, number /= 10)
        {
            if (i > 0 && i % 3 == 0)
            {
                end -= separator.Length;
                separator.CopyTo(0, chars, end, separator.Length);
            }
            chars[--end] = (char)('0' + number % 10);
        }

        length += size;
        return this;
    }

    // This is also used for all smaller integers. Without this overload, a long would be converted to float, which keeps only seven digits.
    public CharArray Write(long number) => number < 0
        ? Write(NumberFormatInfo.CurrentInfo.NegativeSign).Write(unchecked((ulong)-number))
        : Write((ulong)number);

    public CharArray Write(float number, int maxDecimalPlaces = 2, int minDecimalPlaces = 0) =>
        WriteFloat(number, maxDecimalPlaces, minDecimalPlaces, grouped: true);

    public CharArray WriteRaw(float number, int maxDecimalPlaces = 2, int minDecimalPlaces = 0) =>
        WriteFloat(number, maxDecimalPlaces, minDecimalPlaces, grouped: false);

    public CharArray WriteOrdinal(int num) => WriteRaw(num).Write(GetOrdinalPostfix(num));

    public CharArray WritePercent(float percent, int maxDecimalPlaces = 2, int minDecimalPlaces = 0) =>
        Write(percent * 100f, maxDecimalPlaces, minDecimalPlaces).Write('%');

    public static CharArray operator &(CharArray buffer, string? value) => buffer.Write(value);
    public static CharArray operator &(CharArray buffer, long value) => buffer.Write(value);
    public static CharArray operator &(CharArray buffer, ulong value) => buffer.Write(value);
    public static CharArray operator &(CharArray buffer, float value) => buffer.Write(value);

    /// <summary>Returns the English ending of an ordinal number: 1st, 22nd, 113th.</summary>
    public static string GetOrdinalPostfix(int num)
    {
        if (num % 100 is >= 11 and <= 13) return "th";
        return (num % 10) switch { 1 => "st", 2 => "nd", 3 => "rd", _ => "th" };
    }

    public void Clear()
    {
        Array.Clear(chars, 0, length);
        stringCache = null;
        length = 0;
    }

    /// <summary>Reverses a range, which includes both indices.</summary>
    public void Reverse(int startIndex, int endIndex)
    {
        stringCache = null;
        if (endIndex > startIndex)
            Array.Reverse(chars, startIndex, endIndex - startIndex + 1);
    }

    /// <summary>
    /// Moves a range, which includes both indices, to higher positions. The positions that it leaves keep their old content.
    /// </summary>
    public void Shift(int startIndex, int endIndex, int offset)
    {
        Reserve(Math.Max(0, endIndex + offset + 1 - length));
        Array.Copy(chars, startIndex, chars, startIndex + offset, endIndex - startIndex + 1);
        length = Math.Max(length, endIndex + offset + 1);
    }

    /// <summary>Overwrites a range with a character. The text's length doesn't change.</summary>
    public void Fill(int startIndex, int length, char setchar)
    {
        stringCache = null;
        for (var i = startIndex; i < startIndex + length; i++)
            chars[i] = setchar;
    }

    /// <summary>Returns the buffer's array to its allocator. Nothing must be written to the buffer afterwards.</summary>
    public void Release()
    {
        if (chars is not null) allocator.Deallocate(ref chars!);
    }

    public override string ToString() => stringCache ??= new string(chars, 0, length);

    public bool AreContentsEqual(CharArray? charArray) => charArray != null && Span.SequenceEqual(charArray.Span);

    /// <summary>Returns a hash that is the same in every run. The last '\0' and everything after it are ignored.</summary>
    public int GetHashCodeOfContents()
    {
        var zero = Span.LastIndexOf('\0');
        return StableHash.Of(zero < 0 ? Span : Span[..zero]);
    }

    public int Find(string word) => Find(word, 0, length, CaseSensitiveOrdinalComparer);

    public int Find(string word, IEqualityComparer<char> charComparer) => Find(word, 0, length, charComparer);

    public int FindIgnoreCase(string word) => Find(word, 0, length, CaseInsensitiveInvariantComparer);

    public int FindIgnoreCase(string word, int startIndex, int endIndex) =>
        Find(word, startIndex, endIndex, CaseInsensitiveInvariantComparer);

    /// <summary>Returns the first position of the word between the start and the exclusive end, or -1.</summary>
    public int Find(string word, int startIndex, int endIndex, IEqualityComparer<char> charComparer)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(startIndex);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(endIndex, length);
        for (var start = startIndex; start + word.Length <= endIndex; start++)
        {
            var matched = 0;
            while (matched < word.Length && charComparer.Equals(word[matched], chars[start + matched]))
                matched++;
            if (matched == word.Length) return start;
        }
        return -1;
    }

    public bool Exists(string word) => Find(word) != -1;

    public bool Exists(string word, IEqualityComparer<char> charComparer) => Find(word, charComparer) != -1;

    public bool ExistsIgnoreCase(string word) => FindIgnoreCase(word) != -1;

    public bool ExistsIgnoreCase(string word, int startIndex, int endIndex) => FindIgnoreCase(word, startIndex, endIndex) != -1;

    CharArray WriteFloat(float number, int maxDecimalPlaces, int minDecimalPlaces, bool grouped)
    {
        var magnitude = Math.Abs(number);
        if (!(magnitude < int.MaxValue)) return Write(number.ToString(CultureInfo.CurrentCulture));

        if (number < 0)
            Write('-');
        var whole = (uint)magnitude;
        var digits = Math.Max(1, DigitCount(whole));
        var width = grouped ? digits + (digits - 1) / 3 * NumberFormatInfo.CurrentInfo.NumberGroupSeparator.Length : digits;

        // A float has only about eight significant digits. Further ones would be meaningless.
        var fraction = (float)Math.Round((double)(magnitude - whole), Math.Max(0, 8 - width), MidpointRounding.ToEven);
        if (maxDecimalPlaces <= 0 || (fraction <= 0.000001f && minDecimalPlaces <= 0))
            return WriteWhole(whole, grouped);

        var places = Math.Min(Math.Max(maxDecimalPlaces, minDecimalPlaces), PowTens.Length - 1);
        var scaled = (uint)MathF.Round(PowTens[places] * fraction, MidpointRounding.ToEven);
        if (scaled >= PowTens[places])
        {
            whole++;
            scaled = 0;
        }
        for (; places > Math.Max(0, minDecimalPlaces) && scaled % 10 == 0; places--)
            scaled /= 10;

        WriteWhole(whole, grouped);
        return places == 0 ? this : Write(NumberFormatInfo.CurrentInfo.NumberDecimalSeparator).WriteRaw(scaled, places);
    }

    CharArray WriteWhole(uint whole, bool grouped) => grouped ? Write(whole) : WriteRaw(whole);

    static int DigitCount(ulong value)
    {
        var count = 0;
        for (; value != 0; value /= 10)
            count++;
        return count;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void Reserve(int count)
    {
        stringCache = null;
        if (length + count > chars.Length)
            Grow(length + count);
    }

    void Grow(int needed)
    {
        var old = chars;
        chars = allocator.Allocate(Math.Max(2 * old.Length, needed));
        old.CopyTo(chars, 0);
        allocator.Deallocate(ref old);
    }

    public sealed class CaseInsensitiveInvariantCharComparer : IEqualityComparer<char>
    {
        public bool Equals(char x, char y) => char.ToLowerInvariant(x) == char.ToLowerInvariant(y);
        public int GetHashCode(char obj) => char.ToLowerInvariant(obj).GetHashCode();
    }
}
