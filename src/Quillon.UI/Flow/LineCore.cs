namespace Quillon.UI.Flow;

/// <summary>
/// Draws a thick line through points in the world: straight with round corners, or a curve. The image's fill amount determines how much of
/// it is shown.
/// </summary>
public class LineCore : FlowImageCore
{
    public enum LineTypes { Straight = 0, CatmullRom = 1 }

    [Authored] float width = 50;
    [Authored] LineTypes lineType;
    /// <summary>The number of points of a curve from one node to the next.</summary>
    [Authored] int curveInterval = 20;
    /// <summary>The number of segments of a full circle. Round corners have a part of them.</summary>
    [Authored] int cornerResolution = 12;
    /// <summary>Nodes that are closer than this to the previous one are ignored. About half of the line's width looks right.</summary>
    [Authored] float collapseThreshold = 25;
    [Authored] List<SceneObject> nodeTransforms = [];
    [Authored] bool observeFillAmount;

    Vector3[]? nodeLocations;
    readonly List<Vector3> nodes = [];
    readonly List<Vector2> points = [];
    /// <summary>The length of the line up to each point.</summary>
    readonly List<float> lengths = [];
    Vector4 uv;
    Color color;

    public bool ObserveFillAmount { get => observeFillAmount; set { observeFillAmount = value; MarkMesh(); } }

    public void SetNodeLocations(Vector3[]? locations)
    {
        nodeLocations = locations;
        MarkMesh();
    }

    /// <summary>Sets the objects that the line connects. The line follows them when they move.</summary>
    public void SetNodeTransforms(IEnumerable<SceneObject>? nodes)
    {
        nodeTransforms = [.. nodes ?? []];
        MarkMesh();
    }

    protected override void OnUpdate()
    {
        foreach (var node in nodeTransforms)
        {
            if (!node || !node.PlacementChanged) continue;
            MarkMesh();
            return;
        }
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        if (!FindPoints()) return;
        uv = Sprite is { } sprite && sprite ? sprite.OuterUV : default;
        color = Color.ToVertexColor();
        var filled = observeFillAmount && image ? lengths[^1] * image.FillAmount : lengths[^1];
        if (filled <= 0) return;
        if (lineType == LineTypes.Straight) AddStraight(toFill, filled);
        else AddCurve(toFill, filled);
    }

    bool FindPoints()
    {
        nodes.Clear();
        points.Clear();
        lengths.Clear();

        if (nodeLocations is { Length: >= 2 }) nodes.AddRange(nodeLocations);
        else
        {
            foreach (var node in nodeTransforms)
            {
                if (node) nodes.Add(node.Position);
            }
        }
        if (nodes.Count < 2) return false;

        if (lineType == LineTypes.CatmullRom)
        {
            var curve = CurveMaths.CatmullRom(nodes, Math.Max(1, curveInterval), false);
            nodes.Clear();
            nodes.AddRange(curve);
        }

        for (var i = 0; i < nodes.Count; i++)
        {
            var local = Object.ToLocal(nodes[i]);
            points.Add(new(local.X, local.Y));
            lengths.Add(i == 0 ? 0 : lengths[i - 1] + Vector3.Distance(nodes[i - 1], nodes[i]));
        }
        return true;
    }

    /// <summary>Returns the filled fraction of the section that ends at this point.</summary>
    float GetShare(int point, float filled) =>
        filled >= lengths[point] ? 1 : Math.Clamp((filled - lengths[point - 1]) / (lengths[point] - lengths[point - 1]), 0, 1);

    void AddStraight(MeshBuilder mesh, float filled)
    {
        // Each section ends before the node by half the line's width, which leaves space for the corner.
        var half = width / 2;
        var direction = GetDirection(points[0], points[1]);
        var normal = ToTheRight(direction);
        AddStretch(mesh, points[0] - half * direction, half * normal, half * normal, (points[1] - points[0]) * GetShare(1, filled));

        var kept = points[1];
        var hasDropped = false;
        for (var i = 2; i < points.Count && filled > lengths[i - 1]; i++)
        {
            var toNext = points[i] - kept;
            if (toNext.Length() < Math.Max(collapseThreshold, 1e-3f))
            {
                hasDropped = true;
                continue;
            }

            var next = Vector2.Normalize(toNext);
            var start = kept - half * direction;
            if (hasDropped) normal = ToTheRight(next);
            else
            {
                var turn = MathF.Atan2(direction.X * next.Y - direction.Y * next.X, Vector2.Dot(direction, next));
                // The corner turns around its inner edge.
                var inwards = turn < 0 ? normal : -normal;
                var pivot = start + half * inwards;
                AddCorner(mesh, pivot, start - half * inwards, turn);

                var turned = Matrix3x2.CreateRotation(turn);
                start = pivot + Vector2.Transform(start - pivot, turned);
                normal = Vector2.Transform(normal, turned);
                toNext = points[i] - start - (i == points.Count - 1 ? Vector2.Zero : half * next);
            }

            AddStretch(mesh, start, half * normal, half * normal, toNext * GetShare(i, filled));
            kept = points[i];
            direction = next;
            hasDropped = false;
        }
    }

    void AddCorner(MeshBuilder mesh, Vector2 pivot, Vector2 rim, float turn)
    {
        var (inner, outer) = turn < 0 ? (uv.Y, uv.W) : (uv.W, uv.Y);
        var center = mesh.Add(new(pivot, 0), color, new(uv.X, inner));
        var last = mesh.Add(new(rim, 0), color, new(uv.X, outer));
        var steps = (int)MathF.Ceiling(MathF.Abs(turn) / MathF.Tau * cornerResolution - 1e-4f);
        for (var i = 1; i <= steps; i++)
        {
            var at = pivot + Vector2.Transform(rim - pivot, Matrix3x2.CreateRotation(turn * i / steps));
            var next = mesh.Add(new(at, 0), color, new(float.Lerp(uv.X, uv.Z, (float)i / steps), outer));
            // The triangles have the same winding order as those of the sections, in whichever direction the corner turns.
            if (turn < 0) mesh.AddTriangle(center, last, next);
            else mesh.AddTriangle(center, next, last);
            last = next;
        }
    }

    void AddCurve(MeshBuilder mesh, float filled)
    {
        for (var i = 0; i + 1 < points.Count && filled > lengths[i]; i++)
        {
            var after = Math.Min(i + 1, points.Count - 2);
            var start = width / 2 * ToTheRight(GetDirection(points[i], points[i + 1]));
            var end = width / 2 * ToTheRight(GetDirection(points[after], points[after + 1]));
            var share = GetShare(i + 1, filled);
            AddStretch(mesh, points[i], start, Vector2.Lerp(start, end, share), (points[i + 1] - points[i]) * share);
        }
    }

    void AddStretch(MeshBuilder mesh, Vector2 start, Vector2 startSide, Vector2 endSide, Vector2 along)
    {
        var first = mesh.Add(new(start + startSide, 0), color, new(uv.X, uv.Y));
        mesh.Add(new(start - startSide, 0), color, new(uv.X, uv.W));
        mesh.Add(new(start + endSide + along, 0), color, new(uv.Z, uv.Y));
        mesh.Add(new(start - endSide + along, 0), color, new(uv.Z, uv.W));
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first + 1, first + 3, first + 2);
    }

    static Vector2 GetDirection(Vector2 from, Vector2 to) =>
        Vector2.Distance(from, to) < 1e-5f ? Vector2.Zero : Vector2.Normalize(to - from);
    static Vector2 ToTheRight(Vector2 direction) => new(direction.Y, -direction.X);
}
