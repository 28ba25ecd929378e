namespace Kestrine.Model.Languages;

/// <summary>Finds texts by their ids, in the player's language or else in English.</summary>
public sealed class LangTranslator(LangConfig config)
{
    public const string FallbackLanguage = "en";

    /// <summary>Called for every id that has no text.</summary>
    public Action<LangConfig, string?, string?>? OnMissingKey { get; set; }

    public string? Translate(string? id, string? fallback)
    {
        if (config.GetTranslationById(id) is { } translation) return Translate(translation, fallback);
        OnMissingKey?.Invoke(config, id, fallback);
        return string.IsNullOrEmpty(fallback) ? id : fallback;
    }

    public string? Translate(Translation? translation, string? fallback)
    {
        if (translation is null) return fallback;
        var text = FindLangString(translation);
        return string.IsNullOrEmpty(text) ? fallback ?? translation.id : text;
    }

    public bool HasTran(string? id) =>
        config.GetTranslationById(id) is { } translation && FindKey(translation.translations, Lang.Language) is not null;

    /// <summary>Returns the text in the player's language, even if it is empty. If there is none, returns the English text.</summary>
    static string? FindLangString(Translation translation) =>
        (FindKey(translation.translations, Lang.Language) ?? FindKey(translation.translations, FallbackLanguage))?.value;

    static LangStrings? FindKey(LangStrings[] strings, string key)
    {
        foreach (var line in strings)
            if (line.key == key) return line;
        return null;
    }
}
