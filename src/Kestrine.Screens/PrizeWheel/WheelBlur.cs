namespace Kestrine.Screens.PrizeWheel;

/// <summary>
/// Blurs the wheel into rings while it turns fast, whether the game or the player turns it. Otherwise its light and dark segments would
/// flash, and more than three flashes per second can be harmful.
/// </summary>
public sealed class WheelBlur : Component
{
    /// <summary>How fast the blur fades in and out. A higher value is faster.</summary>
    const float FadeSpeed = 10;

    [Authored] SpriteRenderer rings = null!;
    [Authored] SceneObject wheel = null!;
    /// <summary>
    /// Speeds in degrees per second. The blur begins when the wheel turns faster than <c>blursAbove</c>, and ends when it turns more slowly
    /// than <c>clearsBelow</c>.
    /// </summary>
    [Authored] float blursAbove = 0, clearsBelow = 0;
    [Authored] float alpha = 1;

    float previous;
    bool isBlurred;

    protected override void OnCreated() => previous = Angles.FromRotation(wheel.Rotation).Y;

    protected override void OnLateUpdate()
    {
        // The speed is measured in real time, as the player sees it: the time scale is higher while a spin is sped up.
        if (Time.UnscaledDelta <= 0) return;
        var yaw = Angles.FromRotation(wheel.Rotation).Y;
        var speed = MathF.Abs(MathF.IEEERemainder(yaw - previous, 360)) / Time.UnscaledDelta;
        previous = yaw;
        isBlurred = speed > (isBlurred ? clearsBelow : blursAbove);
        rings.Color = rings.Color.WithAlpha(
            float.Lerp(rings.Color.A, isBlurred ? alpha : 0, Math.Min(1, FadeSpeed * Time.UnscaledDelta)));
    }
}
