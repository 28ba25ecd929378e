namespace Quillon.UI.Flow;

/// <summary>
/// Fades out the edges of what an image draws. A width of one or two units smooths them, a large one makes a soft shadow. It must be the
/// last mutator, since others would colour the faded edge again.
/// </summary>
public class SoftEdgeExtension : FlowImageMutator
{
    /// <summary>The soft edge is wider at sharp corners than along straight lines, but at most this many times as wide.</summary>
    const float LongestCorner = 2;
    /// <summary>Vertices are merged if they have the same position in a grid with this many steps per unit.</summary>
    const float Fineness = 32;

    readonly record struct Edge(int From, int To);

    [Authored] float width = 1.5f;

    readonly Dictionary<(int, int), int> points = [];
    /// <summary>The outer edges, which belong to only one triangle, and their vertices.</summary>
    readonly Dictionary<Edge, Edge> rim = [];
    readonly List<int> pointOfVertex = [];
    readonly List<Vector2> outwards = [];

    public float Width { get => width; set { width = value; MarkMesh(); } }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        if (width <= 0) return;
        FindPoints(toFill.Vertices.Span);
        FindRim(toFill);
        FindOutwards(toFill.Vertices.Span);

        // Half of the soft edge is inside the shape, so that the shape doesn't look larger.
        var vertices = toFill.Vertices.Span;
        for (var i = 0; i < vertices.Length; i++) vertices[i].Position -= new Vector3(outwards[pointOfVertex[i]] * (width / 2), 0);
        foreach (var (_, edge) in rim)
        {
            var from = AddFaded(toFill, edge.From);
            var to = AddFaded(toFill, edge.To);
            toFill.AddTriangle(edge.From, from, to);
            toFill.AddTriangle(to, edge.To, edge.From);
        }
    }

    int AddFaded(MeshBuilder mesh, int beside)
    {
        var vertex = mesh.Vertices[beside];
        vertex.Position += new Vector3(outwards[pointOfVertex[beside]] * width, 0);
        vertex.Color = vertex.Color with { A = 0 };
        mesh.Vertices.Add(vertex);
        return mesh.Vertices.Count - 1;
    }

    void FindPoints(ReadOnlySpan<Vertex> vertices)
    {
        points.Clear();
        pointOfVertex.Clear();
        foreach (ref readonly var vertex in vertices)
        {
            var place = ((int)MathF.Round(vertex.Position.X * Fineness), (int)MathF.Round(vertex.Position.Y * Fineness));
            if (!points.TryGetValue(place, out var point)) points.Add(place, point = points.Count);
            pointOfVertex.Add(point);
        }
    }

    /// <summary>
    /// Finds the outer edges. Inner edges belong to two triangles, which contain them in opposite directions, and so are left out.
    /// </summary>
    void FindRim(MeshBuilder mesh)
    {
        rim.Clear();
        var vertices = mesh.Vertices.Span;
        var indices = mesh.Indices.Span;
        for (var i = 0; i + 2 < indices.Length; i += 3)
        {
            var a = indices[i];
            var b = indices[i + 1];
            var c = indices[i + 2];
            var toB = vertices[b].Position - vertices[a].Position;
            var toC = vertices[c].Position - vertices[a].Position;
            var area = toB.X * toC.Y - toB.Y * toC.X;
            if (MathF.Abs(area) < 1e-4f) continue;
            if (area < 0) (b, c) = (c, b);
            Toggle(a, b);
            Toggle(b, c);
            Toggle(c, a);
        }

        void Toggle(int from, int to)
        {
            var edge = new Edge(pointOfVertex[from], pointOfVertex[to]);
            if (edge.From != edge.To && !rim.Remove(new(edge.To, edge.From))) rim[edge] = new(from, to);
        }
    }

    void FindOutwards(ReadOnlySpan<Vertex> vertices)
    {
        outwards.Clear();
        for (var i = 0; i < points.Count; i++) outwards.Add(Vector2.Zero);

        foreach (var (edge, ends) in rim)
        {
            var along = vertices[ends.To].Position - vertices[ends.From].Position;
            var normal = Vector2.Normalize(new(along.Y, -along.X));
            outwards[edge.From] += normal;
            outwards[edge.To] += normal;
        }

        // Each vector gets such a length that moving a corner by it moves both edges at the corner by one unit.
        for (var i = 0; i < outwards.Count; i++)
        {
            var length = outwards[i].Length();
            outwards[i] = length < 1e-3f ? Vector2.Zero : outwards[i] / length * Math.Min(2 / length, LongestCorner);
        }
    }
}
