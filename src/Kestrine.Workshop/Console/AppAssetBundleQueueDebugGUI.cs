/*
 * Shows the state of the download queue as text that is rebuilt on each draw. Show gives the
 * console's focus to Draw, which resolves the queue from the app's container and prints the lines
 * that Describe yields, until Close gives the focus back.
 */
using Kestrine.Game.Delivery.Queue;
using Quillon.UI.Console;

namespace Kestrine.Workshop.Console;

/// <summary>Lists the running and the queued downloads, in the console's window.</summary>
public static class AppAssetBundleQueueDebugGUI
{
    /// <summary>
    /// Kept between draws, because BeginScroll reads and updates it by reference.
    /// </summary>
    static double scrollPosition;

    public static void Show()
    {
        scrollPosition = 0;
        ZephConsole.instance!.Focus(Draw);
    }

    static void Draw(ImmediateGui gui)
    {
        if (gui.Button("Close", Color.White)) ZephConsole.instance!.Defocus();
        gui.BeginScroll(ref scrollPosition);
        foreach (var line in Describe(AppContext.Instance.Container.Resolve<AppAssetBundleQueue>()!)) gui.Label(line, Color.White);
        gui.EndScroll();
    }

    /// <summary>
    /// Runs lazily, so the queue must not change while the lines are being read.
    /// </summary>
    public static IEnumerable<string> Describe(AppAssetBundleQueue queue)
    {
        if (!queue.HasItemsInQueue)
        {
            yield return "No download in queue.";
            yield break;
        }

        yield return $"{queue.DownloadQueue.Count} downloads in queue.";
        if (queue.ActiveState == AppAssetBundleQueue.eActiveState.PausedStorageLow) yield return "DOWNLOADS PAUSED (LOW STORAGE).";
        else if (queue.ActiveState == AppAssetBundleQueue.eActiveState.Paused) yield return "DOWNLOADS PAUSED.";

        foreach (var (index, entry) in queue.DownloadQueue.Index())
        {
            var bundle = entry.VantorAssetBundle;
            // Progress is a fraction: 0.256 is shown as 25.6%.
            var state = entry.IsDownloading
                ? $"Downloading {bundle.id}: {queue.GetDownloadProgress(bundle) * 100:0.##}%" : $"Queued {bundle.id}";
            yield return $"{index + 1}. {state}  priority: {entry.Priority}";
        }
    }
}
