using System.Globalization;
using System.Runtime.InteropServices;
using Topten.RichTextKit;
using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>The space for a text, and how the text uses it. If the text isn't wrapped, the width is only used for the alignment.</summary>
readonly record struct TextBox(
    float Width, float Height, TextAlign Align = default, bool Wrap = false, TextOverflow Overflow = default, bool Tags = false,
    bool Balanced = false);

/// <summary>
/// The positions of a text's glyphs, relative to the top left corner of its box, with y upwards. Numbers are laid out without allocating
/// memory.
/// </summary>
sealed class TextLayout
{
    readonly record struct PlacedGlyph(
        Face Face, ushort Id, Vector2 At, float Size, Color? Color, float Thicken, bool Slanted, int Character);
    public readonly record struct PlacedSprite(Sprite Sprite, Rect Area, int Character);
    public readonly record struct Link(string Id, Rect Area);

    /// <param name="End">The index of the glyph after the line's last one. Only set for plain texts.</param>
    readonly record struct Line(float Left, float BaseLine, float Ascent, float Descent, float Width, int End = 0);

    // The initial capacity is enough for the digits of any number, since a score that gets longer mustn't allocate memory.
    readonly List<PlacedGlyph> glyphs = new(16);
    readonly List<Line> lines = new(1);
    bool breaksWords;
    int tornPhrases;

    public List<PlacedSprite> Sprites { get; } = [];
    public List<Link> Links { get; } = [];
    public Vector2 Size { get; private set; }
    public int LineCount => lines.Count;
    public bool IsTruncated { get; private set; }
    /// <summary>The font size after the text was fitted.</summary>
    public float FontSize { get; private set; }

    /// <summary>
    /// Lays out the text at the largest size in this range at which it fits. If it never fits, the smallest size is used.
    /// </summary>
    public void Fit(ReadOnlySpan<char> text, TextStyle style, in TextBox box, float smallest, float largest)
    {
        style.Size = largest;
        var open = box with { Overflow = TextOverflow.Overflow };
        Build(text, style, open);
        if (Fits(box)) return;

        if (!box.Wrap)
        {
            style.Size = Math.Max(largest * Math.Min(box.Width / Size.X, box.Height / Size.Y), smallest);
            Build(text, style, box, style.Size / largest);
            return;
        }

        open = open with { Balanced = false }; // Balancing doesn't change what fits.
        float low = smallest, high = largest;
        for (var i = 0; i < 7 && high - low > 0.5f; i++)
        {
            style.Size = (low + high) / 2;
            Build(text, style, open, style.Size / largest);
            if (Fits(box)) low = style.Size; else high = style.Size;
        }

        style.Size = low;
        // If a size above the smallest one was found, the whole text fits, and must not be cut off.
        Build(text, style, low > smallest ? box with { Overflow = TextOverflow.Overflow } : box, low / largest);
    }

    bool Fits(in TextBox box) => Size.X <= box.Width + 0.01f && Size.Y <= box.Height + 0.01f && !breaksWords;

    public void Build(ReadOnlySpan<char> text, in TextStyle style, in TextBox box, float scale = 1)
    {
        Clear();
        FontSize = style.Size;
        var font = style.Font is { IsDestroyed: false } given ? given : Font.Placeholder;
        if (text.Length == 0)
        {
            Size = default;
            return;
        }
        if (BuildNumber(text, font, style, box)) return;
        var block = BuildPlain(text, font, style, box) ? null : Shape(text, font, style, box, scale);
        if (!box.Balanced || lines.Count < 2 || IsTruncated) return;
        if (block == null ? EndsShort || EndsWithOneWord(text) : EndsForlorn(block)) Balance(text, font, style, box, scale, block == null);
    }

    void Clear()
    {
        glyphs.Clear();
        lines.Clear();
        Sprites.Clear();
        Links.Clear();
        IsTruncated = false;
        breaksWords = false;
        tornPhrases = 0;
    }

