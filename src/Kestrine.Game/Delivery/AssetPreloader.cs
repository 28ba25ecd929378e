using System.Collections;

namespace Kestrine.Game.Delivery;

/// <summary>Has templates loaded before anybody needs them, and keeps them as long as it lives.</summary>
public sealed class AssetPreloader(TesselAssetLoader assetLoader) : IDiDestroyedHandler
{
    readonly Dictionary<string, TesselAssetObjectWrapper<Template>> preloadedAssetsByAssetId = [];

    /// <param name="onLoaded">Gets nothing when the load failed.</param>
    public IEnumerator LoadAsset(VantorAsset asset, Action<Template?>? onLoaded = null)
    {
        Logger.LogCh("AssetPreloader", "LoadPrefab:", asset.name);
        return assetLoader.LoadObjectAsyncCoroutine<Template>(asset, result =>
        {
            if (result.Object is { } loaded && !preloadedAssetsByAssetId.TryAdd(asset.id, loaded)) loaded.Dispose();
            onLoaded?.Invoke(GetAsset(asset));
        });
    }

    public Template? GetAsset(VantorAsset asset) => preloadedAssetsByAssetId.GetValueOrDefault(asset.id)?.Object;

    public void UnloadAsset(VantorAsset asset)
    {
        if (preloadedAssetsByAssetId.Remove(asset.id, out var loaded)) loaded.Dispose();
    }

    public void OnDiDestroyed()
    {
        foreach (var loaded in preloadedAssetsByAssetId.Values) loaded.Dispose();
        preloadedAssetsByAssetId.Clear();
    }
}
