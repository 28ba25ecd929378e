namespace Quillon.Serialisation;

public static class ConfigUtils
{
    /// <summary>
    /// Compares texts as people sort them: numbers are compared by their value, so item2 comes before item10, and upper and lower case are
    /// equal.
    /// </summary>
    public static int NaturalSortCompare(string a, string b)
    {
        int i = 0, j = 0;
        while (i < a.Length && j < b.Length)
        {
            var order = char.IsAsciiDigit(a[i]) && char.IsAsciiDigit(b[j])
                ? ParseNumberAtIndex(a, i, out i).CompareTo(ParseNumberAtIndex(b, j, out j))
                : char.ToLowerInvariant(a[i++]) - char.ToLowerInvariant(b[j++]);
            if (order != 0) return order;
        }
        return j < b.Length ? -1 : i < a.Length ? 1 : 0;
    }

    /// <param name="end">The index after the last digit.</param>
    public static double ParseNumberAtIndex(string text, int start, out int end)
    {
        double number = 0;
        for (end = start; end < text.Length && char.IsAsciiDigit(text[end]); end++) number = number * 10 + (text[end] - '0');
        return number;
    }
}
