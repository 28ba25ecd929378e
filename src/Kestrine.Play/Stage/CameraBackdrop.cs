namespace Kestrine.Play.Stage;

/// <summary>
/// Places its object in front of the play's camera, and scales it to the height of the view. The children's positions are authored relative
/// to the middle of a picture that is 1920 units high.
/// </summary>
public sealed class CameraBackdrop : Component
{
    const float AuthoredHeight = 1920;

    [Inject] readonly GameCamera gameCamera = null!;

    [Authored] float distance = 50;

    protected override void OnCreated()
    {
        var camera = gameCamera.Cam;
        Vector3 bottom = camera.ViewportToWorld(new(0.5f, 0, distance)), top = camera.ViewportToWorld(new(0.5f, 1, distance));
        Object.Position = (bottom + top) / 2;
        Object.Rotation = camera.Object.Rotation;
        Object.LocalScale = new((top - bottom).Length() / AuthoredHeight);
    }
}
