namespace Quillon.UI.Scenery;

/// <summary>Marks a camera whose picture the player sees.</summary>
public sealed class MainCamera : Component
{
    /// <summary>Returns the first marked camera with a perspective projection.</summary>
    /// <param name="orTheOnly">Whether an orthographic camera is returned if it is the only marked one.</param>
    public static Camera? Find(bool orTheOnly = false)
    {
        var marked = SceneObject.FindAll<MainCamera>();
        if (orTheOnly && marked is [var only]) return only.Get<Camera>();
        return marked.Select(static mark => mark.Get<Camera>()).FirstOrDefault(static camera => camera is { Orthographic: false });
    }
}
