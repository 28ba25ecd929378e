namespace Kestrine.Screens.PrizeWheel;

/// <summary>
/// From close by, the wheel is wider than the picture. Where a wide window goes on beside that, the wheel would end in a line: there the
/// camera sees as much as it takes to show all of it.
/// </summary>
public sealed class WheelView : Component
{
    /// <summary>Of the wheel's width.</summary>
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
        // It looks widest where its rim comes nearer.
        var nearer = radius * MathF.Sqrt(1 - forward.Y * forward.Y);
        var halfWidth = radius / MathF.Sqrt(depth * depth - nearer * nearer);
        return 2 * MathF.Atan(halfWidth * Margin / cam.Aspect) * 180 / MathF.PI;
    }
}
