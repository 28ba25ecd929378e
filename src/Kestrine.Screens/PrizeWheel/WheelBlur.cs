namespace Kestrine.Screens.PrizeWheel;

/// <summary>
/// Blurs a fast wheel into rings, whoever turns it. Light and dark segments that rush past would be flashing light, and more than three
/// flashes per second can be harmful.
/// </summary>
public sealed class WheelBlur : Component
{
    /// <summary>How fast the rings fade in and out, as a share per second.</summary>
    const float Haste = 10;

    [Authored] SpriteRenderer rings = null!;
    [Authored] SceneObject wheel = null!;
    /// <summary>
    /// Degrees per second. Once blurred, the wheel clears only at a lower speed, since it still passes many segments while it slows down.
    /// </summary>
    [Authored] float blursAbove = 0, clearsBelow = 0;
    [Authored] float alpha = 1;

    float previous;
    bool isBlurred;

    protected override void OnCreated() => previous = Angles.FromRotation(wheel.Rotation).Y;

    protected override void OnLateUpdate()
    {
        // In real time, as the player sees it: a hurried spin has a higher time scale.
        if (Time.UnscaledDelta <= 0) return;
        var yaw = Angles.FromRotation(wheel.Rotation).Y;
        var speed = MathF.Abs(MathF.IEEERemainder(yaw - previous, 360)) / Time.UnscaledDelta;
        previous = yaw;
        isBlurred = speed > (isBlurred ? clearsBelow : blursAbove);
        rings.Color = rings.Color.WithAlpha(
            float.Lerp(rings.Color.A, isBlurred ? alpha : 0, Math.Min(1, Haste * Time.UnscaledDelta)));
    }
}
