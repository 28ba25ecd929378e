/*
 * Interpolates the target's SizeDelta between two sizes, optionally scaled by a height computed
 * from two curves. CacheValues resolves the authored sizes into From and To, which the other steps
 * use. It must therefore run after Setup and before the rest, or both sizes are still zero.
 */
namespace Quillon.UI.Animation.Custom;

public sealed class ResizeRectCustomAction : UIAnimCustomActionComponent
{
    /// <summary>The sizes at the start and at the end. −1 means the target's own width or height.</summary>
    [Authored] Vector2 from = new(-1), to = new(-1);
    /// <summary>If set, these rectangles' sizes are used instead of <see cref="from"/> and <see cref="to"/>.</summary>
    [Authored] UIRect? fromRectTransform = null, toRectTransform = null;
    [Authored] UIRect? target = null;
    [Authored] bool scaleWithCurve = false;
    [Authored] Curve curve = new(new(0, 0, 1, 1), new(0.5f, 0.3f, 1, 1), new CurveKey(1, 0, 1, 1));
    [Authored] Curve curve2 = new(new(0, 0, 1, 1), new(0.5f, -0.3f, 1, 1), new CurveKey(1, 0, 1, 1));
    [Authored] bool randomBetween = false;
    float randomLerpValue;

    public Vector2 From { get; private set; }
    public Vector2 To { get; private set; }

    /// <summary>
    /// Copies the rectangles' sizes now, so later changes to them have no effect. A
    /// fromRectTransform or toRectTransform that is set still takes precedence in CacheValues.
    /// </summary>
    public void Setup(UIRect fromRect, UIRect toRect, UIRect target)
    {
        from = fromRect.SizeDelta;
        to = toRect.SizeDelta;
        this.target = target;
    }

    public void Setup(Vector2 from, Vector2 to)
    {
        this.from = from;
        this.to = to;
    }

    /// <summary>
    /// CacheValues draws a new random value, so this only lasts if called after it.
    /// </summary>
    public void SetRandomLerpValue(float value) => randomLerpValue = value;

    public override void CacheValues()
    {
        From = Resolve(from, fromRectTransform);
        To = Resolve(to, toRectTransform);
        randomLerpValue = Random.Shared.NextSingle();
    }

    /// <summary>
    /// Each axis falls back on its own: (-1, 40) with a target of 120 by 30 gives (120, 40).
    /// </summary>
    Vector2 Resolve(Vector2 size, UIRect? model)
    {
        if (model) return model.SizeDelta;
        var own = target ? target.SizeDelta : default;
        if (size.X == -1) size.X = own.X;
        if (size.Y == -1) size.Y = own.Y;
        return size;
    }

    public override void ResetToCache() => Resize(From);
    public override void PrepareState() => Resize(From);

    public override void PerformAction(float easedValue)
    {
        var size = Vector2.Lerp(From, To, Math.Clamp(easedValue, 0, 1));
        // The curves get the unclamped value, unlike the interpolation above.
        if (scaleWithCurve) size *= BulgingPath.GetHeight(easedValue, curve, curve2, randomBetween ? randomLerpValue : 0);
        Resize(size);
    }

    void Resize(Vector2 size)
    {
        if (target)
            target.SizeDelta = size;
    }
}
