namespace Kestrine.Play.Stage;

/// <summary>Moves its object along a path each time it is enabled, and leaves a trail of particles.</summary>
public sealed class SplineFlight : Component
{
    [Authored] SceneObject[] controlPoints = [];
    [Authored] float duration = 1;
    [Authored] ParticleSystem trail = null!;

    readonly BSpline path = new();
    float time;

    protected override void OnCreated() => path.Setup(controlPoints);

    protected override void OnEnabled()
    {
        time = 0;
        Object.Position = path.GetPosition(0);
        trail.Play();
    }

    protected override void OnUpdate()
    {
        time += Time.Delta;
        Object.Position = path.GetPosition(time / duration);
    }
}
