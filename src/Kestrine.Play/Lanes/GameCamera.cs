namespace Kestrine.Play.Lanes;

/// <summary>Gives access to the camera that sees the stage. Backdrops and effects are placed in front of it.</summary>
public sealed class GameCamera : Component
{
    [Authored] public Camera Camera = null!;

    public Camera Cam => Camera;
}
