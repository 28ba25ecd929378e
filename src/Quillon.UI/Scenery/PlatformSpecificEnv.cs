namespace Quillon.UI.Scenery;

/// <summary>Shows only those objects of a scene that belong to the platform. This game always uses the variant for Android.</summary>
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
