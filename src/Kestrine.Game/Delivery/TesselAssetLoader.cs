using System.Collections;

namespace Kestrine.Game.Delivery;

/// <summary>Loads what configuration refers to. Everybody who asks is answered, on the main thread.</summary>
public class TesselAssetLoader
{
    /// <summary>After new configuration: what was rebuilt or added since the game was built.</summary>
    public void ApplyAssetsPatch(AssetsPatchConfig patch) => Config.AssetConfigHandle.ApplyPatch(patch, DeviceProfile.Platform);

    public void LoadObjectAsync<T>(VantorAsset? asset, Action<ObjectLoadResult<TesselAssetObjectWrapper<T>>> callback) where T : Asset
    {
        if (asset is null)
        {
            callback(new(null, "There is no asset"));
            return;
        }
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
        // The catalogue names templates by their path, the engine scenes by their name.
        var load = Scenes.Load(asset.id.Replace("scenes/", ""), additive);
        while (!load.IsDone)
        {
            progress?.Invoke(load.Progress);
            yield return null;
        }
        progress?.Invoke(1);
        callback(load.Scene is { } scene ? new(scene, "") : new(null, $"The scene \"{asset.id}\" can't be loaded"));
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

/// <summary>Keeps a loaded asset for as long as somebody needs it.</summary>
public sealed class TesselAssetObjectWrapper<T>(T asset) : IDisposable where T : Asset
{
    public T? Object { get; private set; } = asset;

    public void Dispose() => Object = null;
}
