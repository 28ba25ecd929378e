/*
 * Splits a template mesh along x into bands that either keep their length or stretch, and records
 * for each vertex its band and its place within it. The constructor works in a fixed order:
 * position fractions first, then the bands, then the assignment of vertices, which needs both.
 * After that the bands and fractions don't change here, while Shaped starts empty and isn't filled
 * here.
 */
using System.Runtime.InteropServices;

namespace Kestrine.Play.Drawing;

/// <summary>The data about a mesh that is needed to reshape it. The mesh's length lies along x, its width along z.</summary>
public sealed class RhythmGameMeshElementCacheData
{
    public RhythmGameMeshElementCacheData(Mesh template, IReadOnlyList<SplineMeshDontStretchArea> dontStretchAreas)
    {
        OriginalMesh = template;
        var bounds = template.Bounds;
        MeshOriginalSize = bounds.Size;
        vertPositionFractions = new Vector3[template.Vertices.Count];
        fractionOfVertInVertexArea = new float[template.Vertices.Count];
        for (var i = 0; i < vertPositionFractions.Length; i++)
            vertPositionFractions[i] = FractionIn(bounds, template.Vertices[i].Position);
        AddAreas(dontStretchAreas);
        AssignVertices();
    }

    readonly List<VertexArea> vertexAreas = [];
    readonly Vector3[] vertPositionFractions;
    readonly float[] fractionOfVertInVertexArea;

    public Mesh OriginalMesh { get; }
    /// <summary>The reshaped meshes for notes, by width, length, height above the track and scale.</summary>
    public Dictionary<Vector4, Mesh> Shaped { get; } = [];
    public Vector3 MeshOriginalSize { get; }
    /// <summary>
    /// The span points into the list's own storage, so the list must not grow while a span is in
    /// use. It grows only during construction.
    /// </summary>
    public ReadOnlySpan<VertexArea> VertexAreas => CollectionsMarshal.AsSpan(vertexAreas);
    public float TotalNoStretchFraction { get; private set; }
    public int NumStretchAreas { get; private set; }
    /// <summary>Each vertex's position as a fraction of the mesh's bounds.</summary>
    public ReadOnlySpan<Vector3> VertPositionFractions => vertPositionFractions;
    /// <summary>Each vertex's position as a fraction of its band's length.</summary>
    public ReadOnlySpan<float> FractionOfVertInVertexArea => fractionOfVertInVertexArea;

    static Vector3 FractionIn(Bounds bounds, Vector3 position)
    {
        var fraction = position - (bounds.Center - bounds.Size / 2);
        // A flat axis has size 0 and gives 0 instead of a division by zero. The clamp removes
        // rounding errors at the edges.
        for (var axis = 0; axis < 3; axis++)
            fraction[axis] = bounds.Size[axis] == 0 ? 0 : Math.Clamp(fraction[axis] / bounds.Size[axis], 0, 1);
        return fraction;
    }

    /// <summary>
    /// The areas must be sorted and must not overlap, since only gaps after the last end are
    /// filled. Fixed areas from 0 to 0.2 and from 0.8 to 1 give one stretch band between them and a
    /// TotalNoStretchFraction of 0.4.
    /// </summary>
    void AddAreas(IReadOnlyList<SplineMeshDontStretchArea> fixedAreas)
    {
        float reached = 0;
        foreach (var area in fixedAreas)
        {
            if (area.StartFraction > reached) AddStretchArea(reached, area.StartFraction);
            vertexAreas.Add(new(StretchType.NoStretch, area.StartFraction, area.EndFraction));
            TotalNoStretchFraction += area.EndFraction - area.StartFraction;
            reached = area.EndFraction;
        }
        if (reached < 1) AddStretchArea(reached, 1);
    }

    void AddStretchArea(float start, float end)
    {
        vertexAreas.Add(new(StretchType.Stretch, start, end));
        NumStretchAreas++;
    }

    void AssignVertices()
    {
        for (var i = 0; i < vertPositionFractions.Length; i++)
        {
            var fraction = vertPositionFractions[i].X;
            // Find takes the first match, so a vertex on the border of two bands is added to one
            // only.
            VertexArea? area = vertexAreas.Find(area => area.IsFractionInArea(fraction));
            if (area == null)
            {
                EngineLog.Error("Not all Vertex were added to vertexAreas");
                continue;
            }
            area.AddVertexIndex(i);
            fractionOfVertInVertexArea[i] = area.GetFractionInCurrentArea(fraction);
        }
    }
}
