using System.Runtime.InteropServices;

namespace Kestrine.Play.Drawing;

/// <summary>
/// A part of a mesh's length that keeps its proportions when the mesh is stretched. Its limits are fractions of the length.
/// </summary>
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

/// <summary>
/// Describes a mesh that is stretched separately before and after a fixed point: where this point lies, and the mesh's latest size.
/// </summary>
public sealed class MeshWithFractionOfMeshCenteredData
{
    public float width, scaleToApply, fullWidth, upOffset, fixedLocationOnSourceMesh;
    /// <summary>The index of the unstretchable band around the mesh's fixed point, or -1 if the point isn't in such a band.</summary>
    public int fixedLocationVertexAreaIndex = -1;
    public int numStretchAreasBefore, numStretchAreasAfter;
    /// <summary>
    /// The total length of the unstretchable bands on one side of the mesh's fixed point. If this side is made shorter than that, all
    /// unstretchable bands shrink.
    /// </summary>
    public float nonStretchProgressBeforeFullSize, nonStretchProgressAfterFullSize;
}
