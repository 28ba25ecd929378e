/*
 * Holds localisation data that links the game's languages and texts to other identifiers.
 * HYIDLocales pairs an HYLanguage with a LanguageConfig, NativeLangLocale does so with a string,
 * and NativeLang pairs a string key with a Translation. LocalisationSettings gathers the font
 * overrides by language.
 */
namespace Kestrine.Model.Languages;

/// <summary>
/// HYIDLocales stores these values in its data, so a number that is changed or reused would make
/// existing data point to another language.
/// </summary>
public enum HYLanguage : short
{
    English = 0,
    French = 1,
    German = 2,
    Spanish = 3,
    Italian = 4,
    Dutch = 5,
    Norwegian = 6,
    Portuguese = 7,
    Turkish = 8,
    Russian = 9,
    Japanese = 10,
    Chinese = 11,
    Korean = 12,
    Farsi = 13,
    Arabic = 14,
    ChineseTraditional = 15,
    Indonesian = 16,
    Malay = 17,
    Vietnamese = 18,
    Thai = 19,
    Finnish = 20,
    Danish = 21,
    Swedish = 22,
    Polish = 23,
    Hebrew = 24,
}

[Record]
public partial class LocalisationSettings : TesselItem
{
    [F(1)] public partial LanguageFontOverrideTemplate[] LanguageFontOverrides { get; set; }
    [F(2), Unread] public FontBundleDefinition[] LocalBundleFonts;
}

[Record]
public partial class HYIDLanguage : TesselItem
{
    [F(3)] public HYIDLocales[] Locales;
}

[Record]
public partial class HYIDLocales : TesselItem
{
    [F(1)] public HYLanguage HYLanguage;
    /// <summary>
    /// The game's language for HYLanguage. It is a nullable reference, so check it before use.
    /// </summary>
    [F(2)] public partial LanguageConfig? GameLocale { get; set; }
}

[Record]
public partial class PListTranslations : TesselItem
{
    [F(1, Repeated)] public NativeLang[] NativeLang;
    [F(2, Repeated)] public NativeLangLocale[] Locales;
}

[Record]
public partial class NativeLang : TesselItem
{
    [F(1), Unread] public string NativeKey;
    [F(2)] public partial Translation? TranslationId { get; set; }
}

[Record]
public partial class NativeLangLocale : TesselItem
{
    [F(2)] public partial LanguageConfig? GameLocale { get; set; }
    [F(3), Unread] public string NativeLocale;
}
