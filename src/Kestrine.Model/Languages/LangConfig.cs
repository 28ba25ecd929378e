/*
 * Declares the text database and its rows, which Lang and LangTranslator read. A Translation holds
 * one LangStrings entry per language, and LangTranslator picks the entry whose key equals
 * Lang.Language, or else "en". The LanguageConfig rows supply the number format for that language.
 */
namespace Kestrine.Model.Languages;

/// <summary>All texts that players read, in every language.</summary>
[Database]
public partial class LangConfig : TesselDatabase
{
    [Table(1, Repeated)] public Translation[] translations;
    [Table(2, Repeated)] public LanguageConfig[] languages;
    [Table(3)] public PlistTranslation[] plistTranslations;
    [F(100)] public string version;
    [F(101)] public partial LanguageConfig? selectedLanguage { get; set; }
    [F(102)] public LangSettings? settings;
    [F(103)] public string minimumClientVersion;
    [F(104)] public string maximumClientVersion;
    [F(105)] public BakedLang? bakeSettings;
}

/// <summary>One text in every language.</summary>
[Record]
public partial class Translation : TesselItem
{
    /// <summary>
    /// Shown to the player as a last resort, when no text is found and the caller gave no fallback.
    /// </summary>
    [F(1, Always)] public string id;
    [F(2, Repeated)] public LangStrings[] translations;
    /// <summary>
    /// Translation.Read turns a true value into the DoNotTranslate flag, so translationFlags is the
    /// one to query afterwards.
    /// </summary>
    [F(3)] public bool oldDoNotTranslateForBinaryCompatibility;
    /// <summary>
    /// A bit set, in which a TranslationFlags value n stands for the bit 1 &lt;&lt; n.
    /// </summary>
    [F(4)] public uint translationFlags;
    [F(5, Always)] public int maxCharacters;
    [F(6)] public string comment;
    [F(7)] public string context;
}

[Record]
public partial class LangStrings : TesselItem
{
    [F(1)] public string key;
    /// <summary>
    /// An empty value still counts as found, so the English text isn't tried and the caller's
    /// fallback or the id is used.
    /// </summary>
    [F(2)] public string value;
}

[Record]
public partial class LanguageConfig : TesselItem
{
    /// <summary>
    /// Lang compares this with the device's two-letter language code. With id "de", a de-AT device
    /// keeps its own culture, while an id such as "pt-BR" can't match and leads to defaultCulture.
    /// </summary>
    [F(1, Always)] public string id;
    [F(2)] public string nativeName;
    [F(3)] public bool enabled;
    /// <summary>
    /// A .NET culture name. If it is empty, Lang leaves the current culture unchanged.
    /// </summary>
    [F(4)] public string defaultCulture;
    [F(5)] public bool exportToTransifex;
    [F(6)] public string transifexId;
    [F(7)] public string plistLanguageCode;
}

[Record]
public partial class PlistTranslation : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public partial Translation? translation { get; set; }
}

[Record]
public partial class Localisation : TesselItem
{
    [F(1, Always)] public partial LanguageConfig? sourceLanguage { get; set; }
    [F(2)] public partial LanguageConfig[] targetLanguages { get; set; }
    [F(3)] public Translation[] translations;
}

[Record]
public partial class LangSettings : TesselItem
{
    [F(2, Repeated)] public partial Translation[] bakedTexts { get; set; }
    [F(5, Repeated)] public LangStrings[] translations;
    [F(6)] public string bakeFromAwsAccountName;
    [F(7)] public string bakeFromEnvironment;
}

[Record]
public partial class BakedLang : TesselItem
{
    [F(1)] public string Environment;
    [F(2, Repeated)] public partial Translation[] Baked { get; set; }
    [F(3)] public string AwsAccountName;
}
