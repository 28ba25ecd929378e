using System.Collections;

namespace Kestrine.Game.Delivery.Bundles;

/// <summary>
/// Opens a bundle with its dependencies. Bundles that are already open stay open until all others have been loaded, or have failed.
/// </summary>
sealed class AssetBundleAndDependenciesDownloader(AssetBundleManager manager, VantorAssetBundle bundle)
{
    readonly List<OpenAssetBundle> held = [];
    readonly List<string> errors = [];
    int awaited;

    public VantorAssetBundle VantorAssetBundle => bundle;
    /// <summary>The bundles that weren't open when this load began.</summary>
    public List<VantorAssetBundle> Missing { get; } = [];

    public IEnumerator DownloadBundleAndAllDependencies(Action<AssetBundleLoadResult> onAllBundleDownloadComplete)
    {
        foreach (var (one, isOpen) in manager.GetLoadedDependencies(bundle))
            if (isOpen) Hold(manager.GetOpenBundleData(one.id)!);
            else Missing.Add(one);

        awaited = Missing.Count;
        foreach (var one in Missing.ToArray()) manager.DownloadSingleAssetBundle(one, OnBundleDependencyComplete);
        // Waits for all callbacks, even after an error. If a failed load released its bundles earlier, one of them could be closed before
        // another load has taken its reference.
        while (awaited > 0) yield return null;

        // A patch may have closed a bundle while others were still being downloaded.
        if (held.Exists(open => manager.GetOpenBundleData(open.VantorAssetBundle.id) != open))
            errors.Add($"Bundle {bundle.id} or one that it needs was closed while it was being loaded.");
        foreach (var open in held)
        {
            open.CurrentLoadingBundles.Remove(bundle.id);
            if (errors.Count > 0) open.RefCount--;
        }

        onAllBundleDownloadComplete(GetSummarisedResult());
    }

    void OnBundleDependencyComplete(AssetBundleLoadResult result)
    {
        awaited--;
        if (result.IsError) errors.Add(result.Error);
        else Hold(manager.GetOpenBundleData(result.BundleName)!);
    }

    void Hold(OpenAssetBundle open)
    {
        open.RefCount++;
        open.CurrentLoadingBundles.Add(bundle.id);
        held.Add(open);
    }

    AssetBundleLoadResult GetSummarisedResult() => errors.Count > 0
        ? new(bundle, null, string.Join(Environment.NewLine, errors)) : new(bundle, manager.GetOpenAssetBundle(bundle.id));
}
