/*
 * Keeps one loaded asset per id, together with the handle that holds it. LoadAsset returns a
 * coroutine that the caller has to run, and its callback fills the table. GetAsset only looks
 * there and starts no load.
 */
using System.Collections;

namespace Kestrine.Game.Delivery;

/// <summary>Loads templates and other assets before they are needed, and keeps them loaded until it is destroyed.</summary>
public sealed class AssetPreloader(TesselAssetLoader assetLoader) : IDiDestroyedHandler
{
    readonly Dictionary<string, (Asset? Object, IDisposable Hold)> preloadedAssetsByAssetId = [];

    /// <param name="onLoaded">Gets null when the load failed.</param>
    public IEnumerator LoadAsset<T>(VantorAsset asset, Action<T?>? onLoaded = null) where T : Asset
    {
        Logger.LogCh("AssetPreloader", "LoadPrefab:", asset.name);
        return assetLoader.LoadObjectAsyncCoroutine<T>(asset, result =>
        {
            // If the id is already stored, the first handle stays and the new one is released, so
            // that one disposal per id is enough.
            if (result.Object is { } loaded && !preloadedAssetsByAssetId.TryAdd(asset.id, (loaded.Object, loaded))) loaded.Dispose();
            onLoaded?.Invoke(GetAsset<T>(asset));
        });
    }

    public T? GetAsset<T>(VantorAsset asset) where T : Asset => preloadedAssetsByAssetId.GetValueOrDefault(asset.id).Object as T;

    public IEnumerator LoadAsset(VantorAsset asset, Action<Template?>? onLoaded = null) => LoadAsset<Template>(asset, onLoaded);
    public Template? GetAsset(VantorAsset asset) => GetAsset<Template>(asset);

    /// <summary>
    /// Loads aren't counted: one call releases the asset, however often it was loaded. An id that
    /// isn't stored is ignored.
    /// </summary>
    public void UnloadAsset(VantorAsset asset)
    {
        if (preloadedAssetsByAssetId.Remove(asset.id, out var loaded)) loaded.Hold.Dispose();
    }

    public void OnDiDestroyed()
    {
        foreach (var loaded in preloadedAssetsByAssetId.Values) loaded.Hold.Dispose();
        preloadedAssetsByAssetId.Clear();
    }
}
