/*
 * Draws a sprite as a flat grid of vertices on a child object, with rows spread along z.
 * Initialise must come first: it makes the renderer and derives the UVs, the borders and Type from
 * the sprite. AllocateForHeight may then reserve memory, and Create builds the rows from these
 * values, so a changed sprite or scale needs Initialise and Create again. Tint and Alpha only
 * recolour the vertices that exist.
 */
namespace Kestrine.Play.Drawing;

/// <summary>
/// A sprite that lies flat on the track and bends with it. Its width lies along x, and its length along z. If the sprite has borders at
/// both ends, these keep their size.
/// </summary>
public sealed class RhythmGameSpriteElement : Component
{
    public enum SpriteType { Normal, Sliced9 }

    const float DIVISIONS_PER_UNIT = 3;

    static readonly int MainTextureId = Shader.Property("_MainTex");

    [Authored] Color tint = Color.White;
    [Authored] float alpha = 1;
    [Authored] Sprite? sprite = null;
    /// <summary>Whether the shown part of the texture is made square, by extending its shorter side.</summary>
    [Authored] bool forceSquareUVs = false;
    [Authored] RhythmGameMaterialType materialType = RhythmGameMaterialType.None;

    [Inject(Optional = true)] readonly RhythmGameMaterialProvider? rhythmGameMaterialProvider = null;

    /// <summary>
    /// The renderer shares this instance, so Create can refill it without assigning it again.
    /// </summary>
    readonly Mesh mesh = new();
    SceneObject? meshRoot;
    MeshRenderer? meshRenderer;
    /// <summary>
    /// X and Y hold the left and near side, Z and W the right and far side. The UVs are positions
    /// in the texture, while the border holds widths in track units.
    /// </summary>
    Vector4 outerUVs = new(0, 0, 1, 1), innerUVs = new(0, 0, 1, 1), border;

    public Sprite? Sprite => sprite;
    public MeshRenderer? MeshRenderer => meshRenderer;
    public SpriteType Type { get; private set; }

    public Color Tint
    {
        get => tint;
        set
        {
            tint = value;
            RefreshColors();
        }
    }

    public float Alpha
    {
        get => alpha;
        set
        {
            alpha = value;
            RefreshColors();
        }
    }

    Color VertexColor => tint.WithAlpha(tint.A * alpha);

    /// <param name="pixelsPerUnit">The number of texture pixels in one unit of the track. It determines the borders' size.</param>
    public void Initialise(float pixelsPerUnit)
    {
        if (!meshRoot)
        {
            meshRoot = new("Mesh", Object) { Layer = Object.Layer };
            meshRenderer = meshRoot.Add<MeshRenderer>(renderer => renderer.SharedMesh = mesh);
        }

        ApplySprite();
        if (sprite)
        {
            outerUVs = forceSquareUVs ? Square(sprite.OuterUV) : sprite.OuterUV;
            innerUVs = sprite.InnerUV;
            border = sprite.Border / pixelsPerUnit;
        }
        else
        {
            outerUVs = new(0, 0, 1, 1);
            innerUVs = new(0, 0, 1, 1);
            border = default;
        }
        // Borders at the sides alone don't count: slicing needs one at each end, which also keeps
        // the divisor of fitZ in Create above zero.
        Type = border.Y > 0 && border.W > 0 ? SpriteType.Sliced9 : SpriteType.Normal;
    }

    /// <summary>Changes the sprite. The mesh is adapted to it by the next <see cref="Initialise"/> and <see cref="Create"/>.</summary>
    public void SetSprite(Sprite? sprite)
    {
        this.sprite = sprite;
        ApplySprite();
    }

    void ApplySprite()
    {
        // SetSprite may come before Initialise, when there is no renderer yet; Initialise then
        // applies the sprite.
        if (!meshRenderer) return;
        if (materialType != RhythmGameMaterialType.None && rhythmGameMaterialProvider
            && rhythmGameMaterialProvider.GetMaterial(materialType) is { } material)
            meshRenderer.SharedMaterial = material;
        if (!sprite) return;
        // The texture is set as an override, since other objects share the material.
        var overrides = meshRenderer.Overrides ??= new();
        overrides.Set(MainTextureId, sprite.Texture);
    }

    /// <summary>
    /// For (0.2, 0.4, 0.6, 0.6) the centre is (0.4, 0.5) and half the longer side is 0.2, which
    /// gives (0.2, 0.3, 0.6, 0.7). The clamp keeps the result within the texture.
    /// </summary>
    static Vector4 Square(Vector4 uvs)
    {
        Vector2 center = new((uvs.X + uvs.Z) / 2, (uvs.Y + uvs.W) / 2), half = new(Math.Max(uvs.Z - uvs.X, uvs.W - uvs.Y) / 2);
        return Vector4.Clamp(new(center - half, center.X + half.X, center.Y + half.Y), Vector4.Zero, Vector4.One);
    }

