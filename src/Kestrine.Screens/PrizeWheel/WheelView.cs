namespace Kestrine.Screens.PrizeWheel;

/// <summary>
/// Widens the camera's view in a wide window, until it shows the whole wheel. From close by, the wheel is wider than the game's picture, at
/// whose edge it would be cut off.
/// </summary>
public sealed class WheelView : Component
{
    /// <summary>Width that the camera shows, relative to the wheel's.</summary>
    const float Margin = 1.04f;

    [Authored] Camera cam = null!;
    [Authored] SceneObject wheel = null!;
    [Authored] float radius = 1;

    float usual;

    protected override void OnCreated() => usual = cam.FieldOfView;

    protected override void OnLateUpdate() => cam.FieldOfView = Display.RoomBeside > 0 ? Math.Max(usual, GetWhole()) : usual;

    float GetWhole()
    {
        var forward = cam.Object.Forward;
        var depth = Vector3.Dot(wheel.Position - cam.Object.Position, forward);
        // The wheel looks widest where its rim is closer to the camera.
        var nearer = radius * MathF.Sqrt(1 - forward.Y * forward.Y);
        var halfWidth = radius / MathF.Sqrt(depth * depth - nearer * nearer);
        return 2 * MathF.Atan(halfWidth * Margin / cam.Aspect) * 180 / MathF.PI;
    }
}
