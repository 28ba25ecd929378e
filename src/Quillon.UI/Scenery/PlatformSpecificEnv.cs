namespace Quillon.UI.Scenery;

/// <summary>Keeps of a scene what belongs to this platform's variant. The game is the one for Android, wherever it runs.</summary>
public sealed class PlatformSpecificEnv : Component
{
    [Authored] SceneObject?[] iosOnly = [];
    [Authored] SceneObject?[] AndroidOnly = [];

    protected override void OnCreated()
    {
        foreach (var other in iosOnly)
            if (other) other.Active = false;
        foreach (var own in AndroidOnly)
            if (own) own.Active = true;
    }
}
