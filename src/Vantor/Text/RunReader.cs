using System.Globalization;
using Topten.RichTextKit;

namespace Vantor.Text;

/// <summary>
/// Divides a text with tags into runs. The tags are b, i, color, size, style, sprite, link and br. Anything else remains text.
/// </summary>
/// <param name="scale">The factor by which the whole text was shrunk to fit. Sizes in tags are multiplied by it, too.</param>
ref struct RunReader(TextBlock into, TextRun run, float scale)
{
    /// <summary>The height of a sprite, as a fraction of the font size.</summary>
    public const float SpriteHeight = 1.1f;
    const int MaxDepth = 100;

    readonly List<(string Tag, TextRun Before)> open = [];
    readonly float baseSize = run.FontSize;
    TextRun run = run;

    public void Read(ReadOnlySpan<char> text)
    {
        while (text.Length > 0)
        {
            var start = text.IndexOf('<');
            var length = start < 0 ? -1 : text[start..].IndexOf('>');
            if (length < 0) break;
            if (!ReadTag(text.Slice(start + 1, length - 1), text[..start]))
            {
                into.AddText(text[..(start + 1)], this.run);
                text = text[(start + 1)..];
                continue;
            }
            text = text[(start + length + 1)..];
        }
        if (text.Length > 0) into.AddText(text, this.run);
    }

    /// <summary>Adds the text before a tag, and then applies the tag. False if it isn't a known tag.</summary>
    bool ReadTag(ReadOnlySpan<char> tag, ReadOnlySpan<char> before)
    {
        var isEnd = tag.StartsWith('/');
        if (isEnd) tag = tag[1..];
        var cut = tag.IndexOfAny('=', ' ');
        var name = (cut < 0 ? tag : tag[..cut]).ToString().ToLowerInvariant();
        var value = cut < 0 ? "" : tag[(cut + 1)..].Trim().Trim('"').ToString();

        if (isEnd)
        {
            var opened = open.FindLastIndex(o => o.Tag == name);
            if (opened < 0) return false;
            Add(before);
            this.run = open[opened].Before;
            open.RemoveRange(opened, open.Count - opened);
            return true;
        }
        if (name == "br")
        {
            Add(before);
            Add("\n");
            return true;
        }
        if (name == "sprite")
        {
            // <sprite=3>, <sprite="coin">, <sprite name="coin">, <sprite index=3>
            var sprite = TextTags.FindSprite(value[(value.LastIndexOf('=') + 1)..].Trim('"'));
            if (sprite == null) return false;
            Add(before);
            var width = this.run.FontSize * SpriteHeight * sprite.Area.Width / sprite.Area.Height;
            var placeholder = (this.run.StandIn ?? this.run.Face).PlaceholderAdvance * this.run.FontSize;
            into.AddText([Shaping.SpritePlace], this.run with { Sprite = sprite, LetterSpacing = width - placeholder });
            return true;
        }
        if (this.open.Count >= MaxDepth) return false;
        if (name == "style")
        {
            if (!TextTags.Styles.TryGetValue(value, out var tags)) tags = "";
            Add(before);
            this.open.Add((name, this.run));
            var depth = this.open.Count;
            Read(tags);
            // Tags that the style has opened are closed with it.
            this.open.RemoveRange(depth, this.open.Count - depth);
            return true;
        }

        var next = name switch
        {
            "b" => this.run with { Bold = true },
            "i" => this.run with { Italic = true },
            "color" => FindColor(value) is { } color ? this.run with { Color = color } : null,
            "size" =>
                FindSize(value) is { } size
                    ? this.run with { FontSize = size, LetterSpacing = this.run.LetterSpacing * size / this.run.FontSize } : null,
            "link" => this.run with { Link = value },
            _ => null,
        };
        if (next == null) return false;
        Add(before);
        this.open.Add((name, this.run));
        this.run = next;
        return true;
    }

    readonly void Add(ReadOnlySpan<char> text)
    {
        if (text.Length > 0) into.AddText(text, this.run);
    }

    static Color? FindColor(string value) =>
        TextTags.Colors.TryGetValue(value, out var named) ? named
        : Color.TryParse(value, out var color) ? color
        : null;

    /// <summary>
    /// Reads a font size: an absolute one (50), a fraction of the text's own size (120%), or a difference to it (+4 or -4).
    /// </summary>
    readonly float? FindSize(string value)
    {
        var percent = value.EndsWith('%');
        if (!float.TryParse(value.TrimEnd('%'), CultureInfo.InvariantCulture, out var number)) return null;
        var size = number * scale;
        if (percent) size = baseSize * number / 100;
        else if (value[0] is '+' or '-') size += baseSize;
        return size > 0 ? size : null;
    }
}
