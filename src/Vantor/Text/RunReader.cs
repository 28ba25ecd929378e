using System.Globalization;
using Topten.RichTextKit;

namespace Vantor.Text;

/// <summary>
/// Cuts a text with tags into runs: b, i, color, size, style, sprite, link, br. Whatever isn't a tag that it knows stays text.
/// </summary>
/// <param name="scale">By how much the whole text was shrunk to fit; sizes in tags shrink with it.</param>
ref struct RunReader(TextBlock into, TextRun run, float scale)
{
    /// <summary>In fractions of the font size.</summary>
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

    /// <summary>Adds the text before a tag, then follows the tag. False when it isn't one.</summary>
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
            // What the style opened closes with it.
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

    /// <summary>Reads a font size: 50, 120% of the text's own size, or +4 or -4 on top of it.</summary>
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
