using System.Collections;
using Kestrine.Game.Delivery.Bundles;

namespace Kestrine.Game.Delivery;

/// <summary>
/// Loads what configuration refers to, from the game's own files or from a bundle, which is downloaded first if need be. Everybody who asks
/// is answered, on the main thread.
/// </summary>
public class TesselAssetLoader
{
    public AssetBundleManager AssetBundleManager { get; } = new(Config.AssetConfigHandle);
    public TesselAssetVariantManager AssetVariantManager { get; } = new(Config.AssetConfigHandle);

    /// <summary>After new configuration: what was rebuilt or added since the game was built.</summary>
    public void ApplyAssetsPatch(AssetsPatchConfig patch) => AssetBundleManager.ApplyAssetsPatch(patch);

    static bool IsFromAssetBundle(VantorAsset asset) => asset.IsInAssetBundle() && AssetBundleManager.AreAssetBundlesEnabled;

    public void LoadObjectAsync<T>(VantorAsset? asset, Action<ObjectLoadResult<TesselAssetObjectWrapper<T>>> callback) where T : Asset
    {
        if (asset is null)
        {
            callback(new(null, "There is no asset"));
            return;
        }
        AssetVariantManager.TryReplaceAssetWithVariant(ref asset);
        if (IsFromAssetBundle(asset))
            AssetBundleManager.LoadAsset<T>(asset, result => callback(
                result.LoadedThing is { } thing ? new(new(thing, asset, AssetBundleManager), "") : new(null, result.Error)));
        else
            Assets.LoadAsync<T>(asset.id, loaded =>
                callback(loaded ? new(new(loaded), "") : new(null, $"{typeof(T).Name} \"{asset.id}\" can't be loaded")));
    }

    public IEnumerator LoadObjectAsyncCoroutine<T>(
        VantorAsset? asset, Action<ObjectLoadResult<TesselAssetObjectWrapper<T>>> callback) where T : Asset
    {
        var isDone = false;
        LoadObjectAsync<T>(asset, result =>
        {
            callback(result);
            isDone = true;
        });
        while (!isDone)
            yield return null;
    }

    public IEnumerator LoadSceneAsync(VantorAsset asset, bool additive, Action<SceneLoadResult> callback, Action<float>? progress = null)
    {
        AssetVariantManager.TryReplaceAssetWithVariant(ref asset);
        var isInBundle = IsFromAssetBundle(asset);
        if (isInBundle)
        {
            AssetBundleLoadResult? opened = null;
            AssetBundleManager.LoadAssetBundleAndDependencies(asset.bundle!, result => opened = result);
            while (opened == null) yield return null;
            if (opened.Value.IsError)
            {
                callback(new(null, opened.Value.Error));
                yield break;
            }
        }
        // The catalogue names templates by their path, the engine scenes by their name.
        var load = Scenes.Load(asset.id.Replace("scenes/", ""), additive);
        while (!load.IsDone)
        {
            progress?.Invoke(load.Progress);
            yield return null;
        }
        progress?.Invoke(1);
        if (isInBundle) HoldBundle(asset, load.Scene);
        callback(load.Scene is { } scene ? new(scene, "") : new(null, $"The scene \"{asset.id}\" can't be loaded"));
    }

    /// <summary>As long as the scene is there.</summary>
    void HoldBundle(VantorAsset asset, Scene? scene)
    {
        var user = scene ?? new object();
        AssetBundleManager.AddAssetBundleReference(asset, user);
        if (scene == null) AssetBundleManager.RemoveAssetBundleReference(user);
        else Scenes.Unloading += LetGo;

        void LetGo(Scene unloading)
        {
            if (unloading != scene) return;
            Scenes.Unloading -= LetGo;
            AssetBundleManager.RemoveAssetBundleReference(user);
        }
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

/// <summary>Keeps a loaded asset, and the bundle that it came from, for as long as somebody needs it.</summary>
public sealed class TesselAssetObjectWrapper<T> : IDisposable where T : Asset
{
    AssetBundleManager? assetBundleManager;

    public TesselAssetObjectWrapper(T asset) => Object = asset;

    /// <param name="assetBundleManager">Opened the asset's bundle, and counts on getting the reference back.</param>
    public TesselAssetObjectWrapper(T asset, VantorAsset vantorAsset, AssetBundleManager assetBundleManager) : this(asset)
    {
        this.assetBundleManager = assetBundleManager;
        assetBundleManager.AddAssetBundleReference(vantorAsset, this);
    }

    public T? Object { get; private set; }

    public void Dispose()
    {
        Object = null;
        assetBundleManager?.RemoveAssetBundleReference(this);
        assetBundleManager = null;
    }
}
