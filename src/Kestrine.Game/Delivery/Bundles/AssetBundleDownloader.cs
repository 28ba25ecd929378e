/*
 * Turns one bundle's location into an open archive, from a local file, the cached copy or a
 * download with retries. The manager creates the object, adds callbacks and calls StartDownloading
 * when its queue allows, which runs Fetch as a routine. Fetch calls Download only if the cache
 * yields no usable bundle; Download writes to the cache through Get, and Fetch then opens the
 * stored file. The result goes to the manager first, then to the callbacks.
 */
using System.Collections;
using Kestrine.Online;

namespace Kestrine.Game.Delivery.Bundles;

/// <summary>Opens one bundle, after a download if necessary, and calls each waiting callback once.</summary>
sealed class AssetBundleDownloader
{
    const string BUNDLELOADERROR_LOAD = "Error loading bundle {0} from {1}:\n{2}";
    /// <summary>Share of the progress bar for the delay that simulates a slow connection.</summary>
    const float ShareOfDelay = 0.7f;
    /// <summary>Size limit in bytes for bundles whose size isn't known.</summary>
    const long LongestDownload = 1L << 30;
    static readonly TimeSpan LongestTime = TimeSpan.FromHours(1);

    readonly AssetBundleManager manager;
    readonly CancellationTokenSource cancellation = new();
    Action<AssetBundleLoadResult>? onAssetBundleDownload;
    Routine? fetching;
    volatile float downloadProgress;

    public AssetBundleDownloader(AssetBundleManager manager, VantorAssetBundle bundle)
    {
        this.manager = manager;
        Bundle = bundle;
        Location = manager.GetAssetBundleLocation(bundle);
        // Decided once, so a download still counts as remote after its file has reached the cache.
        IsRemoteDownload = !manager.HasAssetBundleBeenDownloaded(bundle, false);
    }

    public VantorAssetBundle Bundle { get; }
    /// <summary>The bundle's path or URL.</summary>
    public string Location { get; }
    public bool IsDownloading { get; private set; }
    public bool IsRemoteDownload { get; }
    public bool IsRemoteDownloadAndCached => IsRemoteDownload && BundleCache.Has(Bundle);
    /// <summary>From 0 to 1.</summary>
    public float DownloadProgress => downloadProgress;
    /// <summary>
    /// Follows the progress bar, so a simulated delay counts as bytes too: progress 0.5 of 1000
    /// bytes gives 500. An unknown size of 0 gives 0.
    /// </summary>
    public ulong DownloadedBytes => (ulong)((double)DownloadProgress * Bundle.SizeInBytes);

    public void WaitForBundleDownload(Action<AssetBundleLoadResult>? onComplete) => onAssetBundleDownload += onComplete;

    public void StartDownloading()
    {
        // Stays true from here on, since the manager uses it to tell started entries from waiting
        // ones.
        IsDownloading = true;
        fetching = Routine.Start(Fetch());
    }

    /// <summary>Stops the download, and answers the waiting callbacks with an error. The caller removes it from the queue.</summary>
    public void Cancel()
    {
        // Must precede Stop, because the finally block in Fetch checks the token to decide whether
        // to close a late bundle.
        cancellation.Cancel();
        fetching?.Stop();
        Answer(new(Bundle, null, "Cancelled"));
    }

    void Answer(AssetBundleLoadResult result)
    {
        // The list is cleared before the call, so a second answer finds no callbacks to repeat.
        var waiting = onAssetBundleDownload;
        onAssetBundleDownload = null;
        waiting?.Invoke(result);
    }

