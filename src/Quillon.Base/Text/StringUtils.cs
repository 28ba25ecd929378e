using System.Text;
using System.Text.RegularExpressions;

namespace Quillon.Base.Text;

/// <summary>Splits texts at a separator together with the white space around it, and converts them to and from base64.</summary>
public static partial class StringUtils
{
    public static string[] SplitByHyphen(string? str) => Split(str, Hyphen());
    public static string[] SplitByPoint(string? str) => Split(str, Point());
    public static string[] SplitByComma(string? str) => Split(str, Comma());
    public static string[] SplitByPipe(string? str) => Split(str, Pipe());
    public static string[] SplitByColon(string? str) => Split(str, Colon());
    public static string[] SplitBySemicolon(string? str) => Split(str, Semicolon());

    public static List<int> SplitToIntByComma(string? str) => [.. SplitByComma(str).Select(int.Parse)];

    public static List<float> SplitToFloatByComma(string? str) => [.. SplitByComma(str).Select(float.Parse)];

    public static string? ToBase64(string? str) =>
        string.IsNullOrEmpty(str) ? str : Convert.ToBase64String(Encoding.UTF8.GetBytes(str));

    public static string? FromBase64(string? str) =>
        string.IsNullOrEmpty(str) ? str : Encoding.UTF8.GetString(Convert.FromBase64String(str));

    static string[] Split(string? str, Regex separator) =>
        string.IsNullOrEmpty(str) ? [] : separator.Split(str.Trim());

    [GeneratedRegex(@"\s*-\s*")] private static partial Regex Hyphen();
    [GeneratedRegex(@"\s*\.\s*")] private static partial Regex Point();
    [GeneratedRegex(@"\s*,\s*")] private static partial Regex Comma();
    [GeneratedRegex(@"\s*\|\s*")] private static partial Regex Pipe();
    [GeneratedRegex(@"\s*:\s*")] private static partial Regex Colon();
    [GeneratedRegex(@"\s*;\s*")] private static partial Regex Semicolon();
}
