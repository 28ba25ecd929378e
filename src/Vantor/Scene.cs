using Vantor.Templates;

namespace Vantor;

/// <summary>
/// A loaded set of root objects. A scene's content is a template; loading one in single mode destroys all that is not persistent.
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

    /// <summary>New objects without a parent go here.</summary>
    public static Scene Active { get => active ??= Create(""); set => active = value; }
    public static IReadOnlyList<Scene> All => Loads;

    /// <summary>Where persistent objects are. It is never unloaded.</summary>
    public static Scene Permanent { get; private set; } = new("permanent") { IsLoaded = true };
    public static IEnumerable<Scene> WithPermanent => Loads.Append(Permanent);

    /// <summary>An empty scene beside the others.</summary>
    public static Scene Create(string name)
    {
        var scene = new Scene(name) { IsLoaded = true };
        Loads.Add(scene);
        return scene;
    }

    /// <summary>
    /// Loads the template "scenes/NAME"; <paramref name="prepare"/> gets the roots before any component hears that it was created.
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
        // Scenes open in the order of the calls: a load that is held back delays those behind it.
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
        Loaded = Unloading = null;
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
    /// <summary>0 to 1. Stays at 0.9 while the scene is ready, but its activation isn't allowed.</summary>
    public float Progress => IsDone ? 1 : 0.9f * template.Progress;
    /// <summary>While false, the load stops just before its objects come alive.</summary>
    public bool AllowActivation { get; set; } = true;
    /// <summary>Null while loading, and when there is no such scene.</summary>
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
