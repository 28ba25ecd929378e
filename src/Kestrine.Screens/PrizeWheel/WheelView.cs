namespace Kestrine.Screens.PrizeWheel;

/// <summary>
/// Widens the camera's view until it shows the whole wheel, if the window is wider than the game's normal picture. Without this, the wheel
/// would be cut off at the edges of that picture.
/// </summary>
public sealed class WheelView : Component
{
    /// <summary>The width that the camera shows, relative to the width of the wheel.</summary>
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
        // Because of the perspective, the wheel appears widest at a part of its rim that is closer to the camera than its centre.
        var nearer = radius * MathF.Sqrt(1 - forward.Y * forward.Y);
        var halfWidth = radius / MathF.Sqrt(depth * depth - nearer * nearer);
        return 2 * MathF.Atan(halfWidth * Margin / cam.Aspect) * 180 / MathF.PI;
    }
}
