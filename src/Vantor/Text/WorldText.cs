using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>A text in the scene, which cameras draw. It is aligned relative to its object.</summary>
public sealed class WorldText : Renderer
{
    readonly TextLayout layout = new();
    readonly Mesh mesh = new();
    readonly TextBuffer text = new();
    int atlasVersion;

    [Authored] public string Text { get => text.Value; set => SetText(value); }

    /// <summary>Shows a text. For numbers, this allocates no memory.</summary>
    public void SetText(ReadOnlySpan<char> text)
    {
        if (this.text.Set(text)) atlasVersion = 0;
    }

    [Authored] public Font? Font { get; set => Change(ref field, value); }
    /// <summary>The height of the letters in units.</summary>
    [Authored] public float Size { get; set => Change(ref field, value); } = 1;
    [Authored] public Color Color { get; set => Change(ref field, value); } = Color.White;
    [Authored] public TextAlign Align { get; set => Change(ref field, value); } = TextAlign.Center;
    [Authored] public Color OutlineColor { get; set => Change(ref field, value); }
    [Authored] public float OutlineWidth { get; set => Change(ref field, value); }
    [Authored] public Color GlowColor { get; set => Change(ref field, value); }
    [Authored] public float GlowWidth { get; set => Change(ref field, value); }

    internal override Texture OwnTexture => GlyphAtlas.Texture;
    public override Bounds WorldBounds => Place(GetMesh().Bounds, Object.LocalToWorld);

    protected internal override void Draw(Camera camera, List<DrawItem> into)
    {
        var mesh = GetMesh();
        if (mesh.Indices.Count == 0) return;
        var item = ItemOf(mesh);
        if (SharedMaterial == null) item.Material = TextMaterial.Default;
        into.Add(item);
    }

    void Change<T>(ref T field, T value)
    {
        field = value;
        atlasVersion = 0;
    }

    Mesh GetMesh()
    {
        if (atlasVersion == GlyphAtlas.Version) return mesh;

        var font = Font != null ? Font
            : Text.Length > 0 ? Font.Placeholder
            : null;

        mesh.Clear();
        if (font != null)
        {
            var style = new TextStyle(font, Size / font.Face.CapHeight, Color)
            {
                OutlineColor = OutlineColor, OutlineWidth = OutlineWidth, GlowColor = GlowColor, GlowWidth = GlowWidth,
            };
            layout.Build(text.Span, style, new(float.PositiveInfinity, float.PositiveInfinity, Align, Tags: true));
            var left = Align switch { TextAlign.Center => -layout.Size.X / 2, TextAlign.Right => -layout.Size.X, _ => 0 };
            layout.Write(mesh.Vertices, mesh.Indices, new(left, layout.Size.Y / 2), style);
        }

        mesh.Apply();
        mesh.RecalculateBounds();
        atlasVersion = GlyphAtlas.Version;
        return mesh;
    }
}
