using System.Collections;

namespace Kestrine.Game.Delivery.Bundles;

/// <summary>Opens a bundle with its dependencies, and keeps each open until it is known whether all could be loaded.</summary>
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
        // Continues only after the callbacks, so that all loads that wait for the same download take their references before one is
        // released.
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
