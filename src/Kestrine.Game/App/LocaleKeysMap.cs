using Kestrine.Online.SignIn;

namespace Kestrine.Game.App;

/// <summary>Converts the device's or the player's language to the codes that the help desk and the account service use.</summary>
public static class LocaleKeysMap
{
    static readonly HashSet<string> Known =
    [
        "af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl", "en", "et", "fo", "fi", "fr", "de", "el", "he", "hu", "is", "id",
        "it", "ja", "ko", "lv", "lt", "no", "pl", "pt", "ro", "ru", "hr", "sk", "sl", "es", "sv", "th", "tr", "uk", "vi",
    ];

    public static string GetSystemIso6391Key(string fallback) => GetIso6391Key(GetLocale()) ?? fallback;

    public static string GetLocale() => Engine.Platform.Facts.Locale;

    /// <summary>
    /// Returns the player's language for the account service's window. English if the service doesn't support that language.
    /// </summary>
    public static Language GetHarrowbyIdLang() => Config.GameConfig.HYIDLanguage.Locales
        .Where(static row => row.GameLocale?.transifexId == Lang.Language)
        .Select(static row => row.HYLanguage switch
        {
            HYLanguage.English => Language.English,
            HYLanguage.French => Language.French,
            HYLanguage.German => Language.German,
            HYLanguage.Spanish => Language.Spanish,
            HYLanguage.Italian => Language.Italian,
            HYLanguage.Portuguese => Language.Portuguese,
            HYLanguage.Russian => Language.Russian,
            HYLanguage.Japanese => Language.Japanese,
            HYLanguage.Chinese => Language.Chinese,
            HYLanguage.Korean => Language.Korean,
            _ => null,
        }).FirstOrDefault(static language => language is not null) ?? Language.English;

    /// <summary>Returns the help desk's id of the player's language, or of English if the help desk doesn't support the language.</summary>
    public static int GetZendeskLang() => Config.GameConfig.ZendeskLanguageTable.Locales
        .Where(static row => row.GameLocale?.transifexId == Lang.Language)
        .Select(static row => row.ZendeskLanguage switch
        {
            ZendeskLanguage.English => 10,
            ZendeskLanguage.French => 14,
            ZendeskLanguage.German => 15,
            ZendeskLanguage.Italian => 21,
            ZendeskLanguage.Japanese => 22,
            ZendeskLanguage.Portuguese => 28,
            ZendeskLanguage.Russian => 30,
            ZendeskLanguage.Spanish => 34,
            ZendeskLanguage.SimplifiedChinese => 40,
            ZendeskLanguage.TraditionalChinese => 41,
            _ => (int?)null,
        }).FirstOrDefault(static language => language is not null) ?? 10;

    /// <summary>Returns the part of a locale before its "@": "de" for "de@euro".</summary>
    public static string GetLocaleCode(string locale)
    {
        if (locale.Length == 0) return "";
        var end = locale.IndexOf('@');
        var code = (end > 0 ? locale[..end] : locale).Replace("\"", "");
        if (code.Length != 2) Logger.InfoCh("Config", "Unknown locale -", code);
        return code;
    }

    /// <summary>Returns the language's code, or null if the language is unknown.</summary>
    public static string? GetIso6391Key(string locale)
    {
        locale = locale.ToLowerInvariant();
        var language = locale.Split('-', '_', '@', '.')[0] switch
        {
            "nb" or "nn" => "no",
            "sr" or "bs" => "hr",
            var other => other,
        };
        return Known.Contains(language) ? ProcessKeyFromIso6391(language, locale) : null;
    }

    /// <summary>Adds the region to the code for Chinese, whose script depends on it.</summary>
    static string ProcessKeyFromIso6391(string key, string locale) =>
        key != "zh" ? key
        : locale.Contains("hk") ? "zh-hk"
        : locale.Contains("cn") || locale.Contains("hans") ? "zh-cn"
        : "zh-tw";
}
