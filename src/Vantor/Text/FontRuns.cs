/*
 * Divides styled text into runs of one direction and one typeface, lets the layout library shape
 * them and break them into lines, and can end the last line in dots. Layout is the entry and keeps
 * a fixed order: direction levels, runs, shaping, line breaks, dots, final placement. The results
 * stay in the block. The extern methods at the end give access to the library's private members.
 * The two bidirectional objects are reused by each layout, so layouts must not overlap.
 */
using System.Runtime.CompilerServices;
using System.Text;
using Topten.RichTextKit;
using Topten.RichTextKit.Utils;

namespace Vantor.Text;

/// <summary>
/// Lays out a block like <see cref="TextBlock.Layout"/>, but chooses the typeface of each part itself: the library would open a native font
/// for each part, and leave it to the finaliser. This class calls private methods of the library, so a new version of the library must
/// first pass the tests for texts.
/// </summary>
static class FontRuns
{
    /// <summary>
    /// Type names with their assembly, since the types can't be named in C# here. The accessors
    /// below look them up at run time.
    /// </summary>
    const string Library = ", Topten.RichTextKit", BidiType = "Topten.RichTextKit.Bidi" + Library,
        BidiDataType = "Topten.RichTextKit.BidiData" + Library, ClustersType = "Topten.RichTextKit.GraphemeClusterAlgorithm" + Library;

    static readonly object Bidi = NewBidi(), BidiData = NewBidiData();
    const int ThinSpace = 0x2009;
    static readonly Utf32Buffer Dots = new("…");

    /// <param name="block">
    /// The block with the text. It must come from <see cref="Shaping.Begin"/>, which resets it.
    /// </param>
    public static void Layout(TextBlock block, Font font, bool endsInDots)
    {
        var text = block.CodePoints.AsSlice();
        // Cleared before Lines and Truncated are read below. While the flag is set, the library
        // would start its own layout for them.
        NeedsLayout(block) = false;
        if (text.Length == 0) return;

        Init(BidiData, text, (sbyte)block.BaseDirection);
        Process(Bidi, BidiData);
        var levels = GetLevels(Bidi);
        // The direction found in the text replaces the requested one, which may have been
        // automatic. EndInDots reads it for the ellipsis.
        BaseDirection(block) = (TextDirection)GetBaseLevel(Bidi);
        // Narrow spaces are shaped as thin ones, which have the right width. They are restored before lines are broken, since a line can
        // end at a thin space, but not at a narrow one.
        Replace(text, Face.NarrowSpace, ThinSpace);
        foreach (var style in block.StyleRuns) AddRuns(block, font, style, text, levels);
        // Shapes the runs that are still waiting. This must happen while the thin spaces are in
        // the text.
        FlushRuns(block);
        Replace(text, ThinSpace, Face.NarrowSpace);
        BreakLines(block);
        if (endsInDots && block.Truncated) EndInDots(block, font);
        FinalizeLines(block);
    }

    /// <summary>
    /// Writes through the slice into the block's own code points. One replaces one, so positions,
    /// style runs and levels remain valid.
    /// </summary>
    static void Replace(Slice<int> text, int old, int other)
    {
        for (var i = 0; i < text.Length; i++)
            if (text[i] == old) text[i] = other;
    }

    static void AddRuns(TextBlock block, Font font, StyleRun style, Slice<int> text, Slice<sbyte> levels)
    {
        var own = GetFace(style.Style);
        var face = own;
        for (int start = style.Start, end; start < style.End; start = end)
        {
            face = Choose(start, face);
            // Only the parity of a level matters: levels 0 and 2 both run left to right and can
            // share a run. Faces can be compared by reference, since Face.Of returns the same
            // object for a typeface. If the font lacks the last two of five characters and one
            // fallback has both, the runs have lengths 3 and 2.
            for (end = start + 1; end < style.End && levels[end] % 2 == levels[start] % 2 && Choose(end, face) == face;) end++;
            var direction = levels[start] % 2 == 0 ? TextDirection.LTR : TextDirection.RTL;
            AddRun(block, style, start, end - start, direction, style.Style, face.Typeface, own.Typeface);
        }

        Face Choose(int i, Face before)
        {
            // Accents must stay with their letter.
            if (i > style.Start && !IsBoundary(null, text, i)) return before;
            var c = text[i];
            if (own.Has(c)) return own;
            // Staying with the previous fallback avoids a new run, even if an earlier fallback has
            // the character too.
            if (before != own && before.Has(c)) return before;
            // Spaces and sprite places don't need a fallback's glyph, so they stay in the own
            // face. The validity check comes first because the Rune constructor throws for lone
            // surrogates.
            if (c == Shaping.SpritePlace || Rune.IsValid(c) && Rune.IsWhiteSpace(new(c))) return own;
            return font.FindFallback(c) is { } other ? Face.Of(other) : own;
        }
    }

    static Face GetFace(IStyle style) => ((TextRun)style).StandIn ?? ((TextRun)style).Face;