    /// <summary>Whether the last line is much shorter than the others, so that its few words look out of place.</summary>
    bool EndsShort => lines[^1].Width < Size.X / 2;
    /// <summary>Whether the last line is a single word, which looks out of place even if it is long.</summary>
    bool EndsWithOneWord(ReadOnlySpan<char> text) => !text[glyphs[lines[^2].End].Character..].Contains(' ');

    /// <summary>
    /// Whether the last line looks out of place: it is short, a single word, or the end of a phrase. False if the text itself contains the
    /// line break before this line.
    /// </summary>
    bool EndsForlorn(TextBlock block)
    {
        var start = block.Lines[^1].Start;
        var before = block.CodePoints[start - 1];
        if (before is '\n' or '\u2029') return false;
        if (EndsShort) return true;
        if (before != ' ') return tornPhrases > 0;
        for (var i = start; i < block.Length; i++)
            if (block.CodePoints[i] == ' ') return false;
        return true;
    }

    /// <summary>
    /// Moves words to the last line, by using the smallest width that doesn't need an additional line. Widths at which no line break
    /// divides a phrase are preferred.
    /// </summary>
    void Balance(ReadOnlySpan<char> text, Font font, in TextStyle style, in TextBox box, float scale, bool isPlain)
    {
        var count = lines.Count;
        var widest = Size.X;
        var brokeWords = breaksWords;
        var total = 0f;
        foreach (var line in lines) total += line.Width;

        var best = float.PositiveInfinity;
        var fewest = int.MaxValue;
        for (var width = total / count; width < widest; width += widest * 0.05f)
        {
            Clear();
            if (!isPlain) Shape(text, font, style, box, scale, width);
            else if (!BuildPlain(text, font, style, box, width)) continue;

            if (lines.Count != count || IsTruncated || breaksWords != brokeWords) continue;
            if (tornPhrases == 0) return;
            if (tornPhrases < fewest)
            {
                best = width;
                fewest = tornPhrases;
            }
        }

        Clear();
        if (isPlain) BuildPlain(text, font, style, box);
        else Shape(text, font, style, box, scale, best);
    }

    /// <param name="longest">Wrapped lines are at most this wide, even if the box is wider.</param>
    TextBlock Shape(
        ReadOnlySpan<char> text, Font font, in TextStyle style, in TextBox box, float scale, float longest = float.PositiveInfinity)
    {
        var run = new TextRun
        {
            Font = font, FontSize = style.Size, LetterSpacing = style.CharacterSpacing * style.Size, Bold = style.Bold,
            Italic = style.Italic,
            StandIn = font.FindStandIn(text),
        };
        var (maxWidth, maxLines) = FindRoom(text, run.Face, style, box);
        if (longest < maxWidth) maxWidth = longest;
        var block = Shaping.Begin(maxWidth, maxLines);
        if (box.Tags && text.Contains('<')) new RunReader(block, run, scale).Read(text);
        else block.AddText(text, run);

        FontRuns.Layout(block, font, box.Overflow == TextOverflow.Ellipsis);
        // Paragraphs are aligned with the side at which reading begins. A single line is a label, and stays beside the thing that it names.
        var beginsAtStart = box.Align == TextAlign.Start || box is { Align: TextAlign.Left, Wrap: true } && block.Lines.Count > 1;
        Take(block, run, style, beginsAtStart && ReadsFromRight(text) ? box with { Align = TextAlign.Right } : box);
        return block;
    }

    /// <summary>Returns the maximum width of lines, and their maximum number. Null means no limit.</summary>
    static (float? Width, int? Lines) FindRoom(ReadOnlySpan<char> text, Face face, in TextStyle style, in TextBox box)
    {
        var lineHeight = (face.Ascent + face.Descent + style.LineSpacing) * style.Size;
        var endsOneLine = box.Overflow == TextOverflow.Ellipsis && !text.Contains('\n');
        // A box that is exactly as wide as its text must have room for it, despite rounding errors.
        float? width = float.IsFinite(box.Width) && (box.Wrap || endsOneLine) ? Math.Max(box.Width, 0) + 0.05f : null;
        if (box.Overflow == TextOverflow.Overflow || !float.IsFinite(box.Height)) return (width, null);
        if (endsOneLine && !box.Wrap) return (width, 1);
        return (width, Math.Max((int)(box.Height / lineHeight + 0.05f), 1));
    }

