using System.Runtime.InteropServices;
using Vantor.Graphics;
using Vantor.Text;

namespace Vantor.UI;

/// <summary>
/// A text in the UI. It can contain the tags b, i, color, size, style, sprite, link and br. If it consists of digits and is set from a
/// buffer, nothing is allocated.
/// </summary>
public class TextLabel : Graphic, ILayoutElement
{
    static readonly TextLayout Measuring = new();

    TextLayout layout = new();
    /// <summary>Cached layouts of texts that are shown repeatedly, with the style and box that they were made for.</summary>
    List<(string Text, TextStyle Style, TextBox Box, TextLayout Layout)>? kept;
    readonly TextBuffer text = new();
    bool isStale = true, hasSprites;
    Vector2 laidOutFor;
    // The last two measured sizes: a layout needs the width without a limit, and the height for a given width.
    (float MaxWidth, Vector2 Size) measured = (float.NaN, default), measuredBefore = (float.NaN, default);

    static TextLabel() => GlyphAtlas.BeganAnew += static () =>
    {
        if (!Engine.IsRunning) return;
        foreach (var label in SceneObject.FindAll<TextLabel>(true)) label.MarkMesh();
    };

    [Authored] public virtual string Text { get => text.Value; set => SetText(value); }

    public void SetText(ReadOnlySpan<char> text)
    {
        if (this.text.Set(text)) MarkText();
    }

    [Authored] public Font? Font { get; set => Change(ref field, value); }
    [Authored] public float FontSize { get; set => Change(ref field, value); } = 36;
    /// <summary>Whether the text is shrunk until it fits, down to the smallest size.</summary>
    [Authored] public bool AutoSize { get; set => Change(ref field, value); }
    [Authored] public float MinFontSize { get; set => Change(ref field, value); } = 12;
    /// <summary>The largest size for <see cref="AutoSize"/>. If it is 0, <see cref="FontSize"/> is used.</summary>
    [Authored] public float MaxFontSize { get; set => Change(ref field, value); }
    [Authored] public bool Wrap { get; set => Change(ref field, value); } = true;
    /// <summary>
    /// Whether words are moved to the last line of a centred text if that line would otherwise be short, or a single word.
    /// </summary>
    [Authored] public bool Balanced { get; set => Change(ref field, value); } = true;
    [Authored] public bool RichText { get; set => Change(ref field, value); } = true;
    [Authored] public bool Bold { get; set => Change(ref field, value); }
    [Authored] public bool Italic { get; set => Change(ref field, value); }
    [Authored] public TextAlign Align { get; set => Change(ref field, value); } = TextAlign.Center;
    [Authored] public TextVerticalAlign VerticalAlign { get; set => Change(ref field, value); } = TextVerticalAlign.Middle;
    [Authored] public TextOverflow Overflow { get; set => Change(ref field, value); }
    [Authored] public Color OutlineColor { get; set => Change(ref field, value); }
    /// <summary>
    /// The width of the outline, in fractions of the font size. The width of the glow and both spacings have the same unit.
    /// </summary>
    [Authored] public float OutlineWidth { get; set => Change(ref field, value); }
    [Authored] public Color GlowColor { get; set => Change(ref field, value); }
    [Authored] public float GlowWidth { get; set => Change(ref field, value); }
    [Authored] public float CharacterSpacing { get; set => Change(ref field, value); }
    [Authored] public float LineSpacing { get; set => Change(ref field, value); }

    [Authored]
    public int MaxVisibleCharacters
    {
        get;
        set
        {
            field = value;
            MarkMesh();
        }
    } = int.MaxValue;

    public int LineCount => GetLayout().LineCount;
    /// <summary>Whether a part of the text didn't fit.</summary>
    public bool IsTruncated => GetLayout().IsTruncated;
    /// <summary>The font size after the text was shrunk.</summary>
    public float DrawnFontSize => GetLayout().FontSize;

    public override Texture? MainTexture => GlyphAtlas.Texture;
    protected override Material DefaultMaterial => TextMaterial.Default;

    float LargestSize => AutoSize && MaxFontSize > 0 ? MaxFontSize : FontSize;

    TextStyle Style => new(Font, LargestSize, Color)
    {
        Bold = Bold, Italic = Italic, OutlineColor = OutlineColor, OutlineWidth = OutlineWidth, GlowColor = GlowColor,
        GlowWidth = GlowWidth, CharacterSpacing = CharacterSpacing, LineSpacing = LineSpacing,
    };

