namespace Quillon.UI.Scenery;

/// <summary>Marks a camera that players look through.</summary>
public sealed class MainCamera : Component
{
    /// <summary>The first that sees in perspective.</summary>
    /// <param name="orTheOnly">If there is just one, it may see as it likes.</param>
    public static Camera? Find(bool orTheOnly = false)
    {
        var marked = SceneObject.FindAll<MainCamera>();
        if (orTheOnly && marked is [var only]) return only.Get<Camera>();
        return marked.Select(static mark => mark.Get<Camera>()).FirstOrDefault(static camera => camera is { Orthographic: false });
    }
}
