using System.Globalization;
using System.Text.RegularExpressions;

namespace Kestrine.Baker.Checks;

/// <summary>
/// Checks that a language's id and transifexId are the same, since the game uses either, and that each offered language has every text,
/// with the same values as in English. A text that isn't translated yet is shown in English, which is an error only in a CI build.
/// </summary>
sealed partial class LanguageCheck : ContentCheck
{
    const string English = LangTranslator.FallbackLanguage;

    static readonly bool isTranslationRequired = Environment.GetEnvironmentVariable("CI") == "true";

    public override void Run(ContentSet content)
    {
        var languages = content.Texts.languages;
        foreach (var language in languages)
        {
            if (language.id != language.transifexId)
                content.Error(language, $"{language.id} must have the same transifexId");
            if (!IsOfCountry(language.defaultCulture) && !content.IsUnread(language, nameof(language.defaultCulture)))
                content.Error(language, $"{language.id} needs the culture of a country, like en-GB: numbers are written by it");
        }
        foreach (var file in Directory.GetFiles(Path.Combine(content.Folder, "texts"), "*.txt")
            .Where(file => !languages.Any(language => language.id == Path.GetFileNameWithoutExtension(file))))
            content.Add(new(file, 1, 1, "No language of the game has this file. There are "
                + string.Join(", ", languages.Select(static language => $"{language.id}.txt ({language.nativeName})"))
                + "; another one needs a row in config/LangConfig/languages.xml"));

        var offered = languages.Where(static language => language.enabled).ToList();
        var unfinished = content.Texts.translations
            .Select(text => (Text: text, Lacks: offered.Where(language => Find(text, language.id) is null).ToHashSet()))
            .Where(text => text.Lacks.Count > 0 && text.Lacks.Count < offered.Count).ToList();
        foreach (var (text, lacks) in unfinished) NameMissing(text, lacks);
        var tags = Path.Combine(content.Folder, "templates/text_tags.xml");
        string[] styles = File.Exists(tags)
            ? [.. StyleRow().Matches(File.ReadAllText(tags)).Select(static row => row.Groups["name"].Value)]
            : [];
        foreach (var text in content.Texts.translations) CheckValues(content, text, offered, styles);
        NameUnfilled(content);

        void NameMissing(Translation text, HashSet<LanguageConfig> lacks)
        {
            // If an id is misspelt in some languages, it looks like two texts, each in the languages that the other one lacks. The text in
            // fewer languages has the misspelt id.
            var others = unfinished.Where(other => other.Text != text && other.Lacks.Count + lacks.Count == offered.Count
                && !other.Lacks.Overlaps(lacks)).ToList();
            var meant = Typos.FindNearest(text.id, others.Select(static other => other.Text.id));
            var isRarer = lacks.Count * 2 > offered.Count || lacks.Count * 2 == offered.Count && Find(text, English) is null;
            if (meant != null && !isRarer) return;
            var has = offered.Except(lacks).ToList();
            if (meant != null)
                foreach (var language in has)
                    Add(language, $"No other language has a text \"{text.id}\"; did you mean {meant}?");
            else if (Find(text, English) is null)
                Add(has[0], $"\"{text.id}\" has no text in English: write it in en.txt, or take it out of "
                    + string.Join(", ", has.Select(static language => language.id + ".txt")));
            else
                foreach (var language in lacks)
                    content.Add(new(
                        GetFile(content, language.id), 1, 1, $"\"{text.id}\" has no text in {language.nativeName}", isTranslationRequired));

            void Add(LanguageConfig language, string problem) => AddAt(content, language.id, text.id, problem);
        }
    }

    /// <summary>Checks the values and tags of a text in every language.</summary>
    static void CheckValues(ContentSet content, Translation text, List<LanguageConfig> offered, string[] styles)
    {
        var english = Find(text, English);
        List<(LanguageConfig Language, string Text)> different = [];

        foreach (var language in offered)
        {
            if (Find(text, language.id) is not { } line) continue;
            if (OpenValue().IsMatch(line))
                AddAt(content, language.id, text.id, $"\"{text.id}\" has a [ without its ]: values are written [name]");
            if (FindOpenTag(line) is { } tag)
                AddAt(content, language.id, text.id, $"\"{text.id}\" has {tag}");
            foreach (var style in Style().Matches(line).Select(static tag => tag.Groups["name"].Value)
                .Where(style => !styles.Contains(style, StringComparer.OrdinalIgnoreCase)))
                AddAt(content, language.id, text.id, $"\"{text.id}\" names the style {style},"
                    + $" and templates/text_tags.xml has only {string.Join(", ", styles)}");
            if (english is not null && !ValuesIn(line).SetEquals(ValuesIn(english))) different.Add((language, line));
        }

        // If all other languages agree, the English text is reported as wrong.
        if (different.Count > 1 && different.Count == text.translations.Length - 1
            && different.TrueForAll(other => ValuesIn(other.Text).SetEquals(ValuesIn(different[0].Text))))
            AddAt(content, English, text.id, $"\"{text.id}\" has other values in English than in every other language:"
                + $" {Name(english!)}, not {Name(different[0].Text)}. The game fills them in by these names");
        else
            foreach (var (language, line) in different)
                AddAt(content, language.id, text.id, $"\"{text.id}\" has other values in {language.nativeName} than in English:"
                    + $" {Name(line)}, not {Name(english!)}. The game fills them in by these names");
    }

