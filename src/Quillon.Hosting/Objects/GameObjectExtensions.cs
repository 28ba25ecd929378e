namespace Quillon.Hosting.Objects;

/// <summary>Searches and changes the tree of scene objects.</summary>
public static class GameObjectExtensions
{
    public static T AddMissingComponent<T>(this SceneObject go) where T : Component, new() =>
        go.TryGet(out T? found) ? found : go.Add<T>();

    /// <summary>Moves the child to a new parent, and resets its local position, rotation and scale.</summary>
    public static void SetParentLocal(this SceneObject child, SceneObject? parent)
    {
        child.SetParent(parent);
        child.Clear();
    }

    /// <summary>Returns the nearest component of this type on the ancestors. If inclusive, the object itself is searched first.</summary>
    public static T? GetComponentInParents<T>(this SceneObject go, bool inclusive) where T : Component
    {
        foreach (var parent in inclusive ? go.GetParentsInclusive() : go.GetParents())
            if (parent.TryGet(out T? found)) return found;
        return null;
    }

    /// <summary>Returns the ancestors, nearest first.</summary>
    public static IEnumerable<SceneObject> GetParents(this SceneObject go)
    {
        for (var parent = go.Parent; parent; parent = parent.Parent)
            yield return parent;
    }

    public static IEnumerable<SceneObject> GetParentsInclusive(this SceneObject go) => go.GetParents().Prepend(go);

    /// <summary>Returns all descendants, depth first.</summary>
    public static IEnumerable<SceneObject> GetChildren(this SceneObject go)
    {
        foreach (var child in go.Children)
        {
            yield return child;
            foreach (var descendant in child.GetChildren())
                yield return descendant;
        }
    }

    /// <summary>Returns the first descendant of that name, at any depth.</summary>
    public static SceneObject? FindInChildren(this SceneObject go, string name) =>
        go.GetChildren().FirstOrDefault(child => child.Name == name);

    /// <summary>Destroys all children at the end of the frame.</summary>
    public static void DestroyChildren(this SceneObject go)
    {
        foreach (var child in go.Children.ToArray())
            child.Destroy();
    }

    public static void DestroyImmediateChildren(this SceneObject go)
    {
        foreach (var child in go.Children.ToArray())
            child.DestroyNow();
    }

    public static bool GetActive(this SceneObject target) => target.ActiveInHierarchy;

    /// <summary>Sets the layer of the object and all its descendants. The layer determines which cameras see them.</summary>
    public static void SetLayerAndChildLayers(this SceneObject? go, int layer)
    {
        if (!go) return;
        go.Layer = layer;
        foreach (var child in go.GetChildren())
            child.Layer = layer;
    }

    /// <summary>Hides an object that is in the scene only to be copied. Does nothing if it has no parent.</summary>
    public static void HideIfParented(this SceneObject? go, SceneObject? alsoMoveToParent = null)
    {
        if (!go || !go.Parent) return;
        go.Active = false;
        if (alsoMoveToParent)
            go.SetParent(alsoMoveToParent);
    }

    public static void HideIfParented(this Component? component, SceneObject? alsoMoveToParent = null)
    {
        if (component) component.Object.HideIfParented(alsoMoveToParent);
    }
}
