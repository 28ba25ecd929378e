using System.Collections;
using Kestrine.Game.Delivery.Bundles;

namespace Kestrine.Game.Delivery;

/// <summary>
/// Loads assets that the configuration refers to, from the game's own files or from a bundle, which is downloaded first if necessary.
/// Callbacks are always called, on the main thread.
/// </summary>
public class TesselAssetLoader
{
    public TesselAssetLoader() => InitialiseWithoutDownload(new(Config.AssetConfigHandle));

    // Hooks for developers' tools

    /// <summary>Raised before an asset is loaded.</summary>
    public static event Action<VantorAsset>? OnBeforeLoad;
    /// <summary>Loads assets that are in no bundle. If the handler returns null, the shipped files are used.</summary>
    public static event Func<VantorAsset, Type, Asset?>? LoadAssetExternally;
    /// <summary>Replaces the engine's own loading of scenes that are in no bundle.</summary>
    public static event Func<VantorAsset, bool, IEnumerator>? LoadSceneExternally;
    /// <summary>Loads assets for an editor, which shows them while the game isn't running.</summary>
    public static event Func<VantorAsset, Type, Asset?>? LoadAssetInEditModeExt;
    public static event Func<VantorAsset, bool, Scene?>? LoadSceneInEditModeExt;

    public static Scene? LoadSceneInEditMode(VantorAsset asset, bool additive) => LoadSceneInEditModeExt?.Invoke(asset, additive);

    public static T? LoadInEditMode<T>(VantorAsset asset) where T : Asset => LoadAssetInEditModeExt?.Invoke(asset, typeof(T)) as T;

    public AssetBundleManager AssetBundleManager { get; } = new();
    public TesselAssetVariantManager AssetVariantManager { get; } = new(Config.AssetConfigHandle);

    public void InitialiseWithoutDownload(AssetLoaderSetup setup)
    {
        AssetBundleManager.InitialiseWithoutDownload(setup);
        AssetVariantManager.AssetsConfigHandle = setup.AssetsConfigHandle;
    }

    /// <summary>Initialises the loader, and downloads the server's catalogue if the set-up asks for it.</summary>
    public IEnumerator Initialise(AssetLoaderSetup setup)
    {
        AssetVariantManager.AssetsConfigHandle = setup.AssetsConfigHandle;
        yield return AssetBundleManager.Initialise(setup);
    }

    /// <summary>Applies a patch, which lists the bundles that were rebuilt or added since the game was built.</summary>
    public void ApplyAssetsPatch(AssetsPatchConfig patch) => AssetBundleManager.ApplyAssetsPatch(patch);

    public void RemoveAllRemoteData() => AssetBundleManager.RemoveAllRemoteData();

    static bool IsFromAssetBundle(VantorAsset asset) => asset.IsInAssetBundle() && AssetBundleManager.AreAssetBundlesEnabled;

    /// <summary>Loads an asset. The caller has to dispose of the wrapper that the callback gets.</summary>
    public void LoadObjectAsync<T>(VantorAsset? asset, Action<ObjectLoadResult<TesselAssetObjectWrapper<T>>> callback) where T : Asset
    {
        if (asset is null)
        {
            callback(new(null, "Null Vantor Asset"));
            return;
        }
        AssetVariantManager.TryReplaceAssetWithVariant(ref asset);
        OnBeforeLoad?.Invoke(asset);
        if (IsFromAssetBundle(asset))
            AssetBundleManager.LoadAsset<T>(asset, result => callback(
                result.LoadedThing is { } thing ? new(new(thing, asset, AssetBundleManager), "") : new(null, result.Error)));
        else if (LoadAssetExternally?.Invoke(asset, typeof(T)) is T external) callback(new(new(external, asset), ""));
        else
            Assets.LoadAsync<T>(asset.id, loaded =>
                callback(loaded ? new(new(loaded, asset), "") : new(null, $"{typeof(T).Name} \"{asset.id}\" can't be loaded")));
    }

    public IEnumerator LoadObjectAsyncCoroutine<T>(
        VantorAsset? asset, Action<ObjectLoadResult<TesselAssetObjectWrapper<T>>>? callback) where T : Asset
    {
        var isDone = false;
        LoadObjectAsync<T>(asset, result =>
        {
            // Set first, so that the wait also ends if the callback throws.
            isDone = true;
            callback?.Invoke(result);
        });
        while (!isDone)
            yield return null;
    }

    /// <summary>Loads an asset that is never unloaded: its bundle stays open. The callback gets null when it can't be loaded.</summary>
    public void LoadAsync<T>(VantorAsset? asset, Action<T?>? callback = null) where T : Asset =>
        LoadObjectAsync<T>(asset, result => callback?.Invoke(result.Object?.Object));

    /// <summary>
    /// Loads an asset synchronously. Assets in bundles can't be loaded this way, since their bundle may have to be downloaded.
    /// </summary>
    public T? Load<T>(VantorAsset? asset) where T : Asset
    {
        if (asset is null) return null;
        AssetVariantManager.TryReplaceAssetWithVariant(ref asset);
        if (asset.IsInAssetBundle())
        {
            Logger.WarnCh(AssetBundleUtils.LOG_CHANNEL, "Cannot load asset from AssetBundle with Non-Async Load method", asset.id);
            return null;
        }
        OnBeforeLoad?.Invoke(asset);
        return Assets.Load<T>(asset.id);
    }

