using Vantor.Templates;

namespace Vantor;

/// <summary>
/// A set of root objects that was loaded from a template. Loading a scene destroys all other objects that aren't persistent, unless the
/// scene is loaded additively.
/// </summary>
public sealed class Scene
{
    internal readonly List<SceneObject> RootList = [];

    internal Scene(string name) => Name = name;

    public string Name { get; }
    public bool IsLoaded { get; internal set; }
    public IReadOnlyList<SceneObject> Roots => RootList;
}

public static class Scenes
{
    static readonly List<Scene> Loads = [];
    static readonly List<SceneLoad> Waiting = [];
    static readonly List<Scene> Leaving = [];
    static Scene? active;

    public static event Action<Scene>? Loaded;
    public static event Action<Scene>? Unloading;

    /// <summary>The scene to which new objects without a parent are added.</summary>
    public static Scene Active { get => active ??= Create(""); set => active = value; }
    public static IReadOnlyList<Scene> All => Loads;

    /// <summary>The scene of persistent objects. It is never unloaded.</summary>
    public static Scene Permanent { get; private set; } = new("permanent") { IsLoaded = true };
    public static IEnumerable<Scene> WithPermanent => Loads.Append(Permanent);

    /// <summary>Creates an empty scene, in addition to the others.</summary>
    public static Scene Create(string name)
    {
        var scene = new Scene(name) { IsLoaded = true };
        Loads.Add(scene);
        return scene;
    }

    /// <summary>
    /// Loads the template "scenes/NAME". <paramref name="prepare"/> is called with the roots before the OnCreated of any component.
    /// </summary>
    public static SceneLoad Load(string name, bool additive = false, Action<IReadOnlyList<SceneObject>>? prepare = null)
    {
        var load = new SceneLoad(name, additive, prepare, Assets.LoadAsync<Template>("scenes/" + name));
        Waiting.Add(load);
        return load;
    }

    /// <summary>Destroys the scene's objects in the next frame.</summary>
    public static IWait Unload(Scene scene)
    {
        if (scene.IsLoaded && scene != Permanent) Leaving.Add(scene);
        return new WaitUntil(() => !scene.IsLoaded);
    }

    internal static void Update()
    {
        for (var i = 0; i < Leaving.Count; i++) Clear(Leaving[i]);
        Leaving.Clear();
        // Scenes are opened in the order of the calls. A load that must wait delays all loads after it.
        while (Waiting.Count > 0 && Waiting[0].TryFinish()) Waiting.RemoveAt(0);
    }

    internal static Scene Open(SceneLoad load, Template template)
    {
        if (!load.Additive)
        {
            foreach (var old in Loads.ToArray()) Clear(old);
        }
        var scene = Create(load.Name);
        if (!load.Additive) active = scene;
        var root = Copying.CopyTree(template.Original);
        load.Prepare?.Invoke([root]);
        root.Awaken(scene);
        Engine.Raise(Loaded, scene);
        return scene;
    }

    static void Clear(Scene scene)
    {
        if (!scene.IsLoaded) return;
        Engine.Raise(Unloading, scene);
        foreach (var root in scene.RootList.ToArray()) root.DestroyNow();
        scene.IsLoaded = false;
        Loads.Remove(scene);
        if (active == scene) active = Loads.LastOrDefault();
    }

    internal static void Reset()
    {
        foreach (var scene in WithPermanent.ToArray()) Clear(scene);
        Loaded = null;
        Unloading = null;
        Waiting.Clear();
        Leaving.Clear();
        Permanent = new("permanent") { IsLoaded = true };
    }
}

public sealed class SceneLoad : IWait
{
    readonly AssetLoad<Template> template;

    internal SceneLoad(string name, bool additive, Action<IReadOnlyList<SceneObject>>? prepare, AssetLoad<Template> template)
    {
        Name = name;
        Additive = additive;
        Prepare = prepare;
        this.template = template;
    }

    internal string Name { get; }
    internal bool Additive { get; }
    internal Action<IReadOnlyList<SceneObject>>? Prepare { get; }

    public bool IsDone { get; private set; }
    /// <summary>The progress from 0 to 1. It stays at 0.9 while the scene is ready, but <see cref="AllowActivation"/> is false.</summary>
    public float Progress => IsDone ? 1 : 0.9f * template.Progress;
    /// <summary>Whether the scene's objects may be activated. While this is false, the load stops just before that.</summary>
    public bool AllowActivation { get; set; } = true;
    /// <summary>The loaded scene. Null while it is loading, or if it doesn't exist.</summary>
    public Scene? Scene { get; private set; }

    internal bool TryFinish()
    {
        if (!template.IsDone || !AllowActivation) return false;
        try
        {
            if (template.Result is { } loaded) Scene = Scenes.Open(this, loaded);
        }
        catch (Exception e) { EngineLog.Exception(e, $"Opening the scene \"{Name}\""); }
        IsDone = true;
        return true;
    }
}
