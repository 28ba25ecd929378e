using Kestrine.Game.Delivery.Queue;

namespace Kestrine.Game.Delivery;

/// <summary>
/// Loads assets that the configuration refers to. Each is loaded once for all its listeners, and unloaded when the last listener is
/// removed.
/// </summary>
public sealed class VantorAssetAssetLoader(TesselAssetLoader tesselAssetLoader, AppAssetBundleQueue queue) : IDiDestroyedHandler
{
    const string Channel = "EmojiAssets";

    /// <summary>The loaders by asset and type, since a picture may be wanted as a texture and as a sprite.</summary>
    readonly Dictionary<(string Id, Type Type), IVantorAssetLoader> assetLoadDataByVantorAssetId = [];

    /// <summary>Loads an asset. The listener is called after every change until it is removed.</summary>
    /// <param name="priority">Used if the asset has to be downloaded.</param>
    /// <param name="notifyImmediately">
    /// Whether the listener is called at once. Null does so only if the load has already started, since its state may not change any more.
    /// </param>
    public void LoadVantorAsset<T>(
        VantorAsset? asset, iVantorAssetLoadProgressListener listener, int priority = AssetLoadingPriority.DEFAULT_IMAGE_LOADING_PRIORITY,
        bool? notifyImmediately = null) where T : Asset
    {
        if (GetOrCreateVantorAssetLoader<T>(asset) is { } loader) loader.Load(listener, priority, notifyImmediately ?? loader.HasStarted);
    }

    /// <summary>Adds a listener without starting the load.</summary>
    public void RequestUpdatesForAssetLoad<T>(
        VantorAsset? asset, iVantorAssetLoadProgressListener listener, bool notifyImmediately = false) where T : Asset
    {
        Trace("VantorAssetAssetLoader::RequestAssetDownloadUpdates", asset?.id ?? "with null asset");
        GetOrCreateVantorAssetLoader<T>(asset)?.UpdateForVantorAssetDownload(listener, notifyImmediately);
    }

    /// <summary>Reports the asset's load state to one listener, once.</summary>
    public void NotifyCurrentVantorAssetDownloadUpdate<T>(VantorAsset? asset, iVantorAssetLoadProgressListener listener) where T : Asset =>
        GetOrCreateVantorAssetLoader<T>(asset)?.Notify(listener);

    public void StopCaringAboutVantorAssetDownload<T>(VantorAsset? asset, iVantorAssetLoadProgressListener listener) where T : Asset
    {
        Trace("VantorAssetAssetLoader::StopCaringAboutVantorAssetDownload", asset?.id ?? "with null vantorAsset");
        if (asset == null || !assetLoadDataByVantorAssetId.TryGetValue((asset.id, typeof(T)), out var loader)) return;
        loader.RemoveNotifier(listener);
        DisposeOfLoaderIfAble((asset.id, typeof(T)));
    }

    public IVantorAssetLoader? GetOrCreateVantorAssetLoader<T>(VantorAsset? asset) where T : Asset
    {
        if (asset == null) return null;
        if (assetLoadDataByVantorAssetId.TryGetValue((asset.id, typeof(T)), out var known)) return known;
        return assetLoadDataByVantorAssetId[(asset.id, typeof(T))] =
            new VantorAssetLoader<T>(tesselAssetLoader, queue, asset, _ => DisposeOfLoaderIfAble((asset.id, typeof(T))));
    }

    /// <summary>Disposes of a loader that has no listeners. If it is still loading, it is disposed of afterwards.</summary>
    void DisposeOfLoaderIfAble((string Id, Type Type) key)
    {
        if (!assetLoadDataByVantorAssetId.TryGetValue(key, out var loader) || !loader.CanDispose) return;
        Trace("VantorAssetAssetLoader::StopCaringAboutVantorAssetDownload", key.Id, "disposing of VantorAsset loader");
        assetLoadDataByVantorAssetId.Remove(key);
        loader.Dispose();
    }

    /// <summary>Logs only in developer runs, since this is called for every picture of every list.</summary>
    static void Trace(params ReadOnlySpan<object?> values)
    {
        if (DeveloperRun.IsOn) Logger.LogCh(Channel, values);
    }

    public void UnloadAllVantorAssets()
    {
        foreach (var loader in assetLoadDataByVantorAssetId.Values) loader.Dispose();
        assetLoadDataByVantorAssetId.Clear();
    }

    public void OnDiDestroyed() => UnloadAllVantorAssets();
}
