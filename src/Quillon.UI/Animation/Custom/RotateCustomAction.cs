/*
 * Turns the target from the angles captured by ForceCache to those plus an offset. Normally
 * CacheValues captures them ahead of playing; with CacheAtStart, the first PerformAction does.
 * ResetToCache restores the start and drops the capture, so the next run reads the angles and
 * draws the random offset again.
 */
namespace Quillon.UI.Animation.Custom;

/// <summary>Rotates the target by given angles, or by random ones between two limits.</summary>
public sealed class RotateCustomAction : UIAnimCustomActionComponent
{
    [Authored] SceneObject? target = null;
    [Authored] Vector3 offset = default, offset2 = default;
    [Authored] bool randomBetween = false;
    [Authored] bool CacheAtStart = false;

    Vector3 rotFrom, rotTo;
    bool cached;

    public void SetTargetOffset(Vector3 offset) => this.offset = offset;

    public override void CacheValues()
    {
        if (!CacheAtStart && !cached)
            ForceCache();
    }

    public void ForceCache()
    {
        if (!target) return;
        rotFrom = Angles.FromRotation(target.Rotation);
        // One random number serves all axes, so the offset lies on the line between both limits:
        // 0.5 between (0, 0, 0) and (0, 20, 90) gives (0, 10, 45).
        rotTo = rotFrom + (randomBetween ? Vector3.Lerp(offset, offset2, Random.Shared.NextSingle()) : offset);
        cached = true;
    }

    public override void ResetToCache()
    {
        if (cached)
            Turn(rotFrom);
        cached = false;
    }

    public override void PrepareState()
    {
        // If the sequence was reset after it was built, the angles must be read again.
        CacheValues();
        if (!CacheAtStart && cached)
            Turn(rotFrom);
    }

    public override void PerformAction(float easedValue)
    {
        if (!cached)
            ForceCache();
        if (cached)
            Turn(Vector3.Lerp(rotFrom, rotTo, Math.Clamp(easedValue, 0, 1)));
    }

    void Turn(Vector3 angles)
    {
        if (target)
            target.Rotation = Angles.ToRotation(angles);
    }
}
