namespace Kestrine.Game.Commands;

/// <summary>
/// Finds the difference between two records that should be equal. Compares their bytes, and shows the difference as JSON.
/// </summary>
public sealed class TesselObjectDiffer
{
    static readonly char[] breaks = [',', '[', ']', '{', '}'];

    public string CustomFailureFormat = "<color=red><b>{0}</b></color>";
    public int JsonMaxDiffLength = 64;
    public int JsonPrintPreLength = 64;
    public int JsonPrintPostLength = 32;
    public Action<string, string>? ErrorCallback;

    /// <summary>Returns a description of the difference, or null if the records are equal.</summary>
    public string? FindDifferenceBetween(ProtoItem first, ProtoItem second)
    {
        string? text = null;
        TestBinaries(first, second, null, null, (a, b) =>
            text = $"Found differences:\nFirst json part: {a}\nSecond json part: {b}");
        return text;
    }

    /// <summary>
    /// Returns whether both records have the same bytes. If not, the callback gets the differing parts of their JSON, or empty texts if
    /// their JSON is equal.
    /// </summary>
    public bool TestBinaries(
        ProtoItem first, ProtoItem second, byte[]? cachedFirstBinary, byte[]? cachedSecondBinary,
        Action<string, string>? customErrorCallback)
    {
        if ((cachedFirstBinary ?? first.ToBytes()).AsSpan().SequenceEqual(cachedSecondBinary ?? second.ToBytes())) return true;
        var a = TesselJson.Serialize(first);
        var b = TesselJson.Serialize(second);
        var start = FindDiffFromStart(a, b);
        var end = FindDiffFromEnd(a, b);
        var callback = customErrorCallback ?? ErrorCallback;
        if (start >= 0 && end >= 0)
            callback?.Invoke(GenerateDifference(a, start, end), GenerateDifference(b, start, end));
        else
            callback?.Invoke("", "");
        return false;
    }

    /// <summary>Returns the index of the first difference, or -1 for equal texts.</summary>
    public static int FindDiffFromStart(string a, string b)
    {
        var same = a.AsSpan().CommonPrefixLength(b);
        return same == a.Length && same == b.Length ? -1 : same;
    }

    /// <summary>Returns the number of equal characters at the end, or -1 for equal texts. 0 if one text ends with the other.</summary>
    public static int FindDiffFromEnd(string a, string b)
    {
        var shorter = Math.Min(a.Length, b.Length);
        for (var i = 0; i < shorter; i++)
            if (a[^(i + 1)] != b[^(i + 1)]) return i;
        return a.Length == b.Length ? -1 : 0;
    }

    /// <summary>Returns a part of the JSON around the difference, in which the differing value is marked.</summary>
    public string GenerateDifference(string json, int fromStart, int fromEnd)
    {
        var lastBreak = json.Length == 0 ? -1 : json.LastIndexOfAny(breaks, Math.Min(fromStart, json.Length - 1));
        var nextBreak = json.IndexOfAny(breaks, json.Length - fromEnd);
        var start = lastBreak + 1;
        var end = nextBreak < 0 ? json.Length - 1 : nextBreak;
        var before = Math.Min(fromStart, JsonPrintPreLength);
        var beforeStart = Math.Max(0, start - before);
        var length = Math.Min(Math.Min(Math.Max(0, end - start), JsonMaxDiffLength), json.Length - start);
        var after = start + length;
        return json.Substring(beforeStart, Math.Min(before, start - beforeStart))
            + string.Format(System.Globalization.CultureInfo.InvariantCulture, CustomFailureFormat, json.Substring(start, length))
            + json.Substring(after, Math.Min(JsonPrintPostLength, json.Length - after));
    }
}
