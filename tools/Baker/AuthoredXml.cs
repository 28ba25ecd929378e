using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Kestrine.Baker;

/// <summary>
/// Reads XML files that authors write. If a file can't be read, explains the mistake in simple words, and finds its place: the parser only
/// names the place where it gave up, often lines after the mistake.
/// </summary>
static partial class AuthoredXml
{
    /// <summary>Returns the file's root element. Null if the file can't be read. The reason is then among the findings.</summary>
    public static XElement? Load(ContentSet content, string file)
    {
        try
        {
            return XDocument.Load(new Uri(file).AbsoluteUri, LoadOptions.SetLineInfo | LoadOptions.SetBaseUri).Root;
        }
        catch (XmlException e)
        {
            content.Add(Explain(file, e));
            content.LacksFiles = true;
            return null;
        }
    }

    static Finding Explain(string file, XmlException e)
    {
        var text = File.ReadAllText(file);
        var line = Math.Max(1, e.LineNumber);
        var column = Math.Max(1, e.LinePosition);
        var before = text[..Math.Min(text.Length, GetOffset(text, line) + column - 1)];
        if (WrongEnd().Match(e.Message) is { Success: true } wrong)
            return new(file, int.Parse(wrong.Groups["line"].Value), int.Parse(wrong.Groups["column"].Value) - 1,
                NotClosed(wrong.Groups["name"].Value) + $" before the </{wrong.Groups["other"].Value}> in line {line}");
        if (e.Message.StartsWith("Name cannot begin with the '<'", StringComparison.Ordinal)
            && before.LastIndexOf('<') is >= 0 and var start)
            return At(start, NotClosed(Name().Match(before, start + 1).Value));
        if (e.Message.StartsWith("'<'", StringComparison.Ordinal) && before.LastIndexOf('"') is >= 0 and var quote)
            return At(quote, "What begins here has no second \" behind it, or a < in it, which is written &lt;");
        if (Ampersand().IsMatch(e.Message))
            return new(file, line, column, "A & is written &amp; here");
        if (e.Message.StartsWith("Name cannot begin", StringComparison.Ordinal) && before.EndsWith('<'))
            return new(file, line, column, "A name must follow the < at once. In a text, < is written &lt;");
        if (e.Message.StartsWith("Name cannot begin", StringComparison.Ordinal)
            || e.Message.Contains("Expecting whitespace", StringComparison.Ordinal))
            return new(file, line, column, "A space is missing before this, or a \" further ahead in the line");
        if (Unclosed().Match(e.Message).Groups["name"].Value is { Length: > 0 } unclosed
            && Regex.Match(text, $@"<{Regex.Escape(unclosed)}[\s>]", RegexOptions.RightToLeft) is { Success: true } last)
            return At(last.Index, NotClosed(unclosed));
        return new(file, line, column, Position().Replace(e.Message, "").ReplaceLineEndings(" "));

        Finding At(int offset, string problem) =>
            new(file, 1 + text.AsSpan(0, offset).Count('\n'), offset - text.LastIndexOf('\n', offset), problem);
    }

    static string NotClosed(string name) => $"The element {name} that begins here isn't closed: it ends with />, or with </{name}>";

    static int GetOffset(string text, int line)
    {
        var offset = 0;
        for (; line > 1; line--) offset = text.IndexOf('\n', offset) + 1;
        return offset;
    }

    [GeneratedRegex(
        @"^The '(?<name>.+)' start tag on line (?<line>\d+) position (?<column>\d+) does not match the end tag of '(?<other>.+)'")]
    private static partial Regex WrongEnd();

    [GeneratedRegex("EntityName|undeclared entity|expected token is ';'")] private static partial Regex Ampersand();

    [GeneratedRegex(@"elements are not closed: (?<name>[^,.\s]+)")] private static partial Regex Unclosed();

    [GeneratedRegex(@"\G[^\s/>]*")] private static partial Regex Name();

    [GeneratedRegex(@" Line \d+, position \d+\.$")] private static partial Regex Position();
}