    /// <summary>Lays out a plain text (see <see cref="PlainText"/>). False if the text needs the layout library, or doesn't fit.</summary>
    bool BuildPlain(ReadOnlySpan<char> text, Font font, in TextStyle style, in TextBox box, float longest = float.PositiveInfinity)
    {
        if (box.Align == TextAlign.Justified || box.Tags && text.Contains('<') || !PlainText.Is(text)) return false;
        var face = font.GetFace(style.Bold);
        PlainText.Shape(text, face, out var shaped, out var places);
        var unit = style.Size / Face.ShapingScale;
        var spacing = style.CharacterSpacing * style.Size;
        float x = 0, lineStart = 0, lineEnd = 0, nextStart = 0, widest = 0;
        var (maxWidth, maxLines) = FindRoom(text, face, style, box);
        if (longest < maxWidth) maxWidth = longest;
        var thicken = face.GetThickening(TextRun.GetWeight(face, style.Bold));

        // All glyphs are placed in one long line. Words beyond a line's end are then moved to the next line.
        var firstOfWord = 0;
        for (var i = 0; i < shaped.Length; i++)
        {
            var character = (int)shaped[i].Cluster;
            if (shaped[i].Codepoint == 0) return GiveUp();
            if (text[character] == ' ')
            {
                if (character > 0 && text[character - 1] != ' ') lineEnd = x;
                x += places[i].XAdvance * unit + spacing;
                nextStart = x;
                firstOfWord = glyphs.Count;
                continue;
            }
            glyphs.Add(new(
                face, (ushort)shaped[i].Codepoint, new(x + places[i].XOffset * unit - lineStart, places[i].YOffset * unit), style.Size,
                null, thicken, style.Italic, character));
            x += places[i].XAdvance * unit;
            if (i == shaped.Length - 1 || shaped[i + 1].Cluster != shaped[i].Cluster) x += spacing;
            var endsWord = i == shaped.Length - 1 || text[(int)shaped[i + 1].Cluster] == ' ';
            if (!endsWord || x - lineStart <= maxWidth.GetValueOrDefault(float.MaxValue)) continue;

            if (!box.Wrap || nextStart == lineStart || lines.Count == 0 && !PlainText.BreaksAtSpaces(text)) return GiveUp();
            EndLine(lineEnd - lineStart, firstOfWord);
            foreach (ref var glyph in CollectionsMarshal.AsSpan(glyphs)[firstOfWord..])
                glyph = glyph with { At = glyph.At with { X = glyph.At.X - (nextStart - lineStart) } };
            lineStart = nextStart;
            if (x - lineStart > maxWidth) return GiveUp();
        }
        EndLine(x - lineStart, glyphs.Count);
        if (lines.Count > maxLines) return GiveUp();
        Align(style, box, widest);
        return true;

        void EndLine(float width, int end)
        {
            widest = Math.Max(widest, width);
            lines.Add(new(0, 0, face.Ascent * FontSize, face.Descent * FontSize, width, end));
        }

        bool GiveUp()
        {
            glyphs.Clear();
            lines.Clear();
            return false;
        }
    }

    /// <summary>Places the lines of a plain text one below the other.</summary>
    void Align(in TextStyle style, in TextBox box, float widest)
    {
        var glyphs = CollectionsMarshal.AsSpan(this.glyphs);
        var room = float.IsFinite(box.Width) ? box.Width : widest;
        var top = 0f;
        var first = 0;
        foreach (ref var line in CollectionsMarshal.AsSpan(lines))
        {
            line = line with { Left = Start(box.Align, room, line.Width), BaseLine = top - line.Ascent };
            foreach (ref var glyph in glyphs[first..line.End]) glyph = glyph with { At = glyph.At + new Vector2(line.Left, line.BaseLine) };
            first = line.End;
            top -= line.Ascent + line.Descent + (first < glyphs.Length ? style.LineSpacing * style.Size : 0);
        }
        Size = new(widest, -top);
    }

