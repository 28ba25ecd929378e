using System.Globalization;

namespace Kestrine.Model.Languages;

/// <summary>
/// Provides all texts that the player reads, in their language and with their country's number formats. A returned buffer is valid until
/// the next call. Not thread-safe.
/// </summary>
public static class Lang
{
    const string PrefsKey = "Language";

    static readonly CharArray shared = new(1024);
    static LangConfig? config;
    static IPrefsStorage? prefs;
    static LangTranslator? translator;
    static LangParamTranslation? sharedTranslation;
    static string language = LangTranslator.FallbackLanguage;

    public static LangConfig Config => config ?? throw NotReady();
    public static LangTranslator Translator => translator ?? throw NotReady();
    public static CultureInfo Culture { get; private set; } = CultureInfo.CurrentCulture;
    public static bool IsReady => translator is not null;

    /// <summary>The player's language. A change affects all later texts, and is saved.</summary>
    public static string Language
    {
        get => language;
        set
        {
            language = value;
            (prefs ?? throw NotReady()).SetString(PrefsKey, value);
            UpdateCulture();
        }
    }

    /// <summary>Sets the texts and the player's language. May be called again, with newer texts.</summary>
    public static void Init(LangConfig newConfig, IPrefsStorage newPrefs, Func<string?> deviceLanguage)
    {
        config = newConfig;
        prefs = newPrefs;
        language = newPrefs.GetString(PrefsKey, "");
        if (string.IsNullOrEmpty(language))
            language = deviceLanguage() ?? "";
        if (language == "")
            language = LangTranslator.FallbackLanguage;
        UpdateCulture();
        translator = new(newConfig);
        sharedTranslation = new(translator);
    }

    /// <summary>Returns the text with this id. If there is none, returns the fallback, or else the id itself.</summary>
    public static string Tran(string? id, string? fallback = null) => Translator.Translate(id, fallback) ?? "";

    public static string? Tran(Translation? translation) => Translator.Translate(translation, null);

    /// <summary>Whether the text exists in the player's own language.</summary>
    public static bool HasTran(string id) => Translator.HasTran(id);

    /// <summary>
    /// Returns a text whose placeholders can be bound to values. It must be written before the next call, which reuses the object.
    /// </summary>
    public static LangParamTranslation TranWithParams(string? id, string? fallback = null) => Shared.Translate(Tran(id, fallback));

    public static LangParamTranslation TranWithParams(Translation? translation) => Shared.Translate(Tran(translation) ?? "");

    /// <summary>Returns a text that the caller can keep, and write repeatedly.</summary>
    public static ReusableLangParamTranslation ReusableTranWithParams() => new(Translator);

    public static void GetLanguageTransifexIds(List<string> ids)
    {
        ids.Clear();
        foreach (var row in Config.languages)
            ids.Add(row.transifexId);
    }

    public static CharArray Ordinal(int num) => Clean.WriteLocOrdinal(num);

    /// <summary>Writes a percentage: 0.5 becomes "50%".</summary>
    public static CharArray Percent(float percent, int maxDecimalPlaces = 2, int minDecimalPlaces = 0) =>
        Clean.WritePercent(percent, maxDecimalPlaces, minDecimalPlaces);

    /// <param name="padWithZeros">The smallest number of digits, filled up with zeros. If positive, the number has no separators.</param>
    public static CharArray Number(int number, int padWithZeros = 0) =>
        padWithZeros < 1 ? Clean.Write(number) : Clean.WriteRaw(number, padWithZeros);

    public static CharArray Number(uint number, int padWithZeros = 0) =>
        padWithZeros < 1 ? Clean.Write(number) : Clean.WriteRaw(number, padWithZeros);

    public static CharArray Number(long number, int padWithZeros = 0) =>
        padWithZeros < 1 ? Clean.Write(number.ToString("N0", CultureInfo.CurrentCulture)) : Clean.WriteRaw(number, padWithZeros);

    public static CharArray Number(float number, int maxDecimalPlaces = 2, int minDecimalPlaces = 0) =>
        Clean.Write(number, maxDecimalPlaces, minDecimalPlaces);

    public static CharArray Timespan(TimeSpan timeSpan, TimeFormat timeFormat = TimeFormat.Friendly) =>
        CharArray.CleanShared.WriteLocTimeSpan(timeSpan, timeFormat);

    static LangParamTranslation Shared => sharedTranslation ?? throw NotReady();

    static CharArray Clean
    {
        get
        {
            shared.Length = 0;
            return shared;
        }
    }

    /// <summary>Sets the thread's culture, so that numbers are written as in the player's language.</summary>
    static void UpdateCulture()
    {
        // The language is a row's transifexId if the player has chosen it, and a row's id if it comes from the device.
        var row = Array.Find(Config.languages, row => row.id == language || row.transifexId == language);
        if (row is null || row.defaultCulture == "") return;
        // The device's culture is kept if it has the same language: a player in Austria gets Austrian numbers with German texts.
        var own = CultureInfo.CurrentUICulture;
        Culture = !own.IsNeutralCulture && own.TwoLetterISOLanguageName.Equals(row.id, StringComparison.OrdinalIgnoreCase)
            ? own : CultureInfo.GetCultureInfo(row.defaultCulture);
        CultureInfo.CurrentCulture = Culture;
    }

    static InvalidOperationException NotReady() => new("Lang.Init hasn't been called");
}
