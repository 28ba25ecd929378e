using System.Globalization;
using System.Text.RegularExpressions;

namespace Kestrine.Baker.Checks;

/// <summary>
/// A language is found by its id in some places and by its transifexId in others, and texts by either. A language that is
/// offered has every text, and each with the values that the English one has. Until somebody has translated a text, its English is shown:
/// that is an error only where all is checked.
/// </summary>
sealed partial class LanguageCheck : ContentCheck
{
    static readonly bool isTranslationRequired = Environment.GetEnvironmentVariable("CI") == "true";

    public override void Run(ContentSet content)
    {
        foreach (var language in content.Texts.languages)
        {
            if (language.id != language.transifexId)
                content.Error(language, $"{language.id} must have the same transifexId");
            if (!IsOfCountry(language.defaultCulture))
                content.Error(language, $"{language.id} needs the culture of a country, like en-GB: numbers are written by it");
            if (!language.enabled) continue;
            var file = Path.Combine(content.Folder, "texts", $"{language.id}.txt");
            foreach (var text in content.Texts.translations)
            {
                if (Array.Find(text.translations, line => line.key == language.id && OpenValue().IsMatch(line.value)) != null)
                    content.Add(new(file, FindLine(file, text.id), 1, $"\"{text.id}\" has a [ without its ]: values are written [name]"));
                var line = text.translations.FirstOrDefault(line => line.key == language.id);
                var english = text.translations.FirstOrDefault(static line => line.key == "en");
                if (line is null)
                    content.Add(new(file, 1, 1, $"\"{text.id}\" has no text in {language.nativeName}", isTranslationRequired));
                else if (english is not null && !ValuesIn(line.value).SetEquals(ValuesIn(english.value)))
                    content.Add(new(
                        file, FindLine(file, text.id), 1,
                        $"\"{text.id}\" has other values in {language.nativeName} than in English: \"{Name(line.value)}\", not"
                        + $" \"{Name(english.value)}\". The game fills them in by these names"));
            }
        }
    }

    static int FindLine(string file, string id) =>
        1 + File.ReadLines(file).TakeWhile(line => line.Split('=')[0].Trim() != id).Count();

    static HashSet<string> ValuesIn(string text) => [.. Value().Matches(text).Select(static match => match.Value)];

    static string Name(string text) => string.Join(' ', ValuesIn(text));

    [GeneratedRegex(@"\[\w+\]|<link=\w+>")] private static partial Regex Value();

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
