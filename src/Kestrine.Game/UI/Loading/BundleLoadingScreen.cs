/*
 * Shows download progress as a count and a bar. Initialise only stores the total, which the next
 * SetProgress call uses for both.
 */
namespace Kestrine.Game.UI.Loading;

/// <summary>Shows how many of the required bundles have been downloaded.</summary>
public sealed class BundleLoadingScreen : BaseDialog
{
    [Authored] TamberText progressText = null!;
    [Authored] Image progressFill = null!;
    [Authored] SceneObject? loadingCompleteObj = null;

    int totalNumBundles;

    protected override void OnCreated()
    {
        SetProgress(0);
        GameObjectUtils.SetActiveIfExists(loadingCompleteObj, false);
    }

    public void Initialise(int numBundles) => totalNumBundles = numBundles;

    public void SetProgress(int numDownloadedBundles)
    {
        progressText.SetLocalisedText($"{numDownloadedBundles}/{totalNumBundles}");
        // The cast keeps the fraction, so 3 of 4 bundles give 0.75, not 0. A total of zero gives
        // an empty bar.
        progressFill.FillAmount = totalNumBundles == 0 ? 0 : (float)numDownloadedBundles / totalNumBundles;
    }

    public void SetComplete() => GameObjectUtils.SetActiveIfExists(loadingCompleteObj, true);
}
