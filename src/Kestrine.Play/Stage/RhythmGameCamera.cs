namespace Kestrine.Play.Stage;

/// <summary>Marks the camera of its object as the one that sees the notes.</summary>
public sealed class RhythmGameCamera : Component
{
    public Camera Camera { get; set; } = null!;

    protected override void OnCreated()
    {
        Camera = Object.Get<Camera>()!;
        // The track is laid out once, for the shape that the window has now. Later its lanes grow and shrink with the window.
        Camera.Aspect = Camera.Aspect;
    }
}
