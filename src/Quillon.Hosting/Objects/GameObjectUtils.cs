using Vantor.Animation;

namespace Quillon.Hosting.Objects;

/// <summary>Changes objects. Does nothing if the object is null.</summary>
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

    /// <summary>Destroys the children at the end of the frame. On request, they are removed from their parent at once.</summary>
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

    /// <summary>Destroys the children at once, from the last to the first.</summary>
    public static void DestroyChildrenImmediately(SceneObject? go)
    {
        if (!go) return;
        for (var i = go.Children.Count - 1; i >= 0; i--)
            go.Children[i].DestroyNow();
    }

    /// <summary>Destroys the object at the end of the frame.</summary>
    public static void Destroy(SceneObject obj) => obj.Destroy();

    public static void Destroy(Component obj) => obj.Destroy();

    /// <summary>
    /// Plays a clip with the first ClipPlayer of the object or its descendants. If the ClipPlayer already has a clip of this name, it plays
    /// that one instead.
    /// </summary>
    public static void FindAndPlayAnimation(SceneObject go, Clip clip)
    {
        if (go.GetInChildren<ClipPlayer>() is not { } player) return;
        if (!Array.Exists(player.Clips, known => known.Name == clip.Name)) player.Clips = [.. player.Clips, clip];
        player.Play(clip.Name);
    }

    /// <summary>Returns the names from the root down to the object, with slashes between.</summary>
    public static string GetHierarchicalPath(SceneObject go) =>
        string.Join('/', go.GetParentsInclusive().Reverse().Select(parent => parent.Name));

    /// <summary>Finds all loaded objects with this path. Null if there are none.</summary>
    public static SceneObject[]? FindGameObjectsFromHierarchicalPath(string path)
    {
        var found = Scenes.WithPermanent.SelectMany(static scene => scene.Roots).SelectMany(static root => root.GetChildren().Prepend(root))
            .Where(go => GetHierarchicalPath(go) == path).ToArray();
        return found.Length > 0 ? found : null;
    }
}
