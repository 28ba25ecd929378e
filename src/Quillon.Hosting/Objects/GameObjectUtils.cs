using Vantor.Animation;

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

    /// <summary>From the last to the first.</summary>
    public static void DestroyChildrenImmediately(SceneObject? go)
    {
        if (!go) return;
        for (var i = go.Children.Count - 1; i >= 0; i--)
            go.Children[i].DestroyNow();
    }

    /// <summary>At the end of the frame.</summary>
    public static void Destroy(SceneObject obj) => obj.Destroy();

    public static void Destroy(Component obj) => obj.Destroy();

    /// <summary>
    /// Plays a clip with the first ClipPlayer of the object or its descendants. If that already has a clip of this name, its own clip is
    /// played.
    /// </summary>
    public static void FindAndPlayAnimation(SceneObject go, Clip clip)
    {
        if (go.GetInChildren<ClipPlayer>() is not { } player) return;
        if (!Array.Exists(player.Clips, known => known.Name == clip.Name)) player.Clips = [.. player.Clips, clip];
        player.Play(clip.Name);
    }

    /// <summary>The names from the root down to the object, with slashes between.</summary>
    public static string GetHierarchicalPath(SceneObject go) =>
        string.Join('/', go.GetParentsInclusive().Reverse().Select(parent => parent.Name));

    /// <summary>Looks at everything that is loaded; null when there is none.</summary>
    public static SceneObject[]? FindGameObjectsFromHierarchicalPath(string path)
    {
        var found = Scenes.WithPermanent.SelectMany(static scene => scene.Roots).SelectMany(static root => root.GetChildren().Prepend(root))
            .Where(go => GetHierarchicalPath(go) == path).ToArray();
        return found.Length > 0 ? found : null;
    }
}
