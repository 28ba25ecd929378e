namespace Kestrine.Game.App;

/// <summary>The system's language as support knows it.</summary>
public static class LocaleKeysMap
{
    static readonly HashSet<string> Known =
    [
        "af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl", "en", "et", "fo", "fi", "fr", "de", "el", "he", "hu", "is", "id",
        "it", "ja", "ko", "lv", "lt", "no", "pl", "pt", "ro", "ru", "hr", "sk", "sl", "es", "sv", "th", "tr", "uk", "vi",
    ];

    public static string GetSystemIso6391Key(string fallback) => GetIso6391Key(Engine.Platform.Facts.Locale) ?? fallback;

    internal static string? GetIso6391Key(string locale)
    {
        locale = locale.ToLowerInvariant();
        var language = locale.Split('-', '_', '@', '.')[0] switch
        {
            "nb" or "nn" => "no",
            "sr" or "bs" => "hr",
            var other => other,
        };
        if (!Known.Contains(language)) return null;
        if (language != "zh") return language;
        return locale.Contains("hk") ? "zh-hk" : locale.Contains("cn") || locale.Contains("hans") ? "zh-cn" : "zh-tw";
    }
}
