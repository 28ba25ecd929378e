namespace Kestrine.Screens.PrizeWheel;

/// <summary>
/// Light and dark fields that rush past a place are flashing light, and more than three flashes a second can harm. So a fast wheel, whoever
/// turns it, blurs into rings.
/// </summary>
public sealed class WheelBlur : Component
{
    /// <summary>How soon the rings come and go, in parts a second.</summary>
    const float Haste = 10;

    [Authored] SpriteRenderer rings = null!;
    [Authored] SceneObject wheel = null!;
    /// <summary>Degrees a second. Once blurred, it stays so for longer: what slows down still passes many fields.</summary>
    [Authored] float blursAbove = 0, clearsBelow = 0;
    [Authored] float alpha = 1;

    float previous;
    bool isBlurred;

    protected override void OnCreated() => previous = Angles.FromRotation(wheel.Rotation).Y;

    protected override void OnLateUpdate()
    {
        // As the eye sees it: a spin in a hurry has a faster time of its own.
        if (Time.UnscaledDelta <= 0) return;
        var yaw = Angles.FromRotation(wheel.Rotation).Y;
        var speed = MathF.Abs(MathF.IEEERemainder(yaw - previous, 360)) / Time.UnscaledDelta;
        previous = yaw;
        isBlurred = speed > (isBlurred ? clearsBelow : blursAbove);
        rings.Color = rings.Color.WithAlpha(
            float.Lerp(rings.Color.A, isBlurred ? alpha : 0, Math.Min(1, Haste * Time.UnscaledDelta)));
    }
}
