namespace Kestrine.Game.UI.Objects;

/// <summary>Contains the templates of screens that are part of a scene.</summary>
public sealed class PrefabsScene : Component
{
    /// <summary>Parent of the templates. Null for this component's own object.</summary>
    [Authored] SceneObject? prefabsContainer = null;

    public SceneObject PrefabsContainer => prefabsContainer ? prefabsContainer : Object;

    public static PrefabsScene FindInSceneOrThrow(Scene scene) => scene.Roots.Select(static root => root.Get<PrefabsScene>())
        .FirstOrDefault(static found => found != null) is { } holder
        ? holder : throw new InvalidOperationException($"{nameof(PrefabsScene)} not found on root of {scene.Name} scene");

    /// <summary>Loads a scene in place of all others.</summary>
    public static SceneLoad LoadScene(string sceneName) => Scenes.Load(sceneName);

    /// <summary>Returns the last template with a component of this type, or null.</summary>
    public SceneObject? FindPrefabWithComponent(Type type) => PrefabsContainer.Children.LastOrDefault(child => child.Get(type) != null);
}
