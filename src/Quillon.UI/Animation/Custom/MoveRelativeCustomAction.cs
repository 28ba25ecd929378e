namespace Quillon.UI.Animation.Custom;

/// <summary>Moves the target by the distance from one rectangle to another. It starts or ends at the target's original position.</summary>
public sealed class MoveRelativeCustomAction : UIAnimCustomActionComponent
{
    [Authored] UIRect? fromRect = null, toRect = null, target = null;
    [Authored] bool animateOut = false;
    [Authored] bool onlyCacheWhenPlay = false;

    Vector3 fromPos, toPos, original;
    bool cached;

    public override void CacheValues()
    {
        if (!onlyCacheWhenPlay)
            PerformCache();
    }

    void PerformCache()
    {
        if (!fromRect || !toRect || !target) return;
        var way = toRect.Object.LocalPosition - fromRect.Object.LocalPosition;
        original = target.Object.LocalPosition;
        (fromPos, toPos) = animateOut ? (original, original + way) : (original - way, original);
        cached = true;
    }

    public override void ResetToCache()
    {
        if (cached)
            Place(original);
        cached = false;
    }

    public override void PrepareState()
    {
        // If the sequence was reset after it was built, the positions must be read again.
        if (!cached)
            CacheValues();
        if (cached)
            Place(fromPos);
    }

    public override void PerformAction(float easedValue)
    {
        if (!cached)
            PerformCache();
        if (cached)
            Place(Vector3.Lerp(fromPos, toPos, Math.Clamp(easedValue, 0, 1)) with { Z = 0 });
    }

    void Place(Vector3 position)
    {
        if (target)
            target.Object.LocalPosition = position;
    }
}
