namespace Kestrine.Game.UI.Texts;

/// <summary>
/// A text with values for its placeholders, written without allocating. Translators are pooled: bind the values, write the text at once,
/// and keep no reference.
/// </summary>
public sealed class TamberLangTranslator
{
    /// <summary>Seconds after which a translator may be reused even if its text was never written.</summary>
    public const float TimeBeforeConsideredFree = 2;

    ReusableLangParamTranslation? langParamTranslation;
    bool free;
    double activationTime;

    public string? TranslationId { get; set; }
    internal CharReplacer? Values => langParamTranslation?.Values;
    public bool Free => free || Time.Now - activationTime > TimeBeforeConsideredFree;

    internal TamberLangTranslator Setup(string? translationId)
    {
        free = false;
        activationTime = Time.Now;
        TranslationId = translationId;
        if (langParamTranslation is null)
            langParamTranslation = Lang.ReusableTranWithParams();
        else
            langParamTranslation.ResetForNextUse();
        return this;
    }

    public TamberLangTranslator Bind(string key, string? value)
    {
        langParamTranslation?.Bind(key, value);
        return this;
    }

    public TamberLangTranslator Bind(string key, long value)
    {
        langParamTranslation?.Bind(key, value);
        return this;
    }

    public TamberLangTranslator Bind(string key, float value, int maxDecimalPlaces = 2, int minDecimalPlaces = 0)
    {
        langParamTranslation?.Bind(key, value, maxDecimalPlaces, minDecimalPlaces);
        return this;
    }

    public TamberLangTranslator Bind(string key, TimeSpan value, TimeFormat timeFormat = TimeFormat.Friendly)
    {
        langParamTranslation?.Bind(key, value, timeFormat);
        return this;
    }

    public TamberLangTranslator Bind(string key, Translation? value)
    {
        if (value is not null) langParamTranslation?.Bind(key, value);
        return this;
    }

    internal TamberLangTranslator Bind(CharReplacer values)
    {
        Values?.Bind(values);
        return this;
    }

    /// <summary>Writes the text into a buffer, which is valid until the translator is used again.</summary>
    public CharArray Write(bool setFree = true)
    {
        free = setFree;
        langParamTranslation ??= Lang.ReusableTranWithParams();
        return langParamTranslation.WriteWithTranslationId(TranslationId);
    }

    public override string ToString() => Write().ToString();

    public void ManuallyRelease() => free = true;
}