    /// <summary>Whether the text is read from right to left. Its first letter decides.</summary>
    static bool ReadsFromRight(ReadOnlySpan<char> text)
    {
        foreach (var c in text)
            if (char.IsLetter(c)) return c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFF';
        return false;
    }

    void Take(TextBlock block, TextRun whole, in TextStyle style, in TextBox box)
    {
        var blockLines = block.Lines;
        var widest = 0f;
        for (var i = 0; i < blockLines.Count; i++) widest = Math.Max(widest, blockLines[i].Width);
        var room = float.IsFinite(box.Width) ? box.Width : widest;
        var top = 0f;
        for (var i = 0; i < blockLines.Count; i++)
        {
            var line = blockLines[i];
            // The text's own font determines the height of lines. Otherwise, words in another script would increase the space between them.
            float ascent = 0, descent = 0;
            foreach (var run in line.Runs)
            {
                var look = (TextRun)run.Style;
                ascent = Math.Max(ascent, look.Face.Ascent * look.FontSize);
                descent = Math.Max(descent, look.Face.Descent * look.FontSize);
            }
            if (line.Runs.Count == 0)
            {
                ascent = whole.Face.Ascent * whole.FontSize;
                descent = whole.Face.Descent * whole.FontSize;
            }

            var left = Start(box.Align, room, line.Width);
            var stretch = box.Align == TextAlign.Justified && i < blockLines.Count - 1
                ? (room - line.Width) / Math.Max(CountSpaces(line), 1) : 0;
            lines.Add(new(left, top - ascent, ascent, descent, line.Width));
            TakeLine(line, lines[^1], stretch);
            top -= ascent + descent + (i < blockLines.Count - 1 ? style.LineSpacing * style.Size : 0);
            if (i == 0) continue;
            breaksWords |= IsWithinWord(block, line.Start);
            if (IsWithinPhrase(block.CodePoints[line.Start - 1], block.CodePoints[line.Start])) tornPhrases++;
        }
        Size = new(widest, -top);
        IsTruncated = block.Truncated;
    }

    static float Start(TextAlign align, float room, float width) => align switch
    {
        TextAlign.Center => (room - width) / 2,
        TextAlign.Right => room - width,
        _ => 0,
    };

    void TakeLine(TextLine line, Line place, float stretch)
    {
        var shift = 0f;
        foreach (var run in line.Runs)
        {
            var look = (TextRun)run.Style;
            var from = run.XCoord + place.Left + shift;
            if (look.Sprite != null)
            {
                var size = new Vector2(run.Width, look.FontSize * RunReader.SpriteHeight);
                Sprites.Add(new(look.Sprite, new(from, place.BaseLine - look.FontSize * 0.2f, size.X, size.Y), run.Start));
                continue;
            }

            var face = Face.Of(run.Typeface);
            var thicken = look.Thicken(face);
            for (var i = 0; i < run.Glyphs.Length; i++)
            {
                var at = run.GlyphPositions[i];
                var character = run.Clusters[i];
                var codepoint = character >= run.Start && character < run.End ? run.CodePoints[character - run.Start] : 0;
                // Line breaks and other invisible characters have no glyph. Without this, the box for missing letters would be shown.
                if (run.Glyphs[i] == 0 && codepoint < 0x10000 && (char.IsControl((char)codepoint) || char.IsWhiteSpace((char)codepoint)
                    || char.GetUnicodeCategory((char)codepoint) == UnicodeCategory.Format)) continue;

                glyphs.Add(new(face, run.Glyphs[i], new(at.X + place.Left + shift, place.BaseLine - (at.Y - line.YCoord - line.BaseLine)),
                    look.FontSize, look.Color, thicken, look.Italic, character));
                if (codepoint == ' ') shift += stretch;
            }

            // The space at which a line ends isn't part of the link's visible area.
            if (look.Link != null && run.RunKind != FontRunKind.TrailingWhitespace)
                Links.Add(new(look.Link, new(from, place.BaseLine - place.Descent, run.XCoord + run.Width + place.Left + shift - from,
                    place.Ascent + place.Descent)));
        }
    }

