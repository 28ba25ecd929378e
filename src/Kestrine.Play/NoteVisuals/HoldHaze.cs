namespace Kestrine.Play.NoteVisuals;

/// <summary>The glow of a hold: around its start, and along its body.</summary>
public sealed class HoldHaze
{
    [Authored] RhythmGameMeshElement? horizontalHazeMesh = null;
    [Authored] RhythmGameMeshElement? verticalHazeMesh = null;
    /// <summary>The gap between the glow and either end of the body, in lane widths.</summary>
    [Authored] float holdHazePerfectOffset = 0.2f;
    [Authored] float holdHazeEndOffset = 0.2f;

    public RhythmGameMeshElement? Any => horizontalHazeMesh ? horizontalHazeMesh : verticalHazeMesh;

    public void Initialise()
    {
        if (horizontalHazeMesh) horizontalHazeMesh.Initialise();
        if (verticalHazeMesh) verticalHazeMesh.Initialise();
    }

    /// <param name="before">How long the body is before the note's start.</param>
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