    /// <summary>Copies a template. Its bundle stays open for as long as the copy exists.</summary>
    /// <param name="copy">Creates the copy, or returns null if that fails.</param>
    public void InstantiateGameObjectAsync(
        VantorAsset? asset, Func<Template, SceneObject?> copy, Action<ObjectLoadResult<SceneObject>>? resultCallback = null) =>
        LoadObjectAsync<Template>(asset, result =>
        {
            using var template = result.Object;
            if (template?.Object is not { } original)
            {
                resultCallback?.Invoke(new(null, result.Error));
                return;
            }
            var made = copy(original);
            if (made && template.VantorAsset.bundle is { } bundle)
            {
                // The copy needs its own reference to the bundle: the template's reference is released at the end of this callback.
                AssetBundleManager.IncreaseRefCount(bundle, true);
                TesselAssetReference.Attach(made, template.VantorAsset, AssetBundleManager);
            }
            resultCallback?.Invoke(made ? new(made, "") : new(null, $"\"{asset!.id}\" can't be copied"));
        });

    public IEnumerator InstantiateGameObjectAsyncCoroutine(
        VantorAsset? asset, Func<Template, SceneObject?> copy, Action<ObjectLoadResult<SceneObject>>? resultCallback = null)
    {
        var isDone = false;
        InstantiateGameObjectAsync(asset, copy, result =>
        {
            isDone = true;
            resultCallback?.Invoke(result);
        });
        while (!isDone) yield return null;
    }

    public void LoadSceneAsync(
        VantorAsset asset, bool additive, Action<SceneLoadResult>? callback = null, Action<float>? progress = null) =>
        Routine.Start(LoadSceneAsyncCoroutine(asset, additive, callback, progress));

    public IEnumerator LoadSceneAsyncCoroutine(
        VantorAsset asset, bool additive, Action<SceneLoadResult>? callback = null, Action<float>? progress = null)
    {
        AssetVariantManager.TryReplaceAssetWithVariant(ref asset);
        SceneLoadResult result = default;

        if (IsFromAssetBundle(asset))
            yield return AssetBundleManager.LoadSceneCoroutine(asset, additive, loaded => result = new(loaded.LoadedThing, loaded.Error));
        else
        {
            var name = asset.GetSceneName();
            Scene? scene;
            if (LoadSceneExternally is { } external)
            {
                yield return external(asset, additive);
                scene = Scenes.All.LastOrDefault(scene => scene.Name == name);
            }
            else
            {
                var load = Scenes.Load(name, additive);
                while (!load.IsDone)
                {
                    progress?.Invoke(load.Progress);
                    yield return null;
                }
                progress?.Invoke(1);
                scene = load.Scene;
            }

            result = new(scene, scene == null ? "Loading local scene returned invalid:  " + name : "");
        }

        if (result.Scene is { } opened)
        {
            Scenes.Active = opened;
            if (IsFromAssetBundle(asset))
                TesselAssetReference.Attach(new SceneObject(opened.Name + " scene VantorAssetRef"), asset, AssetBundleManager);
        }

        callback?.Invoke(result);
    }
}

public readonly record struct ObjectLoadResult<T>(T? Object, string Error)
{
    public bool IsError => !string.IsNullOrEmpty(Error);
}

public readonly record struct SceneLoadResult(Scene? Scene, string Error)
{
    public bool IsError => !string.IsNullOrEmpty(Error);
}

/// <summary>Holds a loaded asset, and keeps its bundle open until the wrapper is disposed.</summary>
public sealed class TesselAssetObjectWrapper<T> : IAssetBundleUser, IDisposable where T : Asset
{
    AssetBundleManager? assetBundleManager;

    /// <param name="assetBundleManager">Gets the bundle's reference back on disposal. Null for an asset that is in no bundle.</param>
    public TesselAssetObjectWrapper(T asset, VantorAsset vantorAsset, AssetBundleManager? assetBundleManager = null)
    {
        Object = asset;
        VantorAsset = vantorAsset;
        this.assetBundleManager = assetBundleManager;
        assetBundleManager?.AddAssetBundleReference(this);
    }

    public T? Object { get; private set; }
    public Asset? BaseObject => Object;
    public VantorAsset VantorAsset { get; }

    public void Dispose()
    {
        Object = null;
        assetBundleManager?.RemoveAssetBundleReference(this);
        assetBundleManager = null;
    }
}

/// <summary>Keeps a bundle open as long as the object exists that was loaded from it: a scene, or a copy of a template.</summary>
public sealed class TesselAssetReference : Component, IAssetBundleUser
{
    public VantorAsset? VantorAsset { get; private set; }

    internal static void Attach(SceneObject made, VantorAsset asset, AssetBundleManager assetBundleManager)
    {
        var reference = made.Add<TesselAssetReference>(reference => reference.VantorAsset = asset);
        assetBundleManager.AddAssetBundleReference(reference);
        made.Destroyed += _ => assetBundleManager.RemoveAssetBundleReference(reference);
    }
}
