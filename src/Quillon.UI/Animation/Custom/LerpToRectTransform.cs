namespace Quillon.UI.Animation.Custom;

/// <summary>Takes on another rectangle's place and shape, coming from a third one's, while both may move.</summary>
public sealed class LerpToRectTransform : UIAnimCustomActionComponent
{
    [Authored] UIRect? from = null, to = null, target = null;
    /// <summary>Outside the sequence it lies at the end.</summary>
    [Authored] bool resetToEnd = false;

    public void Setup(UIRect from, UIRect to, UIRect target) => (this.from, this.to, this.target) = (from, to, target);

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
