/*
 * Polls the download queue on every update and passes its done and total counts to a text, a fill
 * image and a toggle, but only when the pair has changed.
 */
using Kestrine.Game.Delivery.Queue;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows how many of all downloads are complete.</summary>
public sealed class TotalDownloadProgressElement : UIElement
{
    [Inject(Optional = true)] readonly AppAssetBundleQueue? queue = null;

    [Authored] TamberText progressTxt = null!;
    [Authored] FlowMultiToggle state = null!;
    [Authored] Image fillImage = null!;

    (int Done, int Total)? shown;

    protected override void OnCreated() => state.Setup();

    protected override void OnUpdate()
    {
        var done = queue?.TotalDownloadedCount ?? 0;
        var total = queue?.TotalQueuedToDownloadCount ?? 0;
        // Null before the first update, so even 0 of 0 counts as a change and sets the toggle
        // once.
        if (shown == (done, total)) return;
        shown = (done, total);
        state["HasItems"] = total > 0;
        // The last text stays while the element disappears.
        if (total == 0) return;
        progressTxt.SetLoc(TamberLang.GetTranslator("bundle-progress").Bind("amount", done).Bind("total", total));
        // The cast comes before the division: 3 of 4 gives 0.75, where whole numbers would give 0.
        fillImage.FillAmount = (float)done / total;
    }
}
