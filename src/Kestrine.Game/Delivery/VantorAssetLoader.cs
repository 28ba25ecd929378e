namespace Kestrine.Game.Delivery;

public enum VantorAssetLoadState { Unknown, InDownloadQueue, Downloading, LoadingObject, ObjectLoaded }

public readonly record struct VantorAssetLoadProgressData(VantorAsset? VantorAsset, Asset? LoadedObject, float Progress);

public interface iVantorAssetLoadProgressListener
{
    void AssetBundleLoadUpdate(VantorAssetLoadState state, VantorAssetLoadProgressData data);
}

public interface IVantorAssetLoader : IDisposable
{
    bool CanDispose { get; }
    void Load(iVantorAssetLoadProgressListener? listener, bool notifyImmediately);
    void UpdateForVantorAssetDownload(iVantorAssetLoadProgressListener? listener, bool notifyImmediately);
    void RemoveNotifier(iVantorAssetLoadProgressListener listener);
}

/// <summary>Loads an asset for everybody who listens, and tells them how far it has come. What fails is told as an unknown state.</summary>
/// <param name="onLoadComplete">Called after the listeners.</param>
public sealed class VantorAssetLoader<T>(
    TesselAssetLoader tesselAssetLoader, VantorAsset vantorAsset, Action onLoadComplete) : IVantorAssetLoader where T : Asset
{
    readonly List<iVantorAssetLoadProgressListener> loadNotifiers = [];
    TesselAssetObjectWrapper<T>? loadedObjectWrapper;
    VantorAssetLoadState state;
    bool hasStarted;

    public bool CanDispose => loadNotifiers.Count == 0 && state != VantorAssetLoadState.LoadingObject;

    public void Load(iVantorAssetLoadProgressListener? listener, bool notifyImmediately)
    {
        UpdateForVantorAssetDownload(listener, notifyImmediately);
        if (hasStarted)
        {
            // It may be there already.
            if (listener is not null)
                Notify(listener);
            return;
        }
        hasStarted = true;
        Tell(VantorAssetLoadState.LoadingObject);
        tesselAssetLoader.LoadObjectAsync<T>(vantorAsset, result =>
        {
            loadedObjectWrapper = result.Object;
            Tell(result.IsError ? VantorAssetLoadState.Unknown : VantorAssetLoadState.ObjectLoaded);
            onLoadComplete();
        });
    }

    /// <summary>Listens without starting the load.</summary>
    public void UpdateForVantorAssetDownload(iVantorAssetLoadProgressListener? listener, bool notifyImmediately)
    {
        if (listener is null) return;
        loadNotifiers.Add(listener);
        if (notifyImmediately)
            Notify(listener);
    }

    public void RemoveNotifier(iVantorAssetLoadProgressListener listener) => loadNotifiers.Remove(listener);

    void Notify(iVantorAssetLoadProgressListener listener) =>
        listener.AssetBundleLoadUpdate(state, new(vantorAsset, loadedObjectWrapper?.Object, 1));

    void Tell(VantorAssetLoadState now)
    {
        state = now;
        foreach (var listener in loadNotifiers.ToArray())
            Notify(listener);
    }

    public void Dispose()
    {
        loadNotifiers.Clear();
        loadedObjectWrapper?.Dispose();
    }
}
