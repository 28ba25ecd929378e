namespace Quillon.UI.Animation.Custom;

/// <summary>Changes the size that an element requests from its layout.</summary>
public sealed class ResizeLayoutElementCustomAction : UIAnimCustomActionComponent
{
    /// <summary>The sizes at the start and at the end. −1 means the element's preferred width or height.</summary>
    [Authored] float widthFrom = -1, heightFrom = -1, widthTo = -1, heightTo = -1;
    [Authored] LayoutElement? target = null;
    /// <summary>Whether to start from the element's actual size, instead of <see cref="widthFrom"/> and <see cref="heightFrom"/>.</summary>
    [Authored] bool useRectSize = false;
    Vector2 sizeFrom;

    public float WidthFrom { get => widthFrom; set => widthFrom = value; }
    public float HeightFrom { get => heightFrom; set => heightFrom = value; }
    public float WidthTo { get => widthTo; set => widthTo = value; }
    public float HeightTo { get => heightTo; set => heightTo = value; }

    public override void CacheValues()
    {
        if (!target) return;
        if (useRectSize)
        {
            sizeFrom = target.Rect.Area.Size;
            return;
        }
        var width = widthFrom == -1 ? target.Preferred.X : widthFrom;
        var height = heightFrom == -1 ? target.Preferred.Y : heightFrom;
        sizeFrom = new(width, height);
    }

    public override void ResetToCache() => PrepareState();

    public override void PrepareState()
    {
        if (target)
            target.Preferred = sizeFrom;
    }

    public override void PerformAction(float easedValue)
    {
        if (!target) return;
        var width = widthTo >= 0 ? widthTo : target.Preferred.X;
        var height = heightTo >= 0 ? heightTo : target.Preferred.Y;
        target.Preferred = Vector2.Lerp(sizeFrom, new(width, height), Math.Clamp(easedValue, 0, 1));
    }
}
