using Vantor.Platforms;

namespace Kestrine.Play.Stage;

/// <summary>Marks the camera of its object as the one that sees the notes.</summary>
public sealed class RhythmGameCamera : Component
{
    public Camera Camera { get; set; } = null!;

    protected override void OnCreated()
    {
        Camera = Object.Get<Camera>()!;
        // The track and its notes are laid out once, for the shape that the picture has now.
        Engine.Platform.LimitAspect(AspectRange.Of(Display.Width, Display.Height));
    }

    protected override void OnDestroyed() => Engine.Platform.LimitAspect(null);
}
