using System.Collections;
using Kestrine.Game.Delivery.Bundles;
using Kestrine.Game.Delivery.Files;

namespace Kestrine.Game.Delivery.Queue;

/// <summary>
/// Brings bundles onto this device in the background, what is needed soonest first. It rests while a song is played, and while the disk is
/// nearly full.
/// </summary>
public sealed class AppAssetBundleQueue(
    TesselAssetLoader tesselAssetLoader, NetworkMonitor networkMonitor, Signal<AppAssetBundleDownloadActiveChanged> activeChanged)
{
    public enum eActiveState { Active, Paused, PausedStorageLow, PausedInGame }

    const string Channel = "SongAssets";
    const int DefaultConcurrentDownloads = 5;
    const ulong DefaultConcurrentBytes = 10_000_000;
    /// <summary>Seconds: 2, 4, 8 and so on.</summary>
    const double LongestWait = 60;

    [Inject(Optional = true)] readonly DeviceSettings? deviceSettings = null;

    readonly Dictionary<string, List<iAppAssetBundleQueueListener>> queueListenersByAssetBundleId = [];
    readonly List<AssetBundleQueueEntry> downloadQueue = [];
    eActiveState state;
    VantorAssetBundle? previousSelectedSongBundle;
    int previousSelectedSongPriority;
    bool needToUnPause;
    Routine? updating;

    public long TotalDownloadedBytes { get; set; }
    public long TotalQueuedToDownloadBytes { get; set; }
    /// <summary>Both start again when the queue has been worked off.</summary>
    public int TotalQueuedToDownloadCount { get; set; }
    public int TotalDownloadedCount { get; set; }

    public IReadOnlyList<AssetBundleQueueEntry> DownloadQueue => downloadQueue;
    public bool HasItemsInQueue => downloadQueue.Count > 0;
    public bool IsPaused => state != eActiveState.Active;

    static AssetStreamingTemplate? Settings => Config.GameConfig.AssetStreaming;
    public static int MaxNumConcurrentDownloads => Settings?.MaxNumConcurrentDownloads ?? DefaultConcurrentDownloads;
    public static ulong MaxNumConcurrentBytesOfDownloadQueue => Settings?.MaxNumConcurrentBytesOfDownloadQueue ?? DefaultConcurrentBytes;

    AssetBundleManager Bundles => tesselAssetLoader.AssetBundleManager;

    [Inject]
    void OnInject() => state = StateForStart;

    eActiveState StateForStart => EnoughStorageSpaceToStart() ? eActiveState.Active : eActiveState.PausedStorageLow;

    public eActiveState ActiveState
    {
        get => state;
        set
        {
            if (state == value) return;
            state = value;
            if (state == eActiveState.Active) DownloadNextBundle();
            KeepUpdating();
            activeChanged.Dispatch(new(value));
        }
    }

    public void PauseDownloads()
    {
        if (!IsPaused) ActiveState = eActiveState.Paused;
    }

    /// <summary>What failed before is tried again at once.</summary>
    public void ResumeDownloads()
    {
        foreach (var entry in downloadQueue) entry.NotBefore = 0;
        if (IsPaused) ActiveState = StateForStart;
    }

    /// <summary>Nothing begins while a song is played. Its results leave time for it: another song may follow without the menus.</summary>
    public void OnPlayChanged(GameControllerStateChangedEvent change)
    {
        if (change.NewState == GameControllerState.TutorialPopups)
        {
            if (!IsPaused) (needToUnPause, ActiveState) = (true, eActiveState.PausedInGame);
            networkMonitor.AllowUpdate = false;
        }
        else if (change.NewState == GameControllerState.Results) ResumeAfterPlay();
    }

    public void ResumeAfterPlay()
    {
        networkMonitor.AllowUpdate = true;
        if (!needToUnPause) return;
        // Also when the disk was full for a download that was still under way.
        needToUnPause = false;
        ResumeDownloads();
    }

    /// <summary>The next session has wishes of its own, and may find more space. What is under way, or waited for, still arrives.</summary>
    public void ResetForRestart()
    {
        foreach (var entry in downloadQueue.ToArray())
            if (!entry.IsDownloading && !queueListenersByAssetBundleId.ContainsKey(entry.VantorAssetBundle.id)) RemoveItemFromQueue(entry);
        (previousSelectedSongBundle, needToUnPause, networkMonitor.AllowUpdate) = (null, false, true);
        ActiveState = StateForStart;
    }

    // What is to be downloaded

    /// <summary>Queues it, or lets one that is queued already go before others.</summary>
    public void LoadAssetBundle(VantorAssetBundle? bundle, int priority)
    {
        if (bundle == null) return;
        if (IsAssetBundleOnDevice(bundle))
        {
            Report(bundle);
            return;
        }
        if (FindEntry(bundle) is { } known)
        {
            if (known.Priority < priority) ChangePriority(known, priority);
        }
        else InsertItemIntoQueue(new(bundle) { Priority = priority });
        DownloadNextBundle();
        KeepUpdating();
    }

    void KeepUpdating()
    {
        if (updating is not { IsDone: false }) updating = Routine.Start(Update());
    }

    public void DownloadAndListenForAssetBundleUpdates(
        VantorAssetBundle? bundle, int priority, iAppAssetBundleQueueListener? listener, bool notifyImmediately)
    {
        ListenForAssetBundleUpdates(bundle, listener, false);
        LoadAssetBundle(bundle, priority);
        if (notifyImmediately) listener?.AppAssetBundleQueueBundleDownloadUpdated(GetDownloadDataForAssetBundle(bundle));
    }

    /// <summary>For the song that the player looks at. The one before goes back to its place.</summary>
    public void DownloadAndListenForSelectedSongDownload(
        VantorAssetBundle bundle, iAppAssetBundleQueueListener? listener = null, bool notifyImmediately = false)
    {
        if (bundle != previousSelectedSongBundle)
        {
            if (previousSelectedSongBundle != null && FindEntry(previousSelectedSongBundle) is { IsDownloading: false } before
                && previousSelectedSongPriority > 0 && before.Priority > previousSelectedSongPriority)
                ChangePriority(before, previousSelectedSongPriority);
            previousSelectedSongBundle = bundle;
            previousSelectedSongPriority = FindEntry(bundle)?.Priority ?? AssetLoadingPriority.AUDIO_FOR_PREVIOUSLY_PREVIEWED;
        }
        DownloadAndListenForAssetBundleUpdates(bundle, AssetLoadingPriority.AUDIO_SELECTED_DOWNLOAD_PRIORITY, listener, notifyImmediately);
    }

    void ChangePriority(AssetBundleQueueEntry entry, int priority)
    {
        if (entry.IsDownloading) return;
        entry.Priority = priority;
        RemoveItemFromQueue(entry);
        InsertItemIntoQueue(entry);
    }

    /// <summary>Before its equals, but never before one that is under way.</summary>
    void InsertItemIntoQueue(AssetBundleQueueEntry entry)
    {
        var place = downloadQueue.FindIndex(other => !other.IsDownloading && other.Priority <= entry.Priority);
        downloadQueue.Insert(place < 0 ? downloadQueue.Count : place, entry);
        TotalQueuedToDownloadBytes += (long)entry.VantorAssetBundle.SizeInBytes;
        TotalQueuedToDownloadCount++;
    }

    void RemoveItemFromQueue(AssetBundleQueueEntry entry)
    {
        downloadQueue.Remove(entry);
        TotalQueuedToDownloadBytes -= (long)entry.VantorAssetBundle.SizeInBytes;
        if (++TotalDownloadedCount >= TotalQueuedToDownloadCount) (TotalDownloadedCount, TotalQueuedToDownloadCount) = (0, 0);
    }

    AssetBundleQueueEntry? FindEntry(VantorAssetBundle bundle)
    {
        foreach (var entry in downloadQueue)
            if (entry.VantorAssetBundle.id == bundle.id) return entry;
        return null;
    }

    // Who wants to know

    public void ListenForAssetBundleUpdates(VantorAssetBundle? bundle, iAppAssetBundleQueueListener? listener, bool notifyImmediately)
    {
        if (bundle == null || listener == null) return;
        if (!queueListenersByAssetBundleId.TryGetValue(bundle.id, out var listeners))
            queueListenersByAssetBundleId[bundle.id] = listeners = [];
        listeners.Add(listener);
        if (notifyImmediately) listener.AppAssetBundleQueueBundleDownloadUpdated(GetDownloadDataForAssetBundle(bundle));
    }

    public void StopListeningForAssetBundleUpdates(VantorAssetBundle? bundle, iAppAssetBundleQueueListener listener)
    {
        if (bundle == null || !queueListenersByAssetBundleId.TryGetValue(bundle.id, out var listeners)) return;
        listeners.Remove(listener);
        if (listeners.Count == 0) queueListenersByAssetBundleId.Remove(bundle.id);
    }

    void Report(VantorAssetBundle bundle)
    {
        if (!queueListenersByAssetBundleId.TryGetValue(bundle.id, out var listeners)) return;
        var data = GetDownloadDataForAssetBundle(bundle);
        foreach (var listener in listeners.ToArray()) listener.AppAssetBundleQueueBundleDownloadUpdated(data);
    }

    public bool IsAssetBundleOnDevice(VantorAssetBundle bundle) => Bundles.HasAssetBundleBeenDownloaded(bundle, true);

    public AppAssetBundleDownloadData GetDownloadDataForAssetBundle(VantorAssetBundle? bundle) =>
        bundle == null ? new(AppAssetBundleDownloadState.Unknown, null, 1)
        : IsAssetBundleOnDevice(bundle) ? new(AppAssetBundleDownloadState.DownloadComplete, bundle, 1)
        : FindEntry(bundle) is not { } entry ? new(AppAssetBundleDownloadState.NotDownloading, bundle, 1)
        : entry.IsDownloading ? new(AppAssetBundleDownloadState.Downloading, bundle, GetDownloadProgress(bundle))
        : new(AppAssetBundleDownloadState.QueuedForDownload, bundle, 0);

    public float GetDownloadProgress(VantorAssetBundle? bundle) => bundle == null || IsAssetBundleOnDevice(bundle) ? 1
        : FindEntry(bundle) is { IsDownloading: true } ? Bundles.GetBundleDownloadProgress(bundle, true).ProgressPercent : 0;

    public long GetDownloadedBytesOfActiveItems() => downloadQueue.Where(static entry => entry.IsDownloading)
        .Sum(entry => (long)(GetDownloadProgress(entry.VantorAssetBundle) * entry.VantorAssetBundle.SizeInBytes));

    // Downloads

    /// <summary>As many as the limits allow, and always the first, however large it is.</summary>
    void DownloadNextBundle()
    {
        foreach (var gone in downloadQueue.Where(entry => !entry.IsDownloading && !Bundles.Knows(entry.VantorAssetBundle)).ToArray())
        {
            // Nobody offers it any more.
            RemoveItemFromQueue(gone);
            Report(gone.VantorAssetBundle);
        }
        if (IsPaused) return;
        var index = 0;
        ulong bytes = 0;
        foreach (var entry in downloadQueue.ToArray())
        {
            // One that is here already ends as it begins, and has had the next ones begun, too. Some of those may have failed since.
            if (IsPaused) return;
            if (entry.IsWaiting || !downloadQueue.Contains(entry)) continue;
            var size = entry.VantorAssetBundle.SizeInBytes;
            if (index > 0 && (index >= MaxNumConcurrentDownloads
                || !entry.IsDownloading && bytes + size >= MaxNumConcurrentBytesOfDownloadQueue)) return;
            if (!entry.IsDownloading)
            {
                if (!EnoughStorageSpaceToDownloadBundle(entry.VantorAssetBundle))
                {
                    ActiveState = eActiveState.PausedStorageLow;
                    return;
                }
                Logger.LogCh(Channel, "AppAssetBundleQueue::DownloadNextBundle", entry.VantorAssetBundle.id, "going to start");
                entry.IsDownloading = true;
                Bundles.LoadAssetBundleAndDependencies(entry.VantorAssetBundle, result => AssetBundleDownloadComplete(entry, result));
            }
            bytes += size;
            index++;
        }
    }

    void AssetBundleDownloadComplete(AssetBundleQueueEntry entry, AssetBundleLoadResult result)
    {
        var bundle = entry.VantorAssetBundle;
        Logger.LogCh(Channel, "AppAssetBundleQueue::AssetBundleDownloadComplete", bundle.id,
            "result:", result.IsError ? "FAIL" : "SUCCESS", result.Error);
        entry.IsDownloading = false;
        if (result.IsError)
        {
            entry.NotBefore = Time.Unscaled + Math.Min(LongestWait, Math.Pow(2, ++entry.Failures));
            Report(bundle);
            if (!EnoughStorageSpaceToDownloadBundle(bundle))
            {
                Logger.LogCh(Channel, "AppAssetBundleQueue::AssetBundleDownloadComplete", bundle.id,
                    "Failed and not enough space so pausing PausedStorageLow");
                ActiveState = eActiveState.PausedStorageLow;
            }
        }
        else
        {
            TotalDownloadedBytes += (long)bundle.SizeInBytes;
            RemoveItemFromQueue(entry);
            Report(bundle);
            Bundles.DecreaseRefCount(bundle, true);
            Bundles.TidyOpenBundles();
        }
        DownloadNextBundle();
    }

    /// <summary>Runs as long as there is something in the queue, or it may go on by itself.</summary>
    IEnumerator Update()
    {
        while (HasItemsInQueue || state == eActiveState.Paused)
        {
            yield return null;
            // Nobody looks while a song is played, and nothing may be allocated there.
            if (state == eActiveState.PausedInGame) continue;
            foreach (var entry in downloadQueue.ToArray())
                if (entry.IsDownloading) Report(entry.VantorAssetBundle);
            if (state == eActiveState.Paused && networkMonitor.Reachability == NetworkReachability.ReachableViaLocalAreaNetwork)
            {
                Logger.LogCh(Channel, "AppAssetBundleQueue::Update - Was Paused but now on wifi so resuming");
                ResumeDownloads();
            }
            // The wait of one that failed may be over.
            if (downloadQueue.Exists(static entry => entry is { Failures: > 0, IsDownloading: false, IsWaiting: false })) DownloadNextBundle();
        }
    }

    bool EnoughStorageSpaceToStart() =>
        deviceSettings?.Developer.Debug_ForceNotEnoughSpaceToStart.Value != true && HasSpace(0, nameof(EnoughStorageSpaceToStart));

    bool EnoughStorageSpaceToDownloadBundle(VantorAssetBundle bundle) =>
        deviceSettings?.Developer.Debug_ForceNotEnoughSpaceToDownloadBundle.Value != true
        && HasSpace(bundle.SizeInBytes, nameof(EnoughStorageSpaceToDownloadBundle));

    /// <summary>A system that doesn't say holds up nothing.</summary>
    static bool HasSpace(ulong size, string check)
    {
        if (new StorageInfo(Config.GameConfig).GetAvailableDiskSpaceBytes() is not { } available) return true;
        var least = Settings!.MinStorageRequiredToDownloadBundleBytes;
        var isEnough = (ulong)available >= Math.Max(size, least);
        Logger.LogCh(Channel, $"AppAssetBundleQueue::{check} availableSpace:{available}{(isEnough ? "" : $" less than min:{least}")}");
        return isEnough;
    }
}
