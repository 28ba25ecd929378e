namespace Vantor.Graphics;

/// <summary>
/// A mesh of triangles, which are seen from the front if their vertices are in clockwise order. The lists of vertices and indices can be
/// rewritten every frame: after they have reached their full size, this allocates nothing.
/// </summary>
public sealed class Mesh : Asset
{
    Bounds? bounds;
    bool boundsFixed;

    public VertexList Vertices { get; } = new();
    /// <summary>The indices of the triangles' vertices, three for each triangle.</summary>
    public IndexList Indices { get; } = new();
    public MeshSkin? Skin { get; set; }

    /// <summary>
    /// The mesh's bounds. They are calculated from the vertices, unless other bounds are set. Set them if a shader moves the vertices.
    /// </summary>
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

    /// <summary>Must be called after vertices or indices were changed, so that the mesh is uploaded again.</summary>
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

    /// <summary>Finds where a ray, given in the mesh's own space, first hits a triangle from either side.</summary>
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

    // The draw queue uses these fields for the mesh's own buffers on the graphics card, or for its position in this frame's shared upload.
    internal int Changed = -1, Uploaded = -1;
    internal bool IsStale = true;
    internal readonly OwnGeometry Own = new();
    internal (int Upload, int FirstVertex, int FirstIndex) Shared;
}

/// <summary>
/// A mesh's buffers on the graphics card, which are freed when the mesh is garbage-collected. If the mesh itself had the finaliser, its
/// lists would stay in memory until a second collection.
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
