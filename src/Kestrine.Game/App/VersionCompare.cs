namespace Kestrine.Game.App;

/// <summary>Which of two versions with dots is newer.</summary>
public static class VersionCompare
{
    public static int[] ParseVersion(string? version) => [.. (version ?? "").Split('.').Select(ParseSegment)];

    /// <summary>Only its digits count.</summary>
    public static int ParseSegment(string? piece) =>
        (piece ?? "").Where(char.IsAsciiDigit).Aggregate(0, static (number, digit) => unchecked(number * 10 + digit - '0'));

    /// <summary>Below zero when the first is older.</summary>
    public static int Compare(string? a, string? b) => Compare(ParseVersion(a), ParseVersion(b));

    /// <summary>The difference of the first numbers that differ, or else that of the lengths.</summary>
    public static int Compare(int[] a, int[] b) =>
        a.AsSpan().CommonPrefixLength(b) is var same && same < Math.Min(a.Length, b.Length) ? a[same] - b[same] : a.Length - b.Length;
}