    static int CountSpaces(TextLine line)
    {
        var spaces = 0;
        foreach (var run in line.Runs)
        {
            if (run.RunKind != FontRunKind.Normal) continue;
            foreach (var c in run.CodePoints.AsSpan()) if (c == ' ') spaces++;
        }
        return spaces;
    }

    /// <summary>
    /// Whether a line break here would divide a word, including the punctuation after it. Scripts that are written without spaces can be
    /// broken anywhere; this applies to Thai and all scripts after it in Unicode.
    /// </summary>
    static bool IsWithinWord(TextBlock block, int index)
    {
        var last = block.CodePoints[index - 1];
        var next = block.CodePoints[index];
        return Holds(last) && (Holds(next) || next < 0x3000 && next != '—' && char.IsPunctuation((char)next));
        static bool Holds(int c) => c is 0xA0 or 0x202F or '\'' or '’' || c < 0x0E00 && char.IsLetterOrDigit((char)c);
    }

    /// <summary>
    /// Whether a line break between these two characters would divide a phrase. Words joined by a hyphen are a phrase. A Japanese phrase
    /// ends with punctuation, or with hiragana before another script. 'お' and 'ご' don't end a phrase, since they begin polite words.
    /// </summary>
    static bool IsWithinPhrase(int last, int next) => last == '-'
        || (IsJapanese(last) || IsJapanese(next)) && last < 0x10000 && char.IsLetterOrDigit((char)last)
        && (IsHiragana(next) || !IsHiragana(last) || last is 'お' or 'ご');

    static bool IsHiragana(int c) => c is >= 0x3041 and < 0x30A0;
    static bool IsJapanese(int c) => c is >= 0x3041 and < 0xA000;

    /// <summary>
    /// Lays out a number, such as "1,250" or "12:05". Numbers need no shaping, since their glyphs and advances are known. Returns false for
    /// other texts.
    /// </summary>
    bool BuildNumber(ReadOnlySpan<char> text, Font font, in TextStyle style, in TextBox box)
    {
        if (text.ContainsAnyExcept("0123456789.,:+-/%x× \u202F")) return false;
        var face = font.GetFace(style.Bold);
        var x = 0f;
        foreach (var c in text)
        {
            var (glyph, advance) = face.GetLatin(c);
            if (glyph == 0) return false;
            x += (advance + style.CharacterSpacing) * style.Size;
        }
        if (box.Overflow != TextOverflow.Overflow && x > box.Width || box.Wrap && x > box.Width && text.Contains(' ')) return false;

        var left = Start(box.Align, float.IsFinite(box.Width) ? box.Width : x, x);
        var at = new Vector2(left, -face.Ascent * style.Size);
        for (var i = 0; i < text.Length; i++)
        {
            var (glyph, advance) = face.GetLatin(text[i]);
            glyphs.Add(new(face, glyph, at, style.Size, null, 0, style.Italic, i));
            at.X += (advance + style.CharacterSpacing) * style.Size;
        }
        lines.Add(new(left, at.Y, face.Ascent * style.Size, face.Descent * style.Size, x));
        Size = new(x, (face.Ascent + face.Descent) * style.Size);
        return true;
    }

    /// <summary>
    /// Returns the caret's area before this character of a text without tags: it has no width, and is as high as the line.
    /// </summary>
    public Rect GetCaret(ReadOnlySpan<char> text, in TextStyle style, in TextBox box, int index)
    {
        var font = style.Font is { IsDestroyed: false } given ? given : Font.Placeholder;
        if (text.Length == 0)
        {
            var face = font.Face;
            return new(
                Start(box.Align, float.IsFinite(box.Width) ? box.Width : 0, 0), -(face.Ascent + face.Descent) * style.Size, 0,
                (face.Ascent + face.Descent) * style.Size);
        }
        Build("", style, box);
        var block = Shape(text, font, style, box, 1);
        var caret = block.GetCaretInfo(new(block.CharacterToCodePointIndex(Math.Clamp(index, 0, text.Length))));
        var line = lines[Math.Clamp(caret.LineIndex, 0, lines.Count - 1)];
        return new(caret.CaretXCoord + line.Left, line.BaseLine - line.Descent, 0, line.Ascent + line.Descent);
    }

