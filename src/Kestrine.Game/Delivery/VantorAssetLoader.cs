/*
 * Loads one asset a single time for any number of listeners, fetching its bundle first if the
 * device lacks it. The first Load either calls LoadObject directly or registers with the download
 * queue, whose reports arrive in AppAssetBundleQueueBundleDownloadUpdated and lead to LoadObject
 * once the download ends. Tell stores each new state and passes it to the listeners through
 * Notify, which builds the report from the current fields. VantorAssetAssetLoader keeps the
 * loaders, and disposes of one when CanDispose allows it.
 */
using Kestrine.Game.Delivery.Queue;

namespace Kestrine.Game.Delivery;

public enum VantorAssetLoadState { Unknown, InDownloadQueue, Downloading, LoadingObject, ObjectLoaded }

/// <summary>
/// LoadedObject stays owned by the loader, whose disposal gives up the bundle reference, so a
/// listener shouldn't use it after its own removal.
/// </summary>
public readonly record struct VantorAssetLoadProgressData(VantorAsset? VantorAsset, Asset? LoadedObject, float Progress);

public interface iVantorAssetLoadProgressListener
{
    void AssetBundleLoadUpdate(VantorAssetLoadState state, VantorAssetLoadProgressData data);
}

public interface IVantorAssetLoader : IDisposable
{
    VantorAsset? VantorAsset { get; }
    bool HasStarted { get; }
    bool HasNotifiers { get; }
    bool CanDispose { get; }
    void Load(iVantorAssetLoadProgressListener? listener, int priority, bool notifyImmediately);
    void UpdateForVantorAssetDownload(iVantorAssetLoadProgressListener? listener, bool notifyImmediately);
    void RemoveNotifier(iVantorAssetLoadProgressListener listener);
    void RemoveAllNotifiers();
    void Notify(iVantorAssetLoadProgressListener listener);
}

/// <summary>
/// Loads an asset for all its listeners, after a download if necessary, and reports its progress to them. After a failure, the state is
/// Unknown.
/// </summary>
/// <param name="onLoadComplete">Called after the listeners, when the asset itself has been loaded, or couldn't be loaded.</param>
public sealed class VantorAssetLoader<T>(
    TesselAssetLoader tesselAssetLoader, AppAssetBundleQueue queue, VantorAsset? vantorAsset,
    Action<IVantorAssetLoader>? onLoadComplete = null)
    : IVantorAssetLoader, iAppAssetBundleQueueListener where T : Asset
{
    readonly List<iVantorAssetLoadProgressListener> loadNotifiers = [];
    TesselAssetObjectWrapper<T>? loadedObjectWrapper;
    VantorAssetLoadState state;
    bool isLoadingAsset, isDisposed;
    /// <summary>
    /// Depth of running Tell calls. It is a count, since a listener can trigger another Tell from
    /// inside a notification.
    /// </summary>
    int tellings;

    public VantorAsset? VantorAsset => vantorAsset;
    public bool HasStarted { get; private set; }
    public bool HasNotifiers => loadNotifiers.Count > 0;
    /// <summary>
    /// True during a download without listeners, which may be abandoned, but false while the object
    /// itself loads.
    /// </summary>
    public bool CanDispose => !HasNotifiers && !isLoadingAsset;

    public void Load(iVantorAssetLoadProgressListener? listener, int priority, bool notifyImmediately)
    {
        UpdateForVantorAssetDownload(listener, notifyImmediately);
        if (HasStarted) return;
        HasStarted = true;
        if (vantorAsset is null) Tell(VantorAssetLoadState.Unknown);
        else if (vantorAsset.bundle is { } bundle && !queue.IsAssetBundleOnDevice(bundle))
        {
            // Set before the queue is called, so that it can't overwrite a state that the queue
            // reports during the call.
            state = VantorAssetLoadState.Downloading;
            queue.DownloadAndListenForAssetBundleUpdates(bundle, priority, this, notifyImmediately: true);
        }
        else LoadObject();
    }

    public void AppAssetBundleQueueBundleDownloadUpdated(AppAssetBundleDownloadData data)
    {
        if (data.State == AppAssetBundleDownloadState.QueuedForDownload) Tell(VantorAssetLoadState.InDownloadQueue);
        else if (data.State == AppAssetBundleDownloadState.Downloading) Tell(VantorAssetLoadState.Downloading);
        else if (data.State == AppAssetBundleDownloadState.Error) Tell(VantorAssetLoadState.Unknown);
        // NotDownloading: the bundle is no longer in the catalogue. Its asset may be elsewhere by now; if not, the load fails.
        else if (data.State is AppAssetBundleDownloadState.DownloadComplete or AppAssetBundleDownloadState.NotDownloading)
        {
            queue.StopListeningForAssetBundleUpdates(vantorAsset?.bundle, this);
            LoadObject();
        }
    }

    void LoadObject()
    {
        // A repeated report of a finished download must not load again: the second wrapper would
        // replace the first, which would then never be disposed of.
        if (state is VantorAssetLoadState.LoadingObject or VantorAssetLoadState.ObjectLoaded)
        {
            Tell(state);
            return;
        }

        // Set before Tell, because a listener that removes itself on this notification would
        // otherwise get the loader disposed of before the load starts.
        isLoadingAsset = true;
        Tell(VantorAssetLoadState.LoadingObject);
        tesselAssetLoader.LoadObjectAsync<T>(vantorAsset, result =>
        {
            loadedObjectWrapper = result.Object;
            // UnloadAllVantorAssets also disposes of loaders in mid-load. Their wrapper arrives
            // only now, so it is released here.
            if (isDisposed) loadedObjectWrapper?.Dispose();
            else Tell(result.IsError ? VantorAssetLoadState.Unknown : VantorAssetLoadState.ObjectLoaded);
            isLoadingAsset = false;
            onLoadComplete?.Invoke(this);
        });
    }

    /// <summary>Adds a listener without starting the load.</summary>
    public void UpdateForVantorAssetDownload(iVantorAssetLoadProgressListener? listener, bool notifyImmediately)
    {
        if (listener is null) return;
        // Duplicates are kept: a listener added twice is called twice per change, and has to be
        // removed twice.
        loadNotifiers.Add(listener);
        // A listener that is added during a notification gets this notification, too.
        if (notifyImmediately || tellings > 0)
            Notify(listener);
    }

    public void RemoveNotifier(iVantorAssetLoadProgressListener listener) => loadNotifiers.Remove(listener);
    public void RemoveAllNotifiers() => loadNotifiers.Clear();

    /// <summary>
    /// Progress is 1 even for Unknown, so success can only be told from the state.
    /// </summary>
    public void Notify(iVantorAssetLoadProgressListener listener) =>
        listener.AssetBundleLoadUpdate(state, new(vantorAsset, loadedObjectWrapper?.Object, state switch
        {
            VantorAssetLoadState.InDownloadQueue => 0,
            VantorAssetLoadState.Downloading => queue.GetDownloadProgress(vantorAsset?.bundle),
            _ => 1,
        }));

    void Tell(VantorAssetLoadState now)
    {
        state = now;
        tellings++;
        try
        {
            // Iterates over a copy, since listeners may add or remove others. If A removes B, B is
            // skipped.
            foreach (var listener in loadNotifiers.ToArray())
                if (loadNotifiers.Contains(listener)) Notify(listener);
        }
        finally { tellings--; }
    }

    public void Dispose()
    {
        isDisposed = true;
        RemoveAllNotifiers();
        queue.StopListeningForAssetBundleUpdates(vantorAsset?.bundle, this);
        loadedObjectWrapper?.Dispose();
    }
}
