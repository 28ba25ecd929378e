namespace Kestrine.Game.App;

/// <summary>Compares version numbers such as 1.2.10.</summary>
public static class VersionCompare
{
    public static int[] ParseVersion(string? version) => [.. (version ?? "").Split('.').Select(ParseSegment)];

    /// <summary>Converts a part of a version to a number. All characters except digits are ignored.</summary>
    public static int ParseSegment(string? piece) =>
        (piece ?? "").Where(char.IsAsciiDigit).Aggregate(0, static (number, digit) => unchecked(number * 10 + digit - '0'));

    /// <summary>Returns a negative number if the first version is older.</summary>
    public static int Compare(string? a, string? b) => Compare(ParseVersion(a), ParseVersion(b));

    /// <summary>Compares two versions part by part. If all their common parts are equal, the longer version is newer.</summary>
    public static int Compare(int[] a, int[] b) =>
        a.AsSpan().CommonPrefixLength(b) is var same && same < Math.Min(a.Length, b.Length) ? a[same] - b[same] : a.Length - b.Length;
}
