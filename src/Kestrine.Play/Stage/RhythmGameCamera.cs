using Vantor.Platforms;

namespace Kestrine.Play.Stage;

/// <summary>Provides its object's camera, which shows the notes.</summary>
public sealed class RhythmGameCamera : Component
{
    public Camera Camera { get; set; } = null!;

    protected override void OnCreated()
    {
        Camera = Object.Get<Camera>()!;
        // The track and its notes are laid out only once, for the current proportions of the picture. So these mustn't change.
        Engine.Platform.LimitAspect(AspectRange.Of(Display.Width, Display.Height));
    }

    protected override void OnDestroyed() => Engine.Platform.LimitAspect(null);
}