    /// <summary>
    /// Warns of values such as [name] that the game's source code never fills, since players would see them as they are written. Does
    /// nothing where the source code is missing.
    /// </summary>
    static void NameUnfilled(ContentSet content)
    {
        var sources = Path.Combine(content.Folder, "..", "src");
        if (!Directory.Exists(sources)) return;

        var filled = Directory.EnumerateFiles(sources, "*.cs", SearchOption.AllDirectories)
            .SelectMany(static file => FilledValue().Matches(File.ReadAllText(file)))
            .Select(static match => match.Groups["name"].Value).ToHashSet();

        foreach (var text in content.Texts.translations)
            foreach (var value in ValuesIn(Find(text, English) ?? "").Where(static value => value.StartsWith('[')))
            {
                var name = value[1..^1];
                // Some values are numbered: "feature1", "feature2".
                if (filled.Contains(name) || filled.Contains(name.TrimEnd("0123456789".ToCharArray()))) continue;

                var others = content.Texts.translations.SelectMany(static other => ValuesIn(Find(other, English) ?? ""))
                    .Select(static other => other.Trim('[', ']')).Where(filled.Contains).Distinct();
                var file = GetFile(content, English);
                content.Add(new(file, FindLine(file, text.id), 1, $"\"{text.id}\" has the value {value}, which the game never fills:"
                    + $" players would read it as it stands{Typos.Suggest(name, others)}", false));
            }
    }

    /// <summary>Describes the first tag that lacks its end or its beginning. Null if there is none.</summary>
    static string? FindOpenTag(string text)
    {
        List<string> open = [];
        foreach (Match tag in Tag().Matches(text))
        {
            var name = tag.Groups["name"].Value;
            if (!tag.Value.EndsWith('>')) return $"a {tag.Value} without its >";
            if (tag.Groups["end"].Length == 0)
            {
                open.Add(tag.Value);
                continue;
            }

            var start = open.FindLastIndex(other => Tag().Match(other).Groups["name"].Value == name);
            if (start < 0) return $"a {tag.Value} that closes nothing: <{name}> must stand before it";
            open.RemoveAt(start);
        }

        return open.Count > 0 ? $"{open[0]} without its end: write </{Tag().Match(open[0]).Groups["name"].Value}> where it stops" : null;
    }

    static string? Find(Translation text, string language) => Array.Find(text.translations, line => line.key == language)?.value;

    static string GetFile(ContentSet content, string language) => Path.Combine(content.Folder, "texts", language + ".txt");

    static void AddAt(ContentSet content, string language, string id, string problem)
    {
        var file = GetFile(content, language);
        content.Add(new(file, FindLine(file, id), 1, problem));
    }

    static int FindLine(string file, string id) =>
        1 + File.ReadLines(file).TakeWhile(line => line.Split('=')[0].Trim() != id).Count();

    static HashSet<string> ValuesIn(string text) => [.. Value().Matches(text).Select(static match => match.Value)];

    static string Name(string text) => ValuesIn(text) is { Count: > 0 } values ? string.Join(' ', values) : "none";

    [GeneratedRegex(@"\[\w+\]|<link=\w+>")] private static partial Regex Value();

    /// <summary>A value's name as it stands in the game's code: "name", "[name]", or the beginning of $"name{number}".</summary>
    [GeneratedRegex(@"""\[?(?<name>\w+)(\]?""|\{)")] private static partial Regex FilledValue();

    /// <summary>Tags that need an end. Other words between &lt; and &gt; are shown as they are.</summary>
    [GeneratedRegex(@"<(?<end>/?)(?<name>b|i|color|size|style|link)\b[^<>]*>?", RegexOptions.IgnoreCase)]
    private static partial Regex Tag();

    [GeneratedRegex(@"<style=""?(?<name>[\w-]+)", RegexOptions.IgnoreCase)] private static partial Regex Style();

    [GeneratedRegex(@"<Style Name=""(?<name>[^""]+)")] private static partial Regex StyleRow();

    [GeneratedRegex(@"\[[^\]]*(\[|$)")] private static partial Regex OpenValue();

    static bool IsOfCountry(string culture)
    {
        try
        {
            return culture != "" && !CultureInfo.GetCultureInfo(culture).IsNeutralCulture;
        }
        catch (CultureNotFoundException)
        {
            return false;
        }
    }
}