    IEnumerator Fetch()
    {
        List<string> errors = [];
        // Set to null at the end of the try block, so that a bundle which is handed on isn't
        // closed by the finally block.
        Task<AssetBundle?>? opening = null;
        AssetBundle? opened = null;

        try
        {
            if (!Location.Contains("://"))
            {
                opening = Open(Location);
                yield return opening;
                opened = opening.Result;
            }
            else
            {
                if (BundleCache.Has(Bundle))
                {
                    opening = Open(BundleCache.PathOf(Bundle));
                    yield return opening;
                    opened = opening.Result;
                    // A damaged file is removed, otherwise it would be opened again each time.
                    if (opened == null) BundleCache.Remove(Bundle);
                }

                if (opened == null)
                {
                    yield return Download(errors);
                    if (BundleCache.Has(Bundle))
                    {
                        opening = Open(BundleCache.PathOf(Bundle));
                        yield return opening;
                        opened = opening.Result;
                    }
                }
            }

            opening = null;
        }
        finally
        {
            // If the download was cancelled while the bundle was being opened, nothing else would close the bundle.
            if (cancellation.IsCancellationRequested) opening?.ContinueWith(static late => late.Result?.Dispose(), TaskScheduler.Default);
        }

        var result = new AssetBundleLoadResult(Bundle, opened, opened != null ? ""
            : string.Format(null, BUNDLELOADERROR_LOAD, Bundle.id, Location, string.Join(Environment.NewLine, errors)));
        // Registers the bundle as open and frees the queue slot before the callbacks run, as they
        // look the bundle up in the manager.
        manager.SingleAssetBundleDownloaded(this, result);
        Answer(result);
    }

    Task<AssetBundle?> Open(string path)
    {
        var crc = Bundle.CRC;
        return Background.Run(() => AssetBundle.Open(path, crc));
    }

    /// <summary>Downloads the bundle to the cache. Ends when that has succeeded, or failed too often.</summary>
    IEnumerator Download(List<string> errors)
    {
        if (manager.AssetsConfigHandle.Data.config is null)
            Logger.WarnCh(AssetBundleUtils.LOG_CHANNEL, "assetBundleManager.AssetsConfigHandle.Data.config is null");
        while (manager.Debug_DownloadsPaused) yield return null;

        // The count is checked after an attempt, so even a setting of 0 tries once. A setting of 3
        // gives up to three attempts with two pauses.
        for (var attemptsLeft = manager.Settings.BundleDownloadAttempts;;)
        {
            var share = 0f;
            if (AssetBundleManager.GetLoadingOverrides() is { ExtraTimeDelay: var delay })
            {
                share = ShareOfDelay;
                for (var start = Time.Unscaled; Time.Unscaled - start < delay;)
                {
                    // Halfway through the delay this shows 0.35. The download then fills the rest:
                    // with half the bytes, 0.7 + 0.3 * 0.5 = 0.85.
                    Arrive(share * (float)((Time.Unscaled - start) / delay));
                    yield return null;
                }
            }

            var attempt = Background.Track(BundleCache.Store(Bundle, file => Get(file, share)));
            yield return attempt;
            // An empty text means success, as in Get; otherwise it is the error message.
            if (attempt.Result.Length == 0)
            {
                BundleCache.RemoveOldVersions(Bundle);
                yield break;
            }

            Arrive(0);
            errors.Add(attempt.Result);
            attemptsLeft--;
            if (attemptsLeft < 1) yield break;
            yield return new WaitSeconds(manager.Settings.TimeBetweenDownloadAttempts);
        }
    }

    async Task<string> Get(Stream file, float share)
    {
        var size = Bundle.SizeInBytes;
        try
        {
            // A known size is also the download limit. With size 0 the divisor becomes 1, and
            // Arrive caps the resulting large value at 1.
            var answer = await Web.Get(
                Location, LongestTime, size > 0 ? (long)size : LongestDownload, file,
                (count, _) => Arrive(share + (1 - share) * count / Math.Max(1, size)), token: cancellation.Token);
            if (answer.IsOk) return "";
            return answer.Error.Length > 0 ? answer.Error : $"The server answered {answer.Status}";
        }
        catch (OperationCanceledException)
        {
            return "Cancelled";
        }
    }

    void Arrive(float progress) => downloadProgress = Math.Min(progress, 1);
}
