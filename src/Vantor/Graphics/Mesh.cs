namespace Vantor.Graphics;

/// <summary>
/// Triangles, clockwise ones facing front. Rewriting the lists every frame is cheap and allocates nothing once they have grown.
/// </summary>
public sealed class Mesh : Asset
{
    Bounds? bounds;
    bool boundsFixed;

    public VertexList Vertices { get; } = new();
    /// <summary>Three to a triangle.</summary>
    public IndexList Indices { get; } = new();
    public MeshSkin? Skin { get; set; }

    /// <summary>Follows the vertices until it is set; set it where a shader moves them.</summary>
    public Bounds Bounds
    {
        get => bounds ??= Measure();
        set
        {
            bounds = value;
            boundsFixed = true;
        }
    }

    public void Clear()
    {
        Vertices.Clear();
        Indices.Clear();
    }

    /// <summary>Tells the renderer that the lists changed.</summary>
    public void Apply()
    {
        if (!boundsFixed) bounds = null;
        Changed = Drawing.FrameNumber;
        IsStale = true;
    }

    public void RecalculateBounds()
    {
        bounds = null;
        boundsFixed = false;
    }

    public void RecalculateNormals()
    {
        var vertices = Vertices.Span;
        var indices = Indices.Span;
        foreach (ref var v in vertices) v.Normal = default;
        for (var i = 0; i + 2 < indices.Length; i += 3)
        {
            ref var a = ref vertices[indices[i]];
            ref var b = ref vertices[indices[i + 1]];
            ref var c = ref vertices[indices[i + 2]];
            var normal = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
            a.Normal += normal;
            b.Normal += normal;
            c.Normal += normal;
        }
        foreach (ref var v in vertices) v.Normal = v.Normal == default ? default : Vector3.Normalize(v.Normal);
    }

    public Mesh Clone()
    {
        var clone = new Mesh { Name = Name, Skin = Skin, bounds = bounds, boundsFixed = boundsFixed };
        clone.Vertices.AddRange(Vertices.Span);
        clone.Indices.AddRange(Indices.Span);
        return clone;
    }

    /// <summary>Where a ray in the mesh's own space first meets a triangle, from either side.</summary>
    public bool IsHitBy(Ray ray, out float distance, out Vector3 normal)
    {
        distance = float.MaxValue;
        normal = default;
        var vertices = Vertices.Span;
        var indices = Indices.Span;

        for (var i = 0; i + 2 < indices.Length; i += 3)
        {
            var a = vertices[indices[i]].Position;
            var ab = vertices[indices[i + 1]].Position - a;
            var ac = vertices[indices[i + 2]].Position - a;
            var across = Vector3.Cross(ray.Direction, ac);
            var slope = Vector3.Dot(ab, across);
            if (Math.Abs(slope) < 1e-9f) continue;

            var from = ray.Origin - a;
            var u = Vector3.Dot(from, across) / slope;
            var up = Vector3.Cross(from, ab);
            var v = Vector3.Dot(ray.Direction, up) / slope;
            var at = Vector3.Dot(ac, up) / slope;
            if (u < 0 || v < 0 || u + v > 1 || at < 0 || at >= distance) continue;

            distance = at;
            normal = Vector3.Normalize(Vector3.Cross(ab, ac));
        }
        return distance < float.MaxValue;
    }

    Bounds Measure()
    {
        if (Vertices.Count == 0) return default;
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (ref var v in Vertices.Span)
        {
            min = Vector3.Min(min, v.Position);
            max = Vector3.Max(max, v.Position);
        }
        return new((min + max) / 2, max - min);
    }

    // Used by the draw queue: the mesh's own buffers on the graphics card, or its place in this frame's shared upload.
    internal int Changed = -1, Uploaded = -1;
    internal bool IsStale = true;
    internal readonly OwnGeometry Own = new();
    internal (int Upload, int FirstVertex, int FirstIndex) Shared;
}

/// <summary>
/// A mesh's buffers on the graphics card, freed when the mesh is collected. If the mesh had the finaliser itself, its lists would outlive
/// the collection that finds it.
/// </summary>
sealed class OwnGeometry
{
    public int Handle;
    public IGraphicsDevice? Device;

    ~OwnGeometry()
    {
        if (Handle != 0) PendingDeletions.Add(Device!, PendingDeletions.Kind.Geometry, Handle);
    }
}
