namespace Kestrine.Game.UI.Texts;

/// <summary>The languages a player can choose, and translators for texts with values in them.</summary>
public static class TamberLang
{
    /// <summary>Comma-separated ids of the languages allowed in this version of the game. Empty allows all.</summary>
    const string OverriddenAllowedLanguageIds = "";

    static readonly List<TamberLangTranslator> translatorPool = [];
    static List<LanguageConfig>? availableLanguages;

    public static IReadOnlyList<LanguageConfig> AvailableLanguages
    {
        get
        {
            if (availableLanguages != null) return availableLanguages;
            Logger.LogCh("Lang", "Creating Available languages on the fly as the cache is null");
            return GetAvailableLanguagesForLangConfig(Config.LangConfig);
        }
    }

    /// <summary>Sets the texts and the language. Called again whenever new texts have been loaded.</summary>
    public static void Init(LangConfig config, IPrefsStorage prefs, Func<string?>? deviceLanguage = null)
    {
        availableLanguages = GetAvailableLanguagesForLangConfig(config);
        Lang.Init(config, prefs, deviceLanguage ?? GetDeviceLanguage);
        // Translators in use keep the texts that they have.
        translatorPool.Clear();
    }

    public static List<LanguageConfig> GetAvailableLanguagesForLangConfig(LangConfig? config)
    {
        var allowed = GetOverriddenAllowedLanguageIds();
        List<LanguageConfig> available = [.. config?.languages.Where(
            language => language is { enabled: true } && allowed?.Contains(language.transifexId) != false) ?? []];
        if (available.Count == 0)
            Logger.ErrorCh("Lang", 0, "There are no available languages");
        return available;
    }

    /// <summary>Returns the ids of the allowed languages. Null allows all.</summary>
    public static string[]? GetOverriddenAllowedLanguageIds() =>
        OverriddenAllowedLanguageIds.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
            is { Length: > 0 } ids ? ids : null;

    /// <summary>Returns the device's language if the game supports it, or else English.</summary>
    public static string GetDeviceLanguage()
    {
        var locale = Engine.Platform.Facts.Locale;
        var available = AvailableLanguages;
        return available.FirstOrDefault(language => language.id == locale)?.id
            ?? available.FirstOrDefault(language => language.id == locale.Split('-', '_')[0])?.id
            ?? "en";
    }

    /// <summary>Returns the language's name as its speakers call it, even if there is no text for it yet.</summary>
    public static string GetName(LanguageConfig language) => Lang.Tran("language-" + language.id, language.nativeName);

    public static TamberLangTranslator GetTranslator(string? id)
    {
        foreach (var translator in translatorPool)
            if (translator.Free) return translator.Setup(id);
        var added = new TamberLangTranslator();
        translatorPool.Add(added);
        return added.Setup(id);
    }

    public static TamberLangTranslator GetTranslator(Translation? entry) => GetTranslator(entry?.id);
}
