namespace Quillon.Hosting.Objects;

/// <summary>Changes to objects that may be missing; then nothing happens.</summary>
public static class GameObjectUtils
{
    public static void SetActiveIfExists(SceneObject? gameObject, bool active)
    {
        if (gameObject)
            gameObject.Active = active;
    }

    public static void SetActiveIfExists(Component? component, bool active)
    {
        if (component)
            component.Object.Active = active;
    }

    public static void SetAllActive(bool active, params SceneObject?[]? objects)
    {
        foreach (var gameObject in objects ?? [])
            SetActiveIfExists(gameObject, active);
    }

    public static void SetAllActive(bool active, params Component?[]? objects)
    {
        foreach (var component in objects ?? [])
            SetActiveIfExists(component, active);
    }

    public static void DestroyChildren(Component? component, bool removeFromParent = false)
    {
        if (component)
            DestroyChildren(component.Object, removeFromParent);
    }

    /// <summary>Children go at the end of the frame; those removed from their parent are out of its list at once.</summary>
    public static void DestroyChildren(SceneObject? go, bool removeFromParent = false)
    {
        if (!go) return;
        for (var i = go.Children.Count - 1; i >= 0; i--)
        {
            var child = go.Children[i];
            if (removeFromParent)
                child.SetParent(null);
            child.Destroy();
        }
    }

    public static void DestroyChildrenImmediately(SceneObject? go)
    {
        if (go)
            go.DestroyImmediateChildren();
    }

    /// <summary>The names from the root down to the object, with slashes between.</summary>
    public static string GetHierarchicalPath(SceneObject go) =>
        string.Join('/', go.GetParentsInclusive().Reverse().Select(parent => parent.Name));
}
