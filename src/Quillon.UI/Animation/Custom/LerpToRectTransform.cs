namespace Quillon.UI.Animation.Custom;

/// <summary>
/// Moves and resizes the target from the position and size of one rectangle to those of another. Both rectangles may change meanwhile.
/// </summary>
public sealed class LerpToRectTransform : UIAnimCustomActionComponent
{
    [Authored] UIRect? from = null, to = null, target = null;
    /// <summary>Whether the target is placed at the second rectangle, instead of the first, while the sequence isn't playing.</summary>
    [Authored] bool resetToEnd = false;

    public void Setup(UIRect from, UIRect to, UIRect target)
    {
        this.from = from;
        this.to = to;
        this.target = target;
    }

    public override void ResetToCache() => SetTransform(resetToEnd ? 1 : 0);
    public override void PrepareState() => SetTransform(resetToEnd ? 1 : 0);
    public override void PerformAction(float easedValue) => SetTransform(easedValue);

    public void SetTransform(float progress)
    {
        if (!target || !from || !to) return;
        progress = Math.Clamp(progress, 0, 1);
        target.Pivot = Vector2.Lerp(from.Pivot, to.Pivot, progress);
        target.AnchorMax = Vector2.Lerp(from.AnchorMax, to.AnchorMax, progress);
        target.AnchorMin = Vector2.Lerp(from.AnchorMin, to.AnchorMin, progress);
        target.OffsetMax = Vector2.Lerp(from.OffsetMax, to.OffsetMax, progress);
        target.OffsetMin = Vector2.Lerp(from.OffsetMin, to.OffsetMin, progress);
        target.Object.Position = Vector3.Lerp(from.Object.Position, to.Object.Position, progress);
    }
}
