using System.Text;
using SkiaSharp;

namespace Vantor.Text;

/// <summary>
/// A typeface, with fallbacks for characters that it lacks. Glyphs are drawn from one distance-field atlas.
/// Created from a font file, or from a text like <c>content/fonts/body.font</c> that names the faces:
/// <code>
/// face rubik-medium
/// bold rubik-bold
/// fallbacks noto-sans noto-sans-th
/// </code>
/// </summary>
public sealed class Font : Asset
{
    static Font? placeholder;

    /// <summary>The fallbacks. Each is loaded when a character needs it: most players never need the large ones.</summary>
    readonly (string Name, Lazy<Font?> Font)[] fallbacks = [];

    static Font()
    {
        Assets.Register<Font>(Decode, "fonts", ".font", ".ttf", ".otf");
        Engine.Resetting += static () =>
        {
            placeholder = null;
            GlobalFallbacks.Clear();
            Language = "en";
        };
    }

    Font(string name, SKTypeface typeface)
    {
        Name = name;
        Face = Face.Of(typeface);
    }

    Font(string name, Face face, Font? bold, string[] fallbackNames)
    {
        Name = name;
        Face = face;
        BoldFont = bold;
        fallbacks = [.. fallbackNames.Select(static n => (n, new Lazy<Font?>(() => Assets.Load<Font>(n))))];
    }

    internal Face Face { get; }
    /// <summary>The font for bold text. If it is null, strokes are thickened instead.</summary>
    public Font? BoldFont { get; set; }

    internal Face GetFace(bool isBold) => isBold && BoldFont is { IsDestroyed: false } bold ? bold.Face : Face;

    /// <summary>The fonts that are searched for characters that this one lacks. Those for <see cref="Language"/> come first.</summary>
    public IEnumerable<Font> Fallbacks => fallbacks.Select(static f => f.Font.Value).OfType<Font>();

    /// <summary>The fonts that are searched after a font's own fallbacks.</summary>
    public static IList<Font> GlobalFallbacks { get; } = [];

    /// <summary>
    /// The player's language, such as "ja". Many characters look different in Chinese and Japanese, so fallbacks whose names end with the
    /// language, such as "-ja", are searched first.
    /// </summary>
    public static string Language { get; set; } = "en";

    public bool Has(int codepoint) => Face.Has(codepoint);

    /// <summary>Adds these characters to the atlas now, so that this doesn't happen during a song.</summary>
    public void Prepare(string characters)
    {
        foreach (var rune in characters.EnumerateRunes()) Prepare(rune.Value);
    }

    void Prepare(int codepoint)
    {
        var face = Has(codepoint) ? Face : Face.Of(FindFallback(codepoint) ?? Face.Typeface);
        face.Prepare(codepoint);
        if (BoldFont != null) BoldFont.Prepare(codepoint);
    }

    /// <summary>Returns the first fallback that has the character.</summary>
    public SKTypeface? FindFallback(int codepoint)
    {
        var suffix = "-" + Language;
        foreach (var (name, font) in fallbacks)
            if (name.EndsWith(suffix, StringComparison.Ordinal) && Find(font.Value) is { } typeface) return typeface;
        foreach (var (_, font) in fallbacks)
            if (Find(font.Value) is { } typeface) return typeface;
        foreach (var font in GlobalFallbacks)
            if (Find(font) is { } typeface) return typeface;
        return null;

        SKTypeface? Find(Font? font) => font != null && font.Has(codepoint) ? font.Face.Typeface : null;
    }

    /// <summary>
    /// Returns the fallback for a whole text if the text contains Latin, Greek or Cyrillic letters that this font lacks. Otherwise, returns
    /// null.
    /// </summary>
    internal Face? FindStandIn(ReadOnlySpan<char> text)
    {
        foreach (var c in text)
            if (c is >= '\u0100' and < '\u0530' or >= '\u1E00' and < '\u2000' && !Has(c) && FindFallback(c) is { } other)
                return Face.Of(other);
        return null;
    }

    /// <summary>Reads a TrueType or OpenType font. Null if the bytes don't contain one.</summary>
    public static Font? FromBytes(string name, byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        return FromData(name, data);
    }

    /// <summary>
    /// Opens a font file of the device. The system reads only those parts of the file that are needed, since some fonts have 20 MB.
    /// </summary>
    public static Font? FromFile(string path)
    {
        using var data = SKData.Create(path);
        return data == null ? null : FromData(Path.GetFileNameWithoutExtension(path), data);
    }

    static Font? FromData(string name, SKData data)
    {
        var typeface = SKTypeface.FromData(data);
        return typeface == null || typeface.GlyphCount == 0 ? null : new(name, typeface);
    }

    /// <summary>The font for texts that have none, or whose font is missing.</summary>
    public static Font Placeholder
    {
        get
        {
            if (placeholder != null) return placeholder;
            var shipped = Assets.Load<Font>("body");
            if (shipped != null) return placeholder = shipped;
            EngineLog.Warning("The text's own font is missing; a font of this machine stands in.");
            return placeholder = new("placeholder", SKTypeface.Default);
        }
    }

    /// <summary>Creates a font from a font file, or from a text with the names of several font files.</summary>
    static Font Decode(string name, byte[] file)
    {
        if (file.AsSpan().StartsWith("face "u8)) return ReadNames(name, Encoding.UTF8.GetString(file));
        var font = FromBytes(name, file);
        return font != null ? font : throw new FormatException("it is no font.");
    }

    static Font ReadNames(string name, string text)
    {
        Font? face = null, bold = null;
        string[] fallbacks = [];
        foreach (var line in text.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            switch (words[0])
            {
                case "face": face = Assets.Load<Font>(words[1]); break;
                case "bold": bold = Assets.Load<Font>(words[1]); break;
                case "fallbacks": fallbacks = words[1..]; break;
                default: throw new FormatException($"{name}: a font has a face, bold and fallbacks, not \"{words[0]}\".");
            }
        }
        return face == null ? throw new FormatException($"{name} names no face that exists.") : new(name, face.Face, bold, fallbacks);
    }
}
