namespace Kestrine.Play.Stage;

/// <summary>
/// Places its object upright before the play's camera, and scales it to the view's height. Its children are authored for a picture 1920
/// high, relative to its middle.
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
