namespace Kestrine.Game.UI.Images;

/// <summary>Draws an animated skeleton, scaled to fit into its rectangle.</summary>
public sealed class SkeletonGraphic : Graphic
{
    Skeleton? skeleton;
    Texture? texture;
    string skin = "", animation = "";
    Rect bounds;
    double begin;

    public override Texture? MainTexture => texture;

    /// <param name="shown">If null, nothing is shown.</param>
    public void Play(Skeleton? shown, Texture? atlas, string inSkin = "", string playing = "")
    {
        skeleton = shown;
        texture = atlas;
        skin = inSkin;
        animation = playing;
        begin = Time.Now;
        bounds = Measure();
        MarkMaterial();
        MarkMesh();
    }

    /// <summary>
    /// Measures the skeleton at the animation's start. Parts that move farther out later are ignored: to fit them in, the whole picture
    /// would have to be smaller.
    /// </summary>
    Rect Measure()
    {
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var quad in skeleton?.Draw(skin, animation, 0) ?? [])
            foreach (var corner in (ReadOnlySpan<Vector2>)[quad.A, quad.B, quad.C, quad.D])
            {
                min = Vector2.Min(min, corner);
                max = Vector2.Max(max, corner);
            }
        return max.X > min.X && max.Y > min.Y ? new(min.X, min.Y, max.X - min.X, max.Y - min.Y) : new(0, 0, 1, 1);
    }

    protected override void OnUpdate()
    {
        if (skeleton != null) MarkMesh();
    }

    protected override void Populate(MeshBuilder mesh)
    {
        if (skeleton == null) return;
        var area = Rect.Area;
        var scale = Math.Min(area.Width / bounds.Width, area.Height / bounds.Height);
        var offset = area.Center - bounds.Center * scale;
        foreach (var quad in skeleton.Draw(skin, animation, (float)(Time.Now - begin)))
        {
            var first = Add(quad.A, quad.UV.Min);
            Add(quad.B, new(quad.UV.Min.X, quad.UV.Max.Y));
            Add(quad.C, quad.UV.Max);
            Add(quad.D, new(quad.UV.Max.X, quad.UV.Min.Y));
            mesh.AddTriangle(first, first + 1, first + 2);
            mesh.AddTriangle(first + 2, first + 3, first);
        }

        int Add(Vector2 at, Vector2 uv) => mesh.Add(new(at * scale + offset, 0), Color, uv);
    }
}
