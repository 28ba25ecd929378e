namespace Quillon.UI.Scenery;

/// <summary>Shows only those objects of a scene that are meant for this platform. The game always uses the objects for Android.</summary>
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
