namespace Kestrine.Play.NoteVisuals;

/// <summary>The glow of a hold. One mesh surrounds its start, the other one its body.</summary>
public sealed class HoldHaze
{
    [Authored] RhythmGameMeshElement? horizontalHazeMesh = null;
    [Authored] RhythmGameMeshElement? verticalHazeMesh = null;
    /// <summary>The gap between the body's near end and the beginning of its glow, in lane widths.</summary>
    [Authored] float holdHazePerfectOffset = 0.2f;
    /// <summary>The gap between the end of the glow and the body's far end, in lane widths.</summary>
    [Authored] float holdHazeEndOffset = 0.2f;

    public RhythmGameMeshElement? Any => horizontalHazeMesh ? horizontalHazeMesh : verticalHazeMesh;

    public void Initialise()
    {
        if (horizontalHazeMesh) horizontalHazeMesh.Initialise();
        if (verticalHazeMesh) verticalHazeMesh.Initialise();
    }

    /// <param name="before">The length of the body before the note's start.</param>
    public void Create(Material? material, float width, float laneWidth, float before, float after, float upOffset)
    {
        if (horizontalHazeMesh)
        {
            horizontalHazeMesh.SetMaterial(material);
            horizontalHazeMesh.CreateMesh(width, upOffset);
        }
        if (!verticalHazeMesh) return;
        float start = laneWidth * holdHazePerfectOffset - before, length = Math.Max(0, after - start - laneWidth * holdHazeEndOffset);
        verticalHazeMesh.SetMaterial(material);
        verticalHazeMesh.CreateOwnMesh(width, length, upOffset);
        verticalHazeMesh.Object.SetLocalZ(start + length / 2);
    }

    public void Show(bool visible)
    {
        if (horizontalHazeMesh) horizontalHazeMesh.Object.Active = visible;
        if (verticalHazeMesh) verticalHazeMesh.Object.Active = visible;
    }
}
