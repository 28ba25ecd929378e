namespace Kestrine.Play.Track;

/// <summary>A sprite that moves along the track with a note.</summary>
public sealed class SplineFollowSprite : Component
{
    [Inject] readonly TrackSplineData trackSplineData = null!;
    [Inject] readonly TrackSplineBeatmapData trackSplineBeatmapData = null!;

    [Authored] SpriteRenderer spriteRenderer = null!;
    /// <summary>The sprite's size in lane widths.</summary>
    [Authored] Vector2 size = Vector2.One;
    /// <summary>The point of the sprite that is placed on the note.</summary>
    [Authored] Vector2 spriteAnchor = new(0.5f);
    /// <summary>
    /// The point of the note at which the sprite is placed. X is the position across the lane, and y the position between the note's start
    /// and its end.
    /// </summary>
    [Authored] Vector2 interactionAnchor = new(0.5f);
    [Authored] Vector2 absoluteOffset = default;

    public Sprite? sprite => spriteRenderer.Sprite;

    public void SetSprite(Sprite sprite) => spriteRenderer.Sprite = sprite;

    public void UpdateMesh(Interaction interaction, double songTime)
    {
        if (spriteRenderer.Sprite is not { } sprite) return;
        Vector2 ofSprite = Vector2.Clamp(spriteAnchor, Vector2.Zero, Vector2.One), ofNote = Vector2.Clamp(
            interactionAnchor, Vector2.Zero, Vector2.One);
        var followed = interaction.Info.StartExecuteTime + (interaction.Info.EndExecuteTime - interaction.Info.StartExecuteTime) * ofNote.Y;
        var point = trackSplineData.CalculatePositionAndOrientOnSpline(
            (float)((songTime - followed) * interaction.SplineProgressPerSecond + trackSplineData.SplineProgressOfPerfect));
        var lane = trackSplineBeatmapData.LaneWidth;
        var place = trackSplineBeatmapData.GetInteractionPointOnLane(point, interaction.Info.FirstLaneIndex);
        spriteRenderer.Object.Position = place + new Vector3(
            lane * (size.X * (ofSprite.X - 0.5f) + ofNote.X - 0.5f) + absoluteOffset.X,
            lane * size.Y * (0.5f - ofSprite.Y) + absoluteOffset.Y, 0);
        var scale = sprite.PixelsPerUnit / sprite.Area.Width * lane;
        spriteRenderer.Object.LocalScale = new(scale * size.X, scale * size.Y, 1);
        spriteRenderer.Color = spriteRenderer.Color.WithAlpha(point.alpha);
    }
}
