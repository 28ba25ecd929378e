namespace Kestrine.Model.Languages;

/// <summary>A text with placeholders such as [name]. First bind their values, then write the text.</summary>
public class LangParamTranslation(LangTranslator translator)
{
    readonly CharArray buffer = new(256);

    /// <summary>The text itself with its placeholders, not its id.</summary>
    public string TranslationId { get; private set; } = "";

    /// <summary>The values for the placeholders. A copy of them can be bound again later, to write the text in another language.</summary>
    public CharReplacer Values { get; } = new();

    public LangParamTranslation Translate(string text)
    {
        TranslationId = text;
        Clear();
        return this;
    }

    public LangParamTranslation Bind(string key, string? value)
    {
        Values.Bind(key, value);
        return this;
    }

    public LangParamTranslation Bind(string key, long value)
    {
        Values.Bind(key, value);
        return this;
    }

    public LangParamTranslation Bind(string key, float value, int maxDecimalPlaces = 2, int minDecimalPlaces = 0)
    {
        Values.Bind(key, value, maxDecimalPlaces, minDecimalPlaces);
        return this;
    }

    public LangParamTranslation Bind(string key, TimeSpan value, TimeFormat timeFormat = TimeFormat.Friendly)
    {
        Values.Bind(key, timeFormat switch
        {
            TimeFormat.Friendly => static (target, _, ticks) => target.WriteLocTimeSpan(new(ticks), TimeFormat.Friendly),
            TimeFormat.StopWatch => static (target, _, ticks) => target.WriteLocTimeSpan(new(ticks), TimeFormat.StopWatch),
            _ => throw new ArgumentOutOfRangeException("tf"),
        }, value: value.Ticks);
        return this;
    }

    public LangParamTranslation Bind(string key, Translation? value)
    {
        Values.Bind(key, static (target, entry, _) => target.Write(Lang.Tran((Translation?)entry)), value);
        return this;
    }

    public CharArray Write() => WriteInto(buffer);

    public CharArray WriteInto(CharArray target) => target.WriteReplaced(TranslationId, Values);

    public void Clear()
    {
        buffer.Length = 0;
        Values.Clear();
    }

    protected CharArray WriteAnew(string? id)
    {
        buffer.Length = 0;
        TranslationId = translator.Translate(id, "") ?? "";
        return Write();
    }
}

/// <summary>A text that a caller keeps, to write it repeatedly with other values.</summary>
public sealed class ReusableLangParamTranslation(LangTranslator translator) : LangParamTranslation(translator)
{
    public void ResetForNextUse() => Values.Clear();

    public CharArray WriteWithTranslationId(string? id) => WriteAnew(id);
}
