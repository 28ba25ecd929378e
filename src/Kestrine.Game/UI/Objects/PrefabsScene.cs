namespace Kestrine.Game.UI.Objects;

/// <summary>Holds the templates of screens that come with a scene.</summary>
public sealed class PrefabsScene : Component
{
    /// <summary>Has them below it; its own object, unless the scene names another.</summary>
    [Authored] SceneObject? prefabsContainer = null;

    public SceneObject PrefabsContainer => prefabsContainer ? prefabsContainer : Object;

    public static PrefabsScene FindInSceneOrThrow(Scene scene) => scene.Roots.Select(static root => root.Get<PrefabsScene>())
        .First(static found => found != null)!;

    /// <summary>The last child with such a component on it, or null.</summary>
    public SceneObject? FindPrefabWithComponent(Type type) => PrefabsContainer.Children.LastOrDefault(child => child.Get(type) != null);
}
