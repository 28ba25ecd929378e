namespace Kestrine.Game.Play.Visuals.Ribbons;

/// <summary>A point of a ribbon's cross-section: 0 to 1 across it from the left, and above the track in widths of a tile.</summary>
readonly record struct RibbonEdge(float Across, float Height, Vector3 Normal, Color Color);

/// <summary>
/// A ribbon's surface, as rows of one cross-section. Vertices know which section of the path they belong to and where in it, and the path is
/// given later. Normals have x along the path and z to its left.
/// </summary>
sealed class RibbonMesh(float depthValue, params RibbonEdge[] crossSection)
{
    readonly Mesh mesh = new() { Bounds = new(Vector3.Zero, new(1000)) };

    /// <param name="width">Narrows the cross-section towards its middle.</param>
    /// <param name="ahead">Turns the sides towards the path's start at -1, towards its end at 1.</param>
    /// <param name="isWall">Faces along the path, as what closes its ends.</param>
    /// <param name="isSolid">Fills in what is transparent.</param>
    public RibbonMesh AddRow(int section, float along, float width = 1, float height = 1, float ahead = 0, bool isWall = false, bool isSolid = false)
    {
        float aside = MathF.Sqrt(1 - ahead * ahead);
        return AddRow(section, along, Array.ConvertAll(crossSection, edge => new RibbonEdge(
            0.5f + (edge.Across - 0.5f) * width, edge.Height * height,
            isWall ? new(ahead, 0, 0) : new(ahead * MathF.Abs(edge.Normal.Z), edge.Normal.Y, aside * edge.Normal.Z),
            isWall ? crossSection[0].Color : isSolid ? edge.Color.WithAlpha(1) : edge.Color)));
    }

    /// <summary>Of as many edges as the last one.</summary>
    public RibbonMesh AddRow(int section, float along, RibbonEdge[] edges)
    {
        int first = mesh.Vertices.Count;
        foreach (RibbonEdge edge in edges)
            mesh.Vertices.Add(new()
            {
                Position = new(0, edge.Height, 0), Normal = edge.Normal, Tangent = new(depthValue, 0, 0, 0), Color = edge.Color,
                UV1 = new(section, 0, 0, 0), UV2 = new(edge.Across, along, 0, 0),
            });
        for (int i = 0; first > 0 && i + 1 < edges.Length; i++)
        {
            int near = first - edges.Length + i, far = first + i;
            mesh.Indices.AddRange([near, far, far + 1, near, far + 1, near + 1]);
        }
        return this;
    }

    public Mesh Finish(float tileWidth)
    {
        foreach (ref Vertex vertex in mesh.Vertices.Span) vertex.Position *= tileWidth;
        mesh.Apply();
        return mesh;
    }
}
