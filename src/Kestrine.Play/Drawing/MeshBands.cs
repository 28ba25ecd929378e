using System.Runtime.InteropServices;

namespace Kestrine.Play.Drawing;

/// <summary>A band of a mesh's length, in fractions of it, that keeps its proportions when the mesh is stretched.</summary>
public sealed class SplineMeshDontStretchArea
{
    [Authored] public float StartFraction;
    [Authored] public float EndFraction;
}

public enum StretchType { Stretch, NoStretch }

/// <summary>One band of a mesh's length. The bands of a mesh cover it from 0 to 1.</summary>
public sealed class VertexArea(StretchType stretchType, float startFraction, float endFraction)
{
    const float EPSILON = 0.000001f;

    readonly List<int> vertIndexesInArea = [];

    public float StartFraction => startFraction;
    public float EndFraction => endFraction;
    public float FractionLength => endFraction - startFraction;
    public bool IsStretchArea => stretchType == StretchType.Stretch;
    public bool IsNoStretchArea => !IsStretchArea;
    public ReadOnlySpan<int> VertIndexesInArea => CollectionsMarshal.AsSpan(vertIndexesInArea);

    public bool IsFractionInArea(float fraction) => startFraction - EPSILON <= fraction && fraction <= endFraction + EPSILON;
    public float GetFractionInCurrentArea(float fraction) => FractionLength > 0 ? (fraction - startFraction) / FractionLength : 0;
    public void AddVertexIndex(int vertex) => vertIndexesInArea.Add(vertex);
}

/// <summary>Where a mesh's fixed point lies among its bands, and the size that the mesh was last given.</summary>
public sealed class MeshWithFractionOfMeshCenteredData
{
    public float width, scaleToApply, fullWidth, upOffset, fixedLocationOnSourceMesh;
    /// <summary>-1 when the point is in no fixed band.</summary>
    public int fixedLocationVertexAreaIndex = -1;
    public int numStretchAreasBefore, numStretchAreasAfter;
    /// <summary>How long the fixed bands on either side are before they must shrink.</summary>
    public float nonStretchProgressBeforeFullSize, nonStretchProgressAfterFullSize;
}
