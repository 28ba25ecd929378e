/*
 * Starts its object at one scale, then moves it in a straight line towards another at constant
 * speed.
 */
namespace Quillon.UI.Scenery;

/// <summary>Scales its object from one size to another when it appears.</summary>
public sealed class ScaleAnimator : Component
{
    [Authored] public float Speed = 2;
    [Authored] Vector3 scaleFrom = Vector3.Zero;
    [Authored] Vector3 scaleTo = Vector3.One;

    protected override void OnStarted() => Object.LocalScale = scaleFrom;

    protected override void OnUpdate()
    {
        var way = scaleTo - Object.LocalScale;
        var step = Speed * Time.Delta;
        // Landing on the target prevents overshoot and normalizing a zero vector. At speed 2, zero
        // to one takes 0.87 s (√3 / 2).
        Object.LocalScale = way.Length() <= step ? scaleTo : Object.LocalScale + Vector3.Normalize(way) * step;
    }
}
