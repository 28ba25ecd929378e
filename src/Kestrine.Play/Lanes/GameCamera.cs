namespace Kestrine.Play.Lanes;

/// <summary>Gives access to the camera that shows the stage. Backdrops and effects are placed in front of this camera.</summary>
public sealed class GameCamera : Component
{
    [Authored] public Camera Camera = null!;

    public Camera Cam => Camera;
}
