namespace Kestrine.Play.Lanes;

/// <summary>
/// Leads to the camera that sees the stage: whatever fills the screen or stands at a place of it is laid out before this one.
/// </summary>
public sealed class GameCamera : Component
{
    [Authored] public Camera Camera = null!;

    public Camera Cam => Camera;
}
