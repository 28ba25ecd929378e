namespace Kestrine.Rules.Tools;

/// <summary>The few texts that the rules create. They are always English, since device and server must create the same texts.</summary>
public sealed class MorvicLang
{
    const string language = "en";

    public MorvicLangTranslation Tran(Translation? translation) => new(this, Translate(translation));

    internal string Translate(Translation? translation) =>
        translation?.translations.FirstOrDefault(entry => entry.key == language)?.value ?? "";
}

/// <summary>A text with placeholders: [key], {key}, (key) or &lt;key&gt;.</summary>
public sealed class MorvicLangTranslation(MorvicLang morvicLang, string text)
{
    public MorvicLangTranslation Bind(string? key, string? value)
    {
        if (!string.IsNullOrEmpty(key))
            text = text.Replace($"[{key}]", value).Replace($"{{{key}}}", value).Replace($"({key})", value).Replace($"<{key}>", value);
        return this;
    }

    public MorvicLangTranslation Bind(string? key, int value) =>
        Bind(key, value.ToString(System.Globalization.CultureInfo.InvariantCulture));
    public MorvicLangTranslation Bind(string? key, Translation? translation) => Bind(key, morvicLang.Translate(translation));

    public string GetText() => text;
}
