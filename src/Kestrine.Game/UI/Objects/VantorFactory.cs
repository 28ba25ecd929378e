using System.Collections;

namespace Kestrine.Game.UI.Objects;

/// <summary>
/// Makes everything that needs services: plain objects, copies of templates, screens on their layers. Each context has one, which injects
/// from that context and ends with it. Loads always answer, with null when nothing came.
/// </summary>
public sealed class VantorFactory : IDiDestroyedHandler
{
    const string Loading = "Loading";

    [Inject] readonly TesselAssetLoader assetsLoader = null!;
    [Inject] readonly DiVantorContainer container = null!;
    [Inject] readonly DiInjector injector = null!;
    [Inject(Optional = true)] readonly EventBus? eventBus = null;
    [Inject(Optional = true)] readonly Signal<SessionFinished_Event>? sessionFinished = null;
    [Inject(Optional = true)] GameCanvas? gameCanvas = null;
    [Inject(Optional = true)] readonly PrefabsScene? prefabsScene = null;

    /// <summary>A picture may be wanted as a texture and as a sprite.</summary>
    readonly Dictionary<(string Id, Type Type), IDisposable> loadedObjects = [];

    /// <summary>Until the context or the session ends.</summary>
    public bool Alive { get; private set; } = true;

    [Inject]
    void OnInit() => sessionFinished?.Add(OnSessionFinished);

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
        !sceneObject ? null : sceneObject.TryGet(out T? found) ? found : AddComponent<T>(sceneObject);
    public SceneObject InstantiateGameObject(string name, SceneObject? parent = null) =>
        new(name, parent ? parent : container.Context.Object);

    // Copies of templates