    /// <summary>Shortens the last line until an ellipsis fits after it, and adds the ellipsis.</summary>
    static void EndInDots(TextBlock block, Font font)
    {
        if (block.Lines.Count == 0) return;
        var line = block.Lines[^1];
        // The line's own list, not a copy: removing and adding runs changes the line itself.
        var runs = (List<FontRun>)line.Runs;
        // If the line reaches the end of the text, nothing was cut off after it.
        if (runs.Count == 0 || runs[^1].End == block.Length) return;

        runs.RemoveAll(static r => r.RunKind == FontRunKind.TrailingWhitespace);
        if (runs.Count == 0) return;
        var last = runs[^1];
        var own = GetFace(last.Style);
        var face = own.Has('…') || font.FindFallback('…') is not { } other ? own : Face.Of(other);
        var dots = CreateRun(block, last.StyleRun, Dots.AsSlice(), BaseDirection(block), last.Style, face.Typeface, own.Typeface);
        dots.RunKind = FontRunKind.Ellipsis;

        // Without a maximum width, the excess is hugely negative and nothing is shortened. With
        // runs of 60 and 50, dots of 10 and a maximum of 100, it is 20, so the last run is cut to
        // at most 30.
        var excess = runs.Sum(static r => r.Width) + dots.Width - (block.MaxWidth ?? float.MaxValue);
        while (excess > 0 && runs.Count > 0)
        {
            var run = runs[^1];
            var end = run.Width < excess ? run.Start : FindBreak(run, run.Width - excess, false);
            // A break at the run's start means that no part of it fits, so the whole run is
            // removed below.
            if (end > run.Start)
            {
                Split(run, end);
                break;
            }
            runs.RemoveAt(runs.Count - 1);
            // Removing this run has freed enough width. Otherwise, the run before it must give up
            // the rest.
            if (run.Width >= excess) break;
            excess -= run.Width;
        }
        if (runs.Count > 0) DropClosingMark(block, runs[^1]);
        runs.Add(dots);
        PlaceRuns(block, line);
    }

    /// <summary>Removes punctuation before the ellipsis. Otherwise, a full stop there would look like a fourth dot.</summary>
    static void DropClosingMark(TextBlock block, FontRun run)
    {
        // At least one character of the run is kept, so a run of only full stops doesn't become
        // empty.
        var end = run.End;
        while (end > run.Start + 1 && block.CodePoints[end - 1] is '.' or ',' or '。' or '、' or ' ') end--;
        if (end < run.End) Split(run, end);
    }

    /// <summary>
    /// Returns a reference to the private field, so that assigning to the call's result writes the
    /// field. A name that doesn't match the library fails only when the accessor is called, not
    /// when this is compiled.
    /// </summary>
    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_needsLayout")]
    static extern ref bool NeedsLayout(TextBlock block);
    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_resolvedBaseDirection")]
    static extern ref TextDirection BaseDirection(TextBlock block);
    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = "AddFontRun")]
    static extern void AddRun(
        TextBlock block, StyleRun styleRun, int start, int length, TextDirection direction, IStyle style, SkiaSharp.SKTypeface typeface,
        SkiaSharp.SKTypeface asFallbackFor);
    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = "CreateFontRun")]
    static extern FontRun CreateRun(
        TextBlock block, StyleRun styleRun, Slice<int> codePoints, TextDirection direction, IStyle style, SkiaSharp.SKTypeface typeface,
        SkiaSharp.SKTypeface asFallbackFor);
    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = "FlushUnshapedRuns")]
    static extern void FlushRuns(TextBlock block);
    /// <summary>
    /// Without a Name, the accessor looks for a method with its own name, so it can't be renamed
    /// freely.
    /// </summary>
    [UnsafeAccessor(UnsafeAccessorKind.Method)]
    static extern void BreakLines(TextBlock block);
    [UnsafeAccessor(UnsafeAccessorKind.Method)]
    static extern void FinalizeLines(TextBlock block);
    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = "LayoutLine")]
    static extern void PlaceRuns(TextBlock block, TextLine line);

    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = "FindBreakPosition")]
    static extern int FindBreak(FontRun run, float maxWidth, bool force);
    [UnsafeAccessor(UnsafeAccessorKind.Method)]
    static extern FontRun Split(FontRun run, int splitAtCodePoint);

    [UnsafeAccessor(UnsafeAccessorKind.Constructor)]
    [return: UnsafeAccessorType(BidiType)]
    static extern object NewBidi();
    [UnsafeAccessor(UnsafeAccessorKind.Constructor)]
    [return: UnsafeAccessorType(BidiDataType)]
    static extern object NewBidiData();
    [UnsafeAccessor(UnsafeAccessorKind.Method)]
    static extern void Init([UnsafeAccessorType(BidiDataType)] object data, Slice<int> codePoints, sbyte paragraphEmbeddingLevel);
    [UnsafeAccessor(UnsafeAccessorKind.Method)]
    static extern void Process([UnsafeAccessorType(BidiType)] object bidi, [UnsafeAccessorType(BidiDataType)] object data);
    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = "get_ResolvedLevels")]
    static extern Slice<sbyte> GetLevels([UnsafeAccessorType(BidiType)] object bidi);
    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = "get_ResolvedParagraphEmbeddingLevel")]
    static extern int GetBaseLevel([UnsafeAccessorType(BidiType)] object bidi);
    /// <summary>
    /// For a static method, the first argument only tells the type to search, so callers pass null.
    /// </summary>
    [UnsafeAccessor(UnsafeAccessorKind.StaticMethod)]
    static extern bool IsBoundary([UnsafeAccessorType(ClustersType)] object? type, Slice<int> codePoints, int position);
}