    public float GetHeightForWidth(float width) => sprite ? width * sprite.Area.Height / sprite.Area.Width : 0;
    public float GetWidthForHeight(float height) => sprite ? height * sprite.Area.Width / sprite.Area.Height : 0;

    /// <summary>Reserves memory for a sprite of up to this length.</summary>
    public void AllocateForHeight(float length)
    {
        mesh.Clear();
        var isSliced = Type == SpriteType.Sliced9;
        // Slicing needs two more rows, for the inner edges of the borders. A length of 4 gives 12
        // + 2 rows of 4 vertices, so 56 vertices and 13 * 3 * 6 = 234 indices.
        var rows = CountRows(length) + (isSliced ? 2 : 0);
        var columns = isSliced ? 4 : 2;
        mesh.Vertices.Grow(rows * columns);
        mesh.Indices.Grow((rows - 1) * (columns - 1) * 6);
        mesh.Clear();
    }

    /// <summary>
    /// A face needs at least two rows, and Create divides by the number of rows minus one.
    /// </summary>
    static int CountRows(float length) => Math.Max(2, (int)MathF.Round(length * DIVISIONS_PER_UNIT));

    public void Create(float width, float length)
    {
        mesh.Clear();
        var rows = CountRows(length);
        if (Type == SpriteType.Normal)
        {
            for (var i = 0; i < rows; i++)
            {
                var along = i / (rows - 1f);
                AddRow(
                    [-width / 2, width / 2], [outerUVs.X, outerUVs.Z], (along - 0.5f) * length, float.Lerp(outerUVs.Y, outerUVs.W, along));
            }
            Finish(columns: 2);
            return;
        }

        // Borders that don't fit shrink in proportion: two of 1 each on a length of 1 become 0.5
        // each and meet in the middle. Without side borders, a positive width is divided by zero,
        // which gives infinity and so a factor of 1.
        float fitX = Math.Min(1, width / (border.X + border.Z)), fitZ = Math.Min(1, length / (border.Y + border.W));
        var left = border.X * fitX;
        var right = border.Z * fitX;
        var near = border.Y * fitZ;
        var far = length - border.W * fitZ;
        // The flags let each border row in once, just before the first regular row that reaches
        // it. The last regular row lies at the full length, beyond both edges, so neither is
        // missed.
        bool passedNear = false, passedFar = false;
        for (var i = 0; i < rows; i++)
        {
            var z = length * i / (rows - 1);
            // An additional row of vertices is placed at the inner edge of each border.
            if (!passedNear && z >= near) AddSlicedRow(near);
            passedNear |= z >= near;
            if (!passedFar && z >= far) AddSlicedRow(far);
            passedFar |= z >= far;
            AddSlicedRow(z);
        }
        Finish(columns: 4);

        void AddSlicedRow(float z) => AddRow(
            [-width / 2, left - width / 2, width / 2 - right, width / 2], [outerUVs.X, innerUVs.X, innerUVs.Z, outerUVs.Z],
            z - length / 2, GetV(z));

        // Maps z to the texture in three pieces, so that only the middle one stretches. If the
        // borders meet, the middle has no length and its start is used.
        float GetV(float z)
        {
            if (z < near) return float.Lerp(outerUVs.Y, innerUVs.Y, z / near);
            if (z <= far) return float.Lerp(innerUVs.Y, innerUVs.W, far > near ? (z - near) / (far - near) : 0);
            return float.Lerp(innerUVs.W, outerUVs.W, (z - far) / (length - far));
        }
    }

    void AddRow(ReadOnlySpan<float> x, ReadOnlySpan<float> u, float z, float v)
    {
        for (var i = 0; i < x.Length; i++)
            mesh.Vertices.Add(new() { Position = new(x[i], 0, z), Normal = Vector3.UnitY, Color = VertexColor, UV0 = new(u[i], v) });
    }

    /// <summary>
    /// Relies on rows of equal size, added from near to far. Each vertex outside the last row and
    /// the last column starts a cell of two triangles; with 2 columns the first cell is 0, 2, 1 and
    /// 1, 2, 3.
    /// </summary>
    void Finish(int columns)
    {
        for (var i = 0; i + columns < mesh.Vertices.Count; i++)
            if (i % columns != columns - 1) mesh.Indices.AddRange([i, i + columns, i + 1, i + 1, i + columns, i + columns + 1]);
        mesh.Apply();
    }

    /// <summary>
    /// Before the first Create there are no vertices to change; AddRow reads the current colour
    /// when it adds them.
    /// </summary>
    void RefreshColors()
    {
        foreach (ref var vertex in mesh.Vertices.Span) vertex.Color = VertexColor;
        mesh.Apply();
    }

    protected override void OnDestroyed()
    {
        if (meshRoot) meshRoot.Destroy();
    }
}
