namespace Kestrine.Game.UI.Objects;

/// <summary>Holds the templates of screens that come with a scene.</summary>
public sealed class PrefabsScene : Component
{
    /// <summary>The last child with such a component on it, or null.</summary>
    public SceneObject? FindPrefabWithComponent(Type type) => Object.Children.LastOrDefault(child => child.Get(type) != null);
}