    TextBox Box => new(Rect.Width, Rect.Height, Align, Wrap, Overflow, RichText, Balanced && Align == TextAlign.Center);

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        MarkText();
    }

    void MarkText()
    {
        isStale = true;
        measured.MaxWidth = float.NaN;
        measuredBefore.MaxWidth = float.NaN;
        MarkLayout();
        MarkMesh();
        if (hasSprites || RichText && text.Span.Contains("<sprite", StringComparison.OrdinalIgnoreCase)) PlaceSprites();
    }

    /// <summary>Places the sprites in the text. They are separate child objects, since they are in other textures.</summary>
    void PlaceSprites()
    {
        var layout = GetLayout();
        var sprites = layout.Sprites;
        hasSprites = sprites.Count > 0;

        // Existing objects are used again for the new sprites. Even a new label has some if it is a copy.
        var images = Object.GetAllInChildren<InlineSprite>(true);
        var topLeft = Rect.Area.Min + Rect.Area.Size * new Vector2(0, 1);
        var corner = GetTopLeft(layout.Size.Y) - topLeft;

        for (var i = 0; i < Math.Max(images.Length, sprites.Count); i++)
        {
            var image = i < images.Length ? images[i] : new SceneObject("Sprite", Object).Add<InlineSprite>();
            image.Object.Active = i < sprites.Count;
            if (i >= sprites.Count) continue;

            var (sprite, area, _) = sprites[i];
            image.Sprite = sprite;
            image.Touchable = false;
            image.Color = Color.White.WithAlpha(Color.A);

            var rect = image.Rect;
            rect.AnchorMin = new(0, 1);
            rect.AnchorMax = new(0, 1);
            rect.Pivot = default;
            rect.SizeDelta = area.Size;
            rect.AnchoredPosition = area.Min + corner;
        }
    }

    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        if (hasSprites) PlaceSprites();
    }

    /// <summary>
    /// Lays out the current text and caches the result, so that showing the text again costs nothing. Used for words that are shown during
    /// a song.
    /// </summary>
    public void KeepLayout()
    {
        var layout = GetLayout();
        kept ??= [];
        if (!kept.Exists(entry => ReferenceEquals(entry.Layout, layout)))
            kept.Add((Text, Style with { Color = default }, Box, layout));
        // The mesh is built now, which allocates its memory and adds the letters to the atlas.
        Mesh.Clear();
        Populate(Mesh);
        MarkMesh();
    }

    bool TakeKept(in TextBox box)
    {
        if (kept is null) return false;

        var style = Style with { Color = default };
        var isKept = false;
        foreach (ref var entry in CollectionsMarshal.AsSpan(kept))
        {
            if (!text.Span.SequenceEqual(entry.Text) || entry.Box != box || entry.Style != style)
            {
                isKept |= ReferenceEquals(entry.Layout, layout);
                continue;
            }

            layout = entry.Layout;
            return true;
        }

        // The current layout is cached, so the next text mustn't overwrite it.
        if (isKept) layout = new();
        return false;
    }

    TextLayout GetLayout()
    {
        var box = Box;
        var room = new Vector2(box.Width, box.Height);
        if (!isStale && room == laidOutFor) return layout;
        isStale = false;
        laidOutFor = room;
        if (TakeKept(box)) return layout;
        if (AutoSize) layout.Fit(text.Span, Style, box, Math.Min(MinFontSize, LargestSize), LargestSize);
        else layout.Build(text.Span, Style, box);
        return layout;
    }

    Vector2 GetTopLeft(float textHeight)
    {
        var area = Rect.Area;
        var free = area.Height - textHeight;
        return new(
            area.X, area.Max.Y - VerticalAlign switch { TextVerticalAlign.Middle => free / 2, TextVerticalAlign.Bottom => free, _ => 0 });
    }

    protected override void Populate(MeshBuilder mesh)
    {
        var layout = GetLayout();
        layout.Write(mesh.Vertices, mesh.Indices, GetTopLeft(layout.Size.Y), Style, MaxVisibleCharacters);
    }

    public Vector2 PreferredTextSize(float maxWidth = float.PositiveInfinity)
    {
        if (measured.MaxWidth == maxWidth) return measured.Size;
        if (measuredBefore.MaxWidth == maxWidth) return measuredBefore.Size;
        Measuring.Build(text.Span, Style, new(maxWidth, float.PositiveInfinity, TextAlign.Left, Wrap, TextOverflow.Overflow, RichText));
        measuredBefore = measured;
        measured = (maxWidth, Measuring.Size);
        return measured.Size;
    }

    public float MinSize(int axis) => 0;

    public float PreferredSize(int axis)
    {
        if (axis == 0) return PreferredTextSize().X;
        return PreferredTextSize(Wrap ? Rect.Width : float.PositiveInfinity).Y;
    }

    public float FlexibleSize(int axis) => 0;
    public int LayoutPriority => 0;

    /// <summary>Returns the id of the link at a point on the screen, or null.</summary>
    public string? LinkAt(Vector2 screen)
    {
        if (!Rect.ScreenToLocal(screen, out var at)) return null;
        var layout = GetLayout();
        at -= GetTopLeft(layout.Size.Y);
        foreach (var link in layout.Links) if (link.Area.Contains(at)) return link.Id;
        return null;
    }

    /// <summary>The number of links in the text. If a link continues in another line, it counts again there.</summary>
    public int LinkCount => GetLayout().Links.Count;

    /// <summary>Returns the link's area on the screen, in pixels.</summary>
    public Rect GetLinkArea(int index)
    {
        var layout = GetLayout();
        var area = layout.Links[index].Area;
        var corner = GetTopLeft(layout.Size.Y);
        return Vantor.Rect.FromMinMax(Rect.LocalToScreen(area.Min + corner), Rect.LocalToScreen(area.Max + corner));
    }

    /// <summary>
    /// Returns the caret's area before this character, in local units: it has no width, and is as high as the line. For texts without tags.
    /// </summary>
    public Rect CaretAt(int index)
    {
        var caret = Measuring.GetCaret(text.Span, Style, Box, index);
        var corner = GetTopLeft(text.Span.Length > 0 ? Measuring.Size.Y : caret.Height);
        return caret with { X = caret.X + corner.X, Y = caret.Y + corner.Y };
    }

    /// <summary>Returns the index of the character before which a touch here puts the caret. For texts without tags.</summary>
    public int IndexAt(Vector2 screen) =>
        Rect.ScreenToLocal(screen, out var at)
            ? Measuring.GetIndex(text.Span, Style, Box, at - GetTopLeft(GetLayout().Size.Y)) : text.Span.Length;
}

/// <summary>A small picture that a text shows between its words.</summary>
sealed class InlineSprite : Image;
