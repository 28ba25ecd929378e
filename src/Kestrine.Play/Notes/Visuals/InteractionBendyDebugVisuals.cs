namespace Kestrine.Play.Notes.Visuals;

/// <summary>Shows developers the area in which a note can be touched.</summary>
public sealed class InteractionBendyDebugVisuals : Component
{
    [Authored] RhythmGameSpriteElement tapAreaSpriteElement = null!;

    /// <param name="tapAreaHeightOffset">The distance from the note's start to the middle of the area, along the track.</param>
    public void SetupTapArea(float pixelsPerUnit, float tapAreaWidth, float tapAreaHeight, float tapAreaHeightOffset)
    {
        tapAreaSpriteElement.Initialise(pixelsPerUnit);
        tapAreaSpriteElement.Create(tapAreaWidth, tapAreaHeight);
        var area = tapAreaSpriteElement.Object;
        area.SetLocalZ(tapAreaHeightOffset);
    }
}
