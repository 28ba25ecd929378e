namespace Quillon.UI.Scenery;

/// <summary>Shows the objects of a scene that are meant for Android, and hides those for iOS, whatever the platform is.</summary>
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