    /// <summary>Without a parent, the copy goes below the context's own object.</summary>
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
        if (!prefab)
            Logger.ErrorCh("Config", 2, "Invalid prefab for type ", typeof(T));
        return InstantiateFromPrefab(prefab, parent, clearTransform) is { } copy && copy ? copy.GetInChildren<T>(true) : null;
    }

    public T? InstantiateFromPrefab<T>(T? prefab, SceneObject? parent = null, bool clearTransform = false) where T : Component =>
        InstantiateFromPrefab<T>(prefab ? prefab.Object : null, parent, clearTransform);

    // Loads that are shared

    public void LoadAsync<T>(VantorAsset? asset, Action<T?>? callback = null) where T : Asset
    {
        if (HolderOf<T>(asset) is { } holder)
            holder.Load(callback);
        else
            callback?.Invoke(null);
    }

    /// <summary>One answer for all, in the order in which they arrived.</summary>
    public void LoadAsync<T>(IReadOnlyCollection<VantorAsset> assets, Action<List<T?>> callback) where T : Asset
    {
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

    // Copies of templates that are loaded first

    public void InstantiateFromVantorAsset<T>(
        VantorAsset? asset, Action<T?>? callback, SceneObject? parent = null, bool clearTransform = false)
        where T : class =>
        LoadAsync<Template>(asset, template => callback?.Invoke(Find<T>(Copy(template, parent, clearTransform))));

    /// <summary>The same without keeping the template.</summary>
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
            if (result.IsError && Alive)
                Logger.WarnCh(Loading, "Failed to load ", typeof(T), " - ", result.Error);
            callback?.Invoke(Find<T>(result.Object));
        });
    }

    public IEnumerator InstantiateFromVantorAssetAsyncCoroutine<T>(
        VantorAsset? asset, Action<T?>? callback, SceneObject? parent = null, bool clearTransform = false)
        where T : class
    {
        var isDone = false;
        InstantiateFromVantorAssetAsync<T>(asset, copy =>
        {
            isDone = true;
            callback?.Invoke(copy);
        }, parent, clearTransform);
        while (!isDone)
            yield return null;
    }

    /// <summary>Null when it can't be made, for whatever reason: whoever waits must hear of it.</summary>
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

    // Screens

    public void InstantiateUIDialog<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIDialog
    {
        if (asset is null)
        {
            Logger.ErrorCh(Loading, 0, "Failed to load dialog of type ", typeof(T), " because the asset is null.");
            callback?.Invoke(null);
            return;
        }
        var inputLock = eventBus.LockInteraction("InstantiateUIDialog");
        InstantiateFromVantorAssetAsync<T>(asset, dialog =>
        {
            inputLock.Dispose();
            if (dialog)
            {
                Canvas.AddDialog(dialog);
                dialog.Object.Active = false;
                dialog.Initialise();
            }
            else
                ReportMissing<T>("dialog", asset);
            callback?.Invoke(dialog);
        }, Canvas.DialogLayer.Object);
    }

    /// <summary>Ends once the dialog has gone, however it went, or at once when there is none.</summary>
    public IEnumerator ShowUIDialog<T>(VantorAsset? asset, Action<T>? setup = null) where T : UIDialog
    {
        var isOpen = true;
        InstantiateUIDialog<T>(asset, dialog =>
        {
            isOpen = dialog;
            if (!dialog) return;
            dialog.SetDestroyOnTransitionOut(true);
            dialog.OnScreenDestroy += _ => isOpen = false;
            setup?.Invoke(dialog);
            dialog.Enter();
        });
        while (isOpen) yield return null;
    }

    public void InstantiateUIScreen<T>(VantorAsset? asset, ScreenLayer layer, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(asset, GetLayer(layer), callback);

    public void InstantiateUIScreen<T>(VantorAsset? asset, UIRect layer, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateFromVantorAssetAsync<T>(asset, screen =>
        {
            if (screen)
            {
                Canvas.AddScreen(screen);
                screen.Initialise();
                screen.OnLoaded();
            }
            else
                ReportMissing<T>("screen", asset);
            callback?.Invoke(screen);
        }, layer.Object);

    /// <summary>Nothing is wrong when the context has ended meanwhile.</summary>
    void ReportMissing<T>(string what, VantorAsset? asset)
    {
        if (Alive)
            Logger.ErrorCh(Loading, 0, $"Failed to load {what} of type ", typeof(T), " - ", asset?.name);
    }

    public void InstantiateUITopScreen<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(asset, Canvas.TopLayer, callback);
    public void InstantiateUITutorialScreen<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(asset, Canvas.TutorialLayer, callback);

    public T? InstantiateUIScreen<T>(SceneObject? prefab, UIRect layer) where T : UIScreen
    {
        var screen = InstantiateFromPrefab<T>(prefab, layer.Object);
        if (!screen) return null;
        Canvas.AddScreen(screen);
        screen.Object.Active = false;
        screen.Initialise();
        return screen;
    }

    /// <summary>Something on the layer that is no screen.</summary>
    public T? InstantiateUIHud<T>(SceneObject? prefab) where T : Component => InstantiateFromPrefab<T>(prefab, Canvas.HudLayer.Object);
    public T? InstantiateUITopScreen<T>(SceneObject? prefab) where T : UIScreen => InstantiateUIScreen<T>(prefab, Canvas.TopLayer);
    public T? InstantiateUIHudScreen<T>(SceneObject? prefab) where T : UIScreen => InstantiateUIScreen<T>(prefab, Canvas.HudLayer);
    public T? InstantiateUITransitionScreen<T>(SceneObject? prefab) where T : UIScreen =>
        InstantiateUIScreen<T>(prefab, Canvas.TransitionLayer);
    public T? InstantiateUITutorialScreen<T>(SceneObject? prefab) where T : UIScreen =>
        InstantiateUIScreen<T>(prefab, Canvas.TutorialLayer);

    public UIRect GetLayer(ScreenLayer layer) => layer switch
    {
        ScreenLayer.Top => Canvas.TopLayer,
        ScreenLayer.HUD => Canvas.HudLayer,
        ScreenLayer.Bottom => Canvas.BottomLayer,
        ScreenLayer.Debug => Canvas.DebugLayer,
        _ => Canvas.DialogLayer,
    };

    /// <summary>A screen that lies ready in the scene is moved to its layer, not copied.</summary>
    public bool TryInstantiateScreenFromScenePrefab(Type type, ScreenLayer layer, Action<UIScreen>? callback)
    {
        if (!prefabsScene || prefabsScene.FindPrefabWithComponent(type) is not { } prefab || prefab.Get(type) is not UIScreen screen)
            return false;
        if (screen is UIDialog dialog)
        {
            prefab.Active = false;
            prefab.SetParent(Canvas.DialogLayer.Object, keepWorldPlacement: false);
            dialog.Rect.Fill();
            Canvas.AddDialog(dialog);
            container.Inject(prefab);
            dialog.Initialise();
        }
        else
        {
            // Its services must be there when it comes alive.
            container.Inject(prefab);
            prefab.SetParent(GetLayer(layer).Object, keepWorldPlacement: false);
            prefab.Active = true;
            Canvas.AddScreen(screen);
            screen.Initialise();
            screen.OnLoaded();
        }
        callback?.Invoke(screen);
        return true;
    }

    // Scenes

    public IEnumerator LoadSceneAsync(VantorAsset? asset, bool additive, Action<Scene>? callback = null, Action<float>? progress = null)
    {
        if (asset is null)
        {
            Logger.ErrorCh(Loading, 0, "Trying to load null scene");
            yield break;
        }
        SceneLoadResult result = default;
        yield return assetsLoader.LoadSceneAsync(asset, additive, loaded => result = loaded, progress);
        if (result.IsError)
            Logger.ErrorCh(Loading, 0, "Error loading scene: " + result.Error);
        else
            callback?.Invoke(result.Scene!);
    }
}
