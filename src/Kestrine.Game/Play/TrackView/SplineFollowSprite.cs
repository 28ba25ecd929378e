namespace Kestrine.Game.Play.TrackView;

/// <summary>Shows a sprite upright at a note, and fades it with the track.</summary>
public sealed class SplineFollowSprite : Component
{
    [Inject] readonly TrackSplineData trackSplineData = null!;
    [Inject] readonly TrackSplineBeatmapData trackSplineBeatmapData = null!;

    [Authored] SpriteRenderer spriteRenderer = null!;
    /// <summary>In lane widths.</summary>
    [Authored] Vector2 size = Vector2.One;
    /// <summary>At 0 0 it stands left of the note's point and above it, at 1 1 right of it and below.</summary>
    [Authored] Vector2 spriteAnchor = new(0.5f);
    /// <summary>Across the lane, and from the note's start to its end.</summary>
    [Authored] Vector2 interactionAnchor = new(0.5f);
    [Authored] Vector2 absoluteOffset = default;

    public Sprite? sprite => spriteRenderer.Sprite;

    public void SetSprite(Sprite? sprite) => spriteRenderer.Sprite = sprite;

    public void UpdateMesh(Interaction interaction, double songTime)
    {
        if (sprite is not { } shown) return;
        Vector2 onSprite = Vector2.Clamp(spriteAnchor, Vector2.Zero, Vector2.One) - new Vector2(0.5f);
        Vector2 onNote = Vector2.Clamp(interactionAnchor, Vector2.Zero, Vector2.One);
        double time = double.Lerp(interaction.Info.StartExecuteTime, interaction.Info.EndExecuteTime, onNote.Y);
        TrackSpline.TrackSplinePoint point = trackSplineData.CalculatePositionAndOrientOnSpline(interaction.GetSplineProgressForTime(songTime, time));

        float laneWidth = trackSplineBeatmapData.LaneWidth;
        Vector2 aside = laneWidth * new Vector2(size.X * onSprite.X + onNote.X - 0.5f, -size.Y * onSprite.Y) + absoluteOffset;
        Object.Position = trackSplineBeatmapData.GetInteractionPointOnLane(point, interaction.Info.FirstLaneIndex) + new Vector3(aside, 0);
        float scale = shown.PixelsPerUnit / shown.Area.Width * laneWidth;
        Object.LocalScale = new(scale * size.X, scale * size.Y, 1);
        spriteRenderer.Color = spriteRenderer.Color.WithAlpha(point.alpha);
    }
}
