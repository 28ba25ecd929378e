using System.Collections;

namespace Kestrine.Game.UI.Objects;

/// <summary>
/// Creates everything that needs injection: plain objects, copies of templates, and screens on their layers. Each context has a factory of
/// its own, which ends with it. If an asset can't be loaded, callbacks get null.
/// </summary>
public sealed partial class VantorFactory : IDiDestroyedHandler
{
    const string Loading = "Loading";

    [Inject] readonly TesselAssetLoader assetsLoader = null!;
    [Inject] readonly DiVantorContainer container = null!;
    [Inject] readonly DiInjector injector = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject(Optional = true)] readonly EventBus? eventBus = null;
    [Inject(Optional = true)] readonly Signal<SessionFinished_Event>? sessionFinished = null;
    [Inject(Optional = true)] GameCanvas? gameCanvas = null;
    [Inject(Optional = true)] readonly PrefabsScene? prefabsScene = null;

    /// <summary>Shared loads by asset and type, since a picture may be wanted as a texture and as a sprite.</summary>
    readonly Dictionary<(string Id, Type Type), IDisposable> loadedObjects = [];

    /// <summary>True until the context or the session ends.</summary>
    public bool Alive { get; private set; } = true;

    [Inject]
    void Listen() => sessionFinished?.Add(OnSessionFinished);

    void OnSessionFinished(SessionFinished_Event _) => Alive = false;

    public void OnDiDestroyed()
    {
        Alive = false;
        foreach (var holder in loadedObjects.Values)
            holder.Dispose();
        loadedObjects.Clear();
        sessionFinished?.Remove(OnSessionFinished);
    }

    public void SetGameCanvas(GameCanvas canvas) => gameCanvas = canvas;

    GameCanvas Canvas => gameCanvas ? gameCanvas : throw new InvalidOperationException("There is no canvas for screens yet.");

    // Plain objects and components

    public T Instantiate<T>() => injector.CreateInstance<T>();
    public object Instantiate(Type type) => injector.CreateInstance(type);
    public T Instantiate<T>(params object[] extraArgs) => (T)Instantiate(typeof(T), extraArgs);
    public object Instantiate(Type type, params object[] extraArgs) => injector.Instantiate(type, extraArgs);
    public void Inject(object target) => container.Inject(target);
    public T AddComponent<T>(SceneObject sceneObject) where T : Component, new() => container.AddComponent<T>(sceneObject);
    public T? AddComponentIfMissing<T>(SceneObject? sceneObject) where T : Component, new() =>
        !sceneObject ? null
        : sceneObject.TryGet(out T? found) ? found
        : AddComponent<T>(sceneObject);
    public SceneObject InstantiateGameObject(string name, SceneObject? parent = null) =>
        new(name, parent ? parent : container.Context.Object);

    // Copies of templates

    /// <summary>Copies a template. Without a parent, the copy becomes a child of the context's own object.</summary>
    public SceneObject? InstantiateFromPrefab(SceneObject? prefab, SceneObject? parent = null, bool clearTransform = false)
    {
        if (!prefab) return null;
        var copy = container.InstantiateAndInject(prefab, parent);
        if (clearTransform)
            copy.Clear();
        return copy;
    }

    public T? InstantiateFromPrefab<T>(SceneObject? prefab, SceneObject? parent = null, bool clearTransform = false) where T : class
    {
        if (!prefab) ReportInvalidPrefab<T>();
        return InstantiateFromPrefab(prefab, parent, clearTransform) is { } copy && copy ? copy.GetInChildren<T>(true) : null;
    }

    public T? InstantiateFromPrefab<T>(T? prefab, SceneObject? parent = null, bool clearTransform = false) where T : Component =>
        InstantiateFromPrefab<T>(prefab ? prefab.Object : null, parent, clearTransform);

    /// <summary>Copies the template that a component belongs to.</summary>
    public T? InstantiateFromPrefab<T>(Component? prefab, SceneObject? parent = null, bool clearTransform = false) where T : class =>
        InstantiateFromPrefab<T>(prefab ? prefab.Object : null, parent, clearTransform);

    static void ReportInvalidPrefab<T>() => Logger.ErrorCh("Config", 2, "Invalid prefab for type ", typeof(T));

    // Shared loads

    public void LoadAsync<T>(VantorAsset? asset, Action<T?>? callback = null) where T : Asset
    {
        if (HolderOf<T>(asset) is { } holder)
            holder.Load(callback);
        else
            callback?.Invoke(null);
    }

    /// <summary>Loads several assets. The callback is called once, with all assets in the order in which they were loaded.</summary>
    public void LoadAsync<T>(IReadOnlyCollection<VantorAsset>? assets, Action<List<T?>> callback) where T : Asset
    {
        if (assets is null) return;
        List<T?> loaded = new(assets.Count);
        if (assets.Count == 0)
            callback(loaded);
        foreach (var asset in assets)
            LoadAsync<T>(asset, one =>
            {
                loaded.Add(one);
                if (loaded.Count == assets.Count)
                    callback(loaded);
            });
    }

    public IEnumerator LoadAsyncCoroutine<T>(VantorAsset? asset, Action<T?>? callback = null) where T : Asset
    {
        if (HolderOf<T>(asset) is { } holder)
            yield return holder.LoadCoroutine(callback);
        else
            callback?.Invoke(null);
    }

    ObjectWrapperHolder<T>? HolderOf<T>(VantorAsset? asset) where T : Asset
    {
        if (asset is null)
        {
            Logger.WarnCh(Loading, "Trying to load a null asset");
            return null;
        }
        if (!loadedObjects.TryGetValue((asset.id, typeof(T)), out var known))
            loadedObjects[(asset.id, typeof(T))] = known = new ObjectWrapperHolder<T>(assetsLoader, asset);
        return (ObjectWrapperHolder<T>)known;
    }

    public void UnloadObject<T>(T loaded) where T : Asset
    {
        foreach (var (key, known) in loadedObjects)
            if (known is ObjectWrapperHolder<T> holder && holder.IsWrapperForObject(loaded))
            {
                Unload(key, holder);
                return;
            }
    }

    public void UnloadObject<T>(VantorAsset asset) where T : Asset
    {
        if (loadedObjects.GetValueOrDefault((asset.id, typeof(T))) is ObjectWrapperHolder<T> holder)
            Unload((asset.id, typeof(T)), holder);
    }

    void Unload<T>((string, Type) key, ObjectWrapperHolder<T> holder) where T : Asset
    {
        if (!holder.Release()) return;
        holder.Dispose();
        loadedObjects.Remove(key);
    }

    // Loads for a single use: the template is only valid until the callback returns

    public void LoadGameObjectAsync(VantorAsset? asset, Action<SceneObject?> callback) =>
        assetsLoader.LoadObjectAsync<Template>(asset, result =>
        {
            using var template = result.Object;
            if (result.IsError)
                Logger.ErrorCh(Loading, Logger.CreateErrorHash(result.Error), $"Failed to load asset {asset?.id}: {result.Error}");
            callback(template?.Object is { } loaded ? loaded.Original : null);
        });

    public void LoadComponentFromGameObjectAsync<T>(VantorAsset? asset, Action<T?> callback) where T : class =>
        LoadGameObjectAsync(asset, template => callback(template ? template.Get<T>() : null));

    public IEnumerator LoadGameObjectAsyncCoroutine(VantorAsset? asset, Action<SceneObject?> callback) =>
        Wait(answer => LoadGameObjectAsync(asset, answer), callback);
    public IEnumerator LoadComponentFromGameObjectAsyncCoroutine<T>(VantorAsset? asset, Action<T?> callback) where T : class =>
        Wait(answer => LoadComponentFromGameObjectAsync(asset, answer), callback);

    // Methods that load a template, and then copy it

    public void InstantiateFromVantorAsset<T>(
        VantorAsset? asset, Action<T?>? callback, SceneObject? parent = null, bool clearTransform = false)
        where T : class =>
        LoadAsync<Template>(asset, template =>
        {
            // Logged for each caller: the load itself logs its failure only once, even if several callers share it.
            if (Alive && asset is not null && !template) ReportInvalidPrefab<T>();
            var copy = Copy(template, parent, clearTransform);
            callback?.Invoke(Find<T>(copy));
        });

    /// <summary>Loads and copies a template, without keeping the template loaded.</summary>
    public void InstantiateFromVantorAsset<T>(VantorAsset? asset, SceneObject? parent, bool clearTransform, Action<T?>? callback)
        where T : class => LoadGameObjectAsync(asset, template =>
    {
        if (Alive && !template) ReportInvalidPrefab<T>();
        var copy = InstantiateFromPrefab(Alive ? template : null, parent, clearTransform);
        callback?.Invoke(Find<T>(copy));
    });

    /// <summary>Loads and copies a template. The copy is destroyed if it has no component of this type.</summary>
    public void InstantiateFromVantorAssetAsync<T>(
        VantorAsset? asset, Action<T?>? callback, SceneObject? parent = null, bool clearTransform = false)
        where T : class
    {
        if (!Alive)
        {
            callback?.Invoke(null);
            return;
        }

        if (asset is null)
            Logger.ErrorCh(Loading, 0, "Trying to load null asset - ", typeof(T));
        assetsLoader.InstantiateGameObjectAsync(asset, template => Copy(template, parent, clearTransform), result =>
        {
            var found = Find<T>(result.Object);
            if (!found.Exists() && Alive)
            {
                Logger.WarnCh(
                    Loading, "Failed to load ", typeof(T), " - ",
                    result.IsError ? result.Error : "Component not found on instantiated object");
                // The caller doesn't get this copy, and couldn't remove it.
                if (result.Object) result.Object.Destroy();
            }

            callback?.Invoke(found);
        });
    }

    public IEnumerator InstantiateFromVantorAssetAsyncCoroutine<T>(
        VantorAsset? asset, Action<T?>? callback, SceneObject? parent = null, bool clearTransform = false)
        where T : class => Wait(answer => InstantiateFromVantorAssetAsync(asset, answer, parent, clearTransform), callback);

    /// <summary>Copies a template after a delay in seconds. If it isn't loaded by then, the callback gets null.</summary>
    /// <param name="delayProgress">Gets the share of the delay that has passed, from 0 to 1.</param>
    public void InstantiateFromVantorAssetWithDelay<T>(
        VantorAsset? asset, SceneObject? parent, bool clearTransform, Action<T?>? callback, float delay,
        Action<float>? delayProgress = null)
        where T : class => coroutineRunner.StartCoroutine(InstantiateLater(asset, parent, clearTransform, callback, delay, delayProgress));

    IEnumerator InstantiateLater<T>(
        VantorAsset? asset, SceneObject? parent, bool clearTransform, Action<T?>? callback, float delay, Action<float>? delayProgress)
        where T : class
    {
        Template? template = null;
        LoadAsync<Template>(asset, loaded => template = loaded);
        for (var timer = 0f; timer < delay;)
        {
            timer += Time.Delta;
            delayProgress?.Invoke(Math.Min(timer / delay, 1));
            yield return null;
        }
        delayProgress?.Invoke(1);
        if (Alive && !template) ReportInvalidPrefab<T>();
        var copy = Copy(template, parent, clearTransform);
        if (asset is not null) UnloadObject<Template>(asset);
        callback?.Invoke(Find<T>(copy));
    }

    static IEnumerator Wait<T>(Action<Action<T?>> start, Action<T?>? callback)
    {
        var isDone = false;
        start(answer =>
        {
            isDone = true;
            callback?.Invoke(answer);
        });
        while (!isDone)
            yield return null;
    }

    /// <summary>
    /// Copies a template. Returns null if that fails. Exceptions are caught, since the caller's callback must still be called.
    /// </summary>
    SceneObject? Copy(Template? template, SceneObject? parent, bool clearTransform)
    {
        if (!Alive || !template) return null;
        try
        {
            return InstantiateFromPrefab(template.Original, parent, clearTransform);
        }
        catch (Exception e)
        {
            Logger.ErrorCh(Loading, 0, $"Failed to copy \"{template.Name}\":", e);
            return null;
        }
    }

    static T? Find<T>(SceneObject? copy) where T : class => copy ? copy as T ?? copy.GetInChildren<T>(true) : null;

    // Scenes

    public IEnumerator LoadSceneAsync(VantorAsset? asset, bool additive, Action<Scene>? callback = null, Action<float>? progress = null)
    {
        if (asset is null)
        {
            Logger.ErrorCh(Loading, 0, "Trying to load null scene");
            yield break;
        }
        SceneLoadResult result = default;
        yield return assetsLoader.LoadSceneAsyncCoroutine(asset, additive, loaded => result = loaded, progress);
        if (result.IsError)
            Logger.ErrorCh(Loading, 0, "Error loading scene: " + result.Error);
        else
            callback?.Invoke(result.Scene!);
    }
}
