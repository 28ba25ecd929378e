namespace Kestrine.Model.Languages;

/// <summary>A text whose placeholders, like [name], get values: bind them, then write.</summary>
public class LangParamTranslation(LangTranslator translator)
{
    readonly CharArray buffer = new(256);
    readonly CharReplacer replacer = new();
    readonly List<CharArray> spans = [];
    int usedSpans;

    /// <summary>The text with its placeholders.</summary>
    public string TranslationId { get; private set; } = "";

    public LangParamTranslation Translate(string text)
    {
        TranslationId = text;
        Clear();
        return this;
    }

    public LangParamTranslation Bind(string key, string? value)
    {
        replacer.Bind(key, value);
        return this;
    }

    public LangParamTranslation Bind(string key, long value)
    {
        replacer.Bind(key, value);
        return this;
    }

    public LangParamTranslation Bind(string key, float value, int maxDecimalPlaces = 2, int minDecimalPlaces = 0)
    {
        replacer.Bind(key, value, maxDecimalPlaces, minDecimalPlaces);
        return this;
    }

    public LangParamTranslation Bind(string key, TimeSpan value, TimeFormat timeFormat = TimeFormat.Friendly)
    {
        if (usedSpans == spans.Count)
            spans.Add(new CharArray(32));
        var span = spans[usedSpans++];
        span.Length = 0;
        replacer.Bind(key, span.WriteLocTimeSpan(value, timeFormat));
        return this;
    }

    public LangParamTranslation Bind(string key, Translation? value) => Bind(key, translator.Translate(value, null));

    public CharArray Write() => WriteInto(buffer);

    public CharArray WriteInto(CharArray target) => target.WriteReplaced(TranslationId, replacer);

    public void Clear()
    {
        buffer.Length = 0;
        ClearBindings();
    }

    protected void ClearBindings()
    {
        replacer.Clear();
        usedSpans = 0;
    }

    protected CharArray WriteAnew(string? id)
    {
        buffer.Length = 0;
        TranslationId = translator.Translate(id, "") ?? "";
        return Write();
    }
}

/// <summary>Kept by whoever writes the same text again and again, with other values.</summary>
public sealed class ReusableLangParamTranslation(LangTranslator translator) : LangParamTranslation(translator)
{
    public void ResetForNextUse() => ClearBindings();

    public CharArray WriteWithTranslationId(string? id) => WriteAnew(id);
}
