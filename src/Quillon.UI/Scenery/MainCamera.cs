namespace Quillon.UI.Scenery;

/// <summary>Marks a camera that players look through.</summary>
public sealed class MainCamera : Component
{
    /// <summary>Returns the first marked camera with a perspective projection.</summary>
    /// <param name="orTheOnly">Whether a single marked camera is also returned if it is orthographic.</param>
    public static Camera? Find(bool orTheOnly = false)
    {
        var marked = SceneObject.FindAll<MainCamera>();
        if (orTheOnly && marked is [var only]) return only.Get<Camera>();
        return marked.Select(static mark => mark.Get<Camera>()).FirstOrDefault(static camera => camera is { Orthographic: false });
    }
}
