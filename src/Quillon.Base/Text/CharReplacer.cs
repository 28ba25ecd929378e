namespace Quillon.Base.Text;

/// <summary>
/// Writes a text with its bracketed placeholders replaced: "Hello [name]" with name bound to Ada gives "Hello Ada". Bind the values, write
/// the text, then clear the bindings: after the first few texts, this allocates nothing. Not thread-safe.
/// </summary>
public sealed class CharReplacer : IReplacements
{
    public enum DelimiterType { SquareBracket = 0, CurlyBracket = 1, RoundBracket = 2, AngleBracket = 3 }

    const int MostBindings = 51;
    const string OpeningBrackets = "[{(<";
    const string ClosingBrackets = "]})>";

    [ThreadStatic] static CharReplacer? shared;

    readonly List<Binding> bindings = new(10);

    /// <summary>This thread's shared replacer, without bindings. The next access removes its bindings again.</summary>
    public static CharReplacer CleanShared
    {
        get
        {
            shared ??= new CharReplacer();
            shared.Clear();
            return shared;
        }
    }

    // If a key is bound twice, the later binding is used.

    public CharReplacer Bind(string key, string? value) => Add(new Binding(key) { Text = value });

    public CharReplacer Bind(string key, long value) => Add(new Binding(key) { Kind = Kind.Integer, Integer = value });

    public CharReplacer Bind(string key, float value, int maxDecimalPlaces = 2, int minDecimalPlaces = 0) =>
        Add(new Binding(
            key) { Kind = Kind.Float, Float = value, MaxDecimalPlaces = maxDecimalPlaces, MinDecimalPlaces = minDecimalPlaces });

    /// <summary>Binds a placeholder to a buffer. The buffer is read when the text is written, not now.</summary>
    public CharReplacer Bind(string key, CharArray? charArray) => Add(new Binding(key) { Kind = Kind.Buffer, Buffer = charArray });

    /// <summary>Binds a placeholder to a callback that writes its replacement. The callback gets the last two arguments.</summary>
    public CharReplacer Bind(string key, Func<CharArray, object?, long, CharArray> write, object? source = null, long value = 0) =>
        Add(new Binding(key) { Kind = Kind.Own, Writer = write, Source = source, Integer = value });

    /// <summary>Adds all current bindings of another replacer.</summary>
    public CharReplacer Bind(CharReplacer others)
    {
        foreach (var binding in others.bindings) Add(binding);
        return this;
    }

    public bool IsEmpty => bindings.Count == 0;

    public void Clear() => bindings.Clear();

    /// <summary>Appends the text with its placeholders replaced. Those without a binding stay as they are.</summary>
    public void WriteReplacedTo(CharArray target, string delimitedString, DelimiterType delimiterType = DelimiterType.SquareBracket) =>
        Write(target, delimitedString, this, delimiterType);

    internal static void Write<R>(CharArray target, string text, R replacements, DelimiterType delimiterType) where R : IReplacements
    {
        var opening = OpeningBrackets[(int)delimiterType];
        var closing = ClosingBrackets[(int)delimiterType];

        var written = 0;
        var open = text.IndexOf(opening);
        while (open >= 0)
        {
            var close = text.IndexOf(closing, open);
            if (close < 0) break;
            // In "[a [b]", only [b] is a placeholder.
            open = text.LastIndexOf(opening, close);
            target.Write(text, written, open - written);
            written = replacements.TryWrite(text.AsSpan(open + 1, close - open - 1), target) ? close + 1 : open;
            open = text.IndexOf(opening, close + 1);
        }

        target.Write(text, written);
    }

    bool IReplacements.TryWrite(ReadOnlySpan<char> key, CharArray target)
    {
        for (var i = bindings.Count - 1; i >= 0; i--)
        {
            if (!key.SequenceEqual(bindings[i].Key)) continue;
            bindings[i].WriteTo(target);
            return true;
        }
        return false;
    }

    CharReplacer Add(Binding binding)
    {
        if (bindings.Count >= MostBindings)
            throw new InvalidOperationException("There are over 50 bindings. Are you not clearing them after each use?");
        bindings.Add(binding);
        return this;
    }

    enum Kind { Text, Integer, Float, Buffer, Own }

    readonly record struct Binding(string Key)
    {
        public Kind Kind { get; init; }
        public string? Text { get; init; }
        public CharArray? Buffer { get; init; }
        public Func<CharArray, object?, long, CharArray>? Writer { get; init; }
        public object? Source { get; init; }
        public long Integer { get; init; }
        public float Float { get; init; }
        public int MaxDecimalPlaces { get; init; }
        public int MinDecimalPlaces { get; init; }

        public void WriteTo(CharArray target) => _ = Kind switch
        {
            Kind.Integer => target.Write(Integer),
            Kind.Float => target.Write(Float, MaxDecimalPlaces, MinDecimalPlaces),
            Kind.Own => Writer!(target, Source, Integer),
            Kind.Buffer => Buffer == null ? target : target.Write(Buffer.Span),
            _ => target.Write(Text),
        };
    }
}

interface IReplacements
{
    /// <summary>Writes the key's value. False if nothing is bound to the key.</summary>
    bool TryWrite(ReadOnlySpan<char> key, CharArray target);
}
