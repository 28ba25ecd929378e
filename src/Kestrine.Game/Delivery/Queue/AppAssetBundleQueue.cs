using System.Collections;
using Kestrine.Game.Delivery.Bundles;
using Kestrine.Game.Delivery.Files;

namespace Kestrine.Game.Delivery.Queue;

/// <summary>
/// Downloads bundles in the background, the most urgent first. The queue pauses while a song is played, and when the disk is nearly full.
/// </summary>
public sealed class AppAssetBundleQueue(
    TesselAssetLoader tesselAssetLoader, NetworkMonitor networkMonitor, Signal<AppAssetBundleDownloadActiveChanged> activeChanged)
{
    public enum eActiveState { Active, Paused, PausedStorageLow, PausedInGame }

    const string Channel = "SongAssets";
    const int DefaultConcurrentDownloads = 5;
    const ulong DefaultConcurrentBytes = 10_000_000;
    /// <summary>Failed downloads are retried after 2, 4, 8 seconds and so on, but after at most this many.</summary>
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
    /// <summary>Reset together with <see cref="TotalDownloadedCount"/> when the queue is finished.</summary>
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

    /// <summary>Resumes a paused queue, and retries failed downloads at once.</summary>
    public void ResumeDownloads()
    {
        foreach (var entry in downloadQueue) entry.NotBefore = 0;
        if (IsPaused) ActiveState = StateForStart;
    }

    /// <summary>
    /// Pauses the queue while a song is played. It resumes when the results are shown, since another song may follow without a return to
    /// the menus.
    /// </summary>
    public void OnPlayChanged(GameControllerStateChangedEvent change)
    {
        if (change.NewState == GameControllerState.TutorialPopups)
        {
            if (!IsPaused)
            {
                needToUnPause = true;
                ActiveState = eActiveState.PausedInGame;
            }
            networkMonitor.AllowUpdate = false;
        }
        else if (change.NewState == GameControllerState.Results) ResumeAfterPlay();
    }

    public void ResumeAfterPlay()
    {
        networkMonitor.AllowUpdate = true;
        if (!needToUnPause) return;
        needToUnPause = false;
        ResumeDownloads();
    }

    /// <summary>
    /// Clears the queue for the next session, except for running downloads and those with listeners. The free space is checked again.
    /// </summary>
    public void ResetForRestart()
    {
        foreach (var entry in downloadQueue.ToArray())
            if (!entry.IsDownloading && !queueListenersByAssetBundleId.ContainsKey(entry.VantorAssetBundle.id)) RemoveItemFromQueue(entry);
        previousSelectedSongBundle = null;
        needToUnPause = false;
        networkMonitor.AllowUpdate = true;
        ActiveState = StateForStart;
    }

    // Adding downloads

    /// <summary>Queues a bundle, or raises the priority of one that is already queued.</summary>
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

    /// <summary>Downloads the selected song's bundle first. The previously selected song's bundle gets its old priority back.</summary>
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

    /// <summary>Inserts an entry before the first waiting entry that has the same or a lower priority.</summary>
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
        TotalDownloadedCount++;
        if (TotalDownloadedCount < TotalQueuedToDownloadCount) return;
        TotalDownloadedCount = 0;
        TotalQueuedToDownloadCount = 0;
    }

    AssetBundleQueueEntry? FindEntry(VantorAssetBundle bundle)
    {
        foreach (var entry in downloadQueue)
            if (entry.VantorAssetBundle.id == bundle.id) return entry;
        return null;
    }

    // Listeners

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

    public AppAssetBundleDownloadData GetDownloadDataForAssetBundle(VantorAssetBundle? bundle)
    {
        if (bundle == null) return new(AppAssetBundleDownloadState.Unknown, null, 1);
        if (IsAssetBundleOnDevice(bundle)) return new(AppAssetBundleDownloadState.DownloadComplete, bundle, 1);
        if (FindEntry(bundle) is not { } entry) return new(AppAssetBundleDownloadState.NotDownloading, bundle, 1);
        if (entry.IsDownloading) return new(AppAssetBundleDownloadState.Downloading, bundle, GetDownloadProgress(bundle));
        return new(AppAssetBundleDownloadState.QueuedForDownload, bundle, 0);
    }

    public float GetDownloadProgress(VantorAssetBundle? bundle) =>
        bundle == null || IsAssetBundleOnDevice(bundle) ? 1
        : FindEntry(bundle) is { IsDownloading: true } ? Bundles.GetBundleDownloadProgress(bundle, true).ProgressPercent
        : 0;

    public long GetDownloadedBytesOfActiveItems() => downloadQueue.Where(static entry => entry.IsDownloading)
        .Sum(entry => (long)(GetDownloadProgress(entry.VantorAssetBundle) * entry.VantorAssetBundle.SizeInBytes));

    // Downloads

    /// <summary>Starts as many downloads as the limits allow. The first is started even if it is larger than the limit.</summary>
    void DownloadNextBundle()
    {
        foreach (var gone in downloadQueue.Where(entry => !entry.IsDownloading && !Bundles.Knows(entry.VantorAssetBundle)).ToArray())
        {
            // The bundle is no longer in the catalogue.
            RemoveItemFromQueue(gone);
            Report(gone.VantorAssetBundle);
        }

        if (IsPaused) return;
        var index = 0;
        ulong bytes = 0;
        foreach (var entry in downloadQueue.ToArray())
        {
            // A bundle that is already open completes at once, which calls this method again from within the loop. That call may pause the
            // queue, or start or remove later entries.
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

    /// <summary>
    /// Reports progress in every frame, and retries downloads, while anything is queued or the queue may resume by itself.
    /// </summary>
    IEnumerator Update()
    {
        while (HasItemsInQueue || state == eActiveState.Paused)
        {
            yield return null;
            // Progress isn't reported while a song is played: it isn't visible then, and nothing may be allocated.
            if (state == eActiveState.PausedInGame) continue;

            foreach (var entry in downloadQueue.ToArray())
                if (entry.IsDownloading) Report(entry.VantorAssetBundle);

            if (state == eActiveState.Paused && networkMonitor.Reachability == NetworkReachability.ReachableViaLocalAreaNetwork)
            {
                Logger.LogCh(Channel, "AppAssetBundleQueue::Update - Was Paused but now on wifi so resuming");
                ResumeDownloads();
            }

            // A failed download may be due for another attempt.
            if (downloadQueue.Exists(static entry => entry is { Failures: > 0, IsDownloading: false, IsWaiting: false }))
                DownloadNextBundle();
        }
    }

    bool EnoughStorageSpaceToStart() =>
        deviceSettings?.Developer.Debug_ForceNotEnoughSpaceToStart.Value != true && HasSpace(0, nameof(EnoughStorageSpaceToStart));

    bool EnoughStorageSpaceToDownloadBundle(VantorAssetBundle bundle) =>
        deviceSettings?.Developer.Debug_ForceNotEnoughSpaceToDownloadBundle.Value != true
        && HasSpace(bundle.SizeInBytes, nameof(EnoughStorageSpaceToDownloadBundle));

    /// <summary>Returns whether there is enough disk space. Also true if the system doesn't tell how much is free.</summary>
    static bool HasSpace(ulong size, string check)
    {
        if (new StorageInfo(Config.GameConfig).GetAvailableDiskSpaceBytes() is not { } available) return true;
        var least = Settings!.MinStorageRequiredToDownloadBundleBytes;
        var isEnough = (ulong)available >= Math.Max(size, least);
        Logger.LogCh(Channel, $"AppAssetBundleQueue::{check} availableSpace:{available}{(isEnough ? "" : $" less than min:{least}")}");
        return isEnough;
    }
}