    /// <summary>Returns the index of the character before which a touch here puts the caret. For texts without tags.</summary>
    public int GetIndex(ReadOnlySpan<char> text, in TextStyle style, in TextBox box, Vector2 at)
    {
        if (text.Length == 0) return 0;
        Build("", style, box);
        var block = Shape(text, style.Font is { IsDestroyed: false } given ? given : Font.Placeholder, style, box, 1);
        var i = lines.FindIndex(l => at.Y >= l.BaseLine - l.Descent);
        if (i < 0) i = lines.Count - 1;
        var hit = block.HitTestLine(i, at.X - lines[i].Left);
        return block.CodePointToCharacterIndex(Math.Max(hit.ClosestCodePointIndex, 0));
    }

    /// <summary>
    /// Writes a rectangle for each glyph. All glows come first, and then all outlines, so that none of them covers a neighbouring letter.
    /// </summary>
    public void Write(VertexList vertices, IndexList indices, Vector2 topLeft, in TextStyle style, int visibleCharacters = int.MaxValue)
    {
        if (style is { GlowWidth: > 0, GlowColor.A: > 0 })
            Write(
                vertices, indices, topLeft, visibleCharacters, style.GlowColor.WithAlpha(style.GlowColor.A * style.Color.A), false,
                style.OutlineWidth + style.GlowWidth / 2, style.GlowWidth);
        if (style is { OutlineWidth: > 0, OutlineColor.A: > 0 })
            Write(
                vertices, indices, topLeft, visibleCharacters, style.OutlineColor.WithAlpha(style.OutlineColor.A * style.Color.A), false,
                style.OutlineWidth, 0);
        Write(vertices, indices, topLeft, visibleCharacters, style.Color, true, 0, 0);
    }

    void Write(
        VertexList vertices, IndexList indices, Vector2 topLeft, int visibleCharacters, Color color, bool isFace, float thicken,
        float softness)
    {
        foreach (ref readonly var g in CollectionsMarshal.AsSpan(glyphs))
        {
            if (g.Character >= visibleCharacters) continue;
            var glyph = g.Face.GetGlyph(g.Id);
            if (ReferenceEquals(glyph, Glyph.Empty)) continue;

            var own = isFace && g.Color is { } tagged ? tagged.WithAlpha(tagged.A * color.A) : color;
            var look = new Vector4(glyph.TexelsPerEm, thicken + g.Thicken, softness, glyph.Channel);
            var origin = topLeft + g.At;
            var plane = glyph.Plane * g.Size;
            var low = g.Slanted ? plane.Y * Slant : 0;
            var high = g.Slanted ? plane.W * Slant : 0;
            var first = vertices.Count;
            Add(vertices, new(origin.X + plane.X + low, origin.Y + plane.Y, 0), own, new(glyph.UV.X, glyph.UV.Y), look);
            Add(vertices, new(origin.X + plane.X + high, origin.Y + plane.W, 0), own, new(glyph.UV.X, glyph.UV.W), look);
            Add(vertices, new(origin.X + plane.Z + high, origin.Y + plane.W, 0), own, new(glyph.UV.Z, glyph.UV.W), look);
            Add(vertices, new(origin.X + plane.Z + low, origin.Y + plane.Y, 0), own, new(glyph.UV.Z, glyph.UV.Y), look);
            indices.AddRange([first, first + 1, first + 2, first + 2, first + 3, first]);
        }
    }

    const float Slant = 0.2f;

    static void Add(VertexList vertices, Vector3 position, Color color, Vector2 uv, Vector4 look) =>
        vertices.Add(new() { Position = position, Normal = new(0, 0, -1), Color = color, UV0 = uv, UV1 = look });
}
