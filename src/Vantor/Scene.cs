namespace Vantor;

/// <summary>A loaded set of root objects. A scene's content is a template; loading one in single mode destroys all that is not persistent.</summary>
public sealed class Scene
{
    public string Name => throw null!;
    public bool IsLoaded => throw null!;
    public IReadOnlyList<SceneObject> Roots => throw null!;
}

public static class Scenes
{
    public static event Action<Scene>? Loaded { add => throw null!; remove => throw null!; }
    public static event Action<Scene>? Unloading { add => throw null!; remove => throw null!; }
    public static Scene Active { get => throw null!; set => throw null!; }
    public static IReadOnlyList<Scene> All => throw null!;
    /// <summary>Loads the template "scenes/NAME"; <paramref name="prepare"/> gets the roots before any component hears that it was created.</summary>
    public static SceneLoad Load(string name, bool additive = false, Action<IReadOnlyList<SceneObject>>? prepare = null) => throw null!;
    public static IWait Unload(Scene scene) => throw null!;
}

public sealed class SceneLoad : IWait
{
    public bool IsDone => throw null!;
    public float Progress => throw null!;
    /// <summary>While false, the load stops just before its objects come alive.</summary>
    public bool AllowActivation { get => throw null!; set => throw null!; }
    /// <summary>Null while loading, and when there is no such scene.</summary>
    public Scene? Scene => throw null!;
}
