namespace Quillon.Hosting.Contexts;

/// <summary>A context for a whole scene.</summary>
public class DiSceneContext : DiContext
{
    /// <summary>
    /// Whether the components of the whole scene are injected, and not only those of the context's own object and its descendants.
    /// </summary>
    [Authored] protected bool InjectSceneObjects = true;
    [Authored] protected bool IncludeOtherScenes = false;

    /// <summary>The scene context that was created last.</summary>
    public static DiSceneContext? Current;

    /// <summary>Called with the next scene context that starts, to add bindings to it.</summary>
    internal static Action<DiSceneContext>? SceneLoadedCallback;

    public static bool Exists => Current;

    protected override void OnCreated()
    {
        Current = this;
        base.OnCreated();
    }

    protected override void FindInjectableComponents(List<Component> result)
    {
        if (InjectSceneObjects)
            FindInjectableComponentsInScene(IncludeOtherScenes, result);
        else
            base.FindInjectableComponents(result);
    }

    protected override void InstallInstallers()
    {
        var callback = SceneLoadedCallback;
        SceneLoadedCallback = null;
        callback?.Invoke(this);
        base.InstallInstallers();
    }
}

/// <summary>Loads scenes, and adds bindings to the contexts that they contain.</summary>
public sealed class DiSceneLoader
{
    public void LoadScene(string sceneName, bool additive = false, Action<DiSceneContext>? sceneLoadedInstallers = null) =>
        LoadSceneAsync(sceneName, additive, sceneLoadedInstallers);

    public SceneLoad LoadSceneAsync(string sceneName, bool additive = false, Action<DiSceneContext>? sceneLoadedInstallers = null)
    {
        DiSceneContext.SceneLoadedCallback = sceneLoadedInstallers;
        return Scenes.Load(sceneName, additive);
    }
}
