using System.Globalization;

namespace Kestrine.Baker.Checks;

/// <summary>A language is found by its id in some places and by its transifexId in others, and texts by either.</summary>
sealed class LanguageCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        foreach (var language in content.Texts.languages)
        {
            if (language.id != language.transifexId)
                content.Error(language, $"{language.id} must have the same transifexId");
            if (!IsOfCountry(language.defaultCulture))
                content.Error(language, $"{language.id} needs the culture of a country, like en-GB: numbers are written by it");
            if (!language.enabled)
                continue;
            foreach (var text in content.Texts.translations.Where(text => !text.translations.Any(line => line.key == language.id)))
                content.Error(language, $"\"{text.id}\" has no text in {language.nativeName}");
        }
    }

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
