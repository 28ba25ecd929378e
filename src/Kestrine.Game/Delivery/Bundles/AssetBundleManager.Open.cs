using System.Collections;

namespace Kestrine.Game.Delivery.Bundles;

public sealed partial class AssetBundleManager
{
    public readonly record struct AssetBundleLoadedData(VantorAssetBundle VantorAssetBundle, bool IsOpen);

    const string BUNDLELOADERROR_LOADASSET = "Error loading asset {0} from bundle {1}",
        BUNDLELOADERROR_NOTSTREAMEDSCENEBUNDLE = "Bundle not streamed scene bundle.";

    readonly Dictionary<string, OpenAssetBundle> openBundles = [];
    readonly List<AssetBundleAndDependenciesDownloader> loads = [];
    readonly List<iAssetBundleCloseListener> assetBundleCloseListeners = [];

    public IReadOnlyCollection<OpenAssetBundle> OpenBundles => openBundles.Values;
    public bool IsBundleOpen(VantorAssetBundle? bundle) => bundle != null && IsBundleOpen(bundle.id);
    public bool IsBundleOpen(string bundleId) => openBundles.ContainsKey(bundleId);
    public AssetBundle? GetOpenAssetBundle(string bundleId) => GetOpenBundleData(bundleId)?.AssetBundle;
    public OpenAssetBundle? GetOpenBundleData(string bundleId) => openBundles.GetValueOrDefault(bundleId);

    /// <summary>Returns the bundle and its dependencies, and whether each is open.</summary>
    public List<AssetBundleLoadedData> GetLoadedDependencies(VantorAssetBundle bundle) =>
        WithDependencies(bundle, true).ConvertAll(one => new AssetBundleLoadedData(one, IsBundleOpen(one)));

    /// <summary>Registers a loaded bundle as open. It has no references yet.</summary>
    public void AddDownloadedAssetBundle(AssetBundleLoadResult result)
    {
        if (result.AssetBundle is not { } bundle || IsBundleOpen(result.BundleName)) return;
        openBundles.Add(result.BundleName, new(result.VantorAssetBundle, bundle));
        Assets.Add(bundle);
    }

    // Loads

    /// <summary>
    /// Opens a bundle with its dependencies. After a success, the caller holds a reference to each, and has to release them with
    /// <see cref="DecreaseRefCount"/>.
    /// </summary>
    public void LoadAssetBundleAndDependencies(VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete = null) =>
        Routine.Start(LoadAssetBundleAndDependenciesCoroutine(bundle, onComplete));

    public IEnumerator LoadAssetBundleAndDependenciesCoroutine(VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete)
    {
        AssetBundleAndDependenciesDownloader load = new(this, bundle);
        loads.Add(load);
        return load.DownloadBundleAndAllDependencies(result =>
        {
            loads.Remove(load);
            // After an error, nothing else would close the bundles that were opened.
            if (result.IsError) TidyOpenBundles();
            onComplete?.Invoke(result);
        });
    }

    /// <summary>
    /// Loads an asset from its bundle. After a success, the caller holds a reference to the bundle, and has to pass it on to the object
    /// that uses the asset, with <see cref="AddAssetBundleReference"/>.
    /// </summary>
    public void LoadAsset<T>(VantorAsset asset, Action<LoadFromAssetBundleResult<T>> resultCallback) where T : Asset
    {
        WarnIfDisabled("assets");
        var bundle = asset.bundle!;
        LoadAssetBundleAndDependencies(bundle, result =>
        {
            if (result.IsError)
            {
                resultCallback(new(null, null, result.Error));
                return;
            }

            Assets.LoadAsync<T>(asset.id, loaded =>
            {
                if (loaded)
                {
                    resultCallback(new(result.AssetBundle, loaded));
                    return;
                }

                GiveBack(bundle);
                resultCallback(new(null, null, string.Format(null, BUNDLELOADERROR_LOADASSET, asset.name, bundle.id)));
            });
        });
    }

    public IEnumerator LoadAssetCoroutine<T>(VantorAsset asset, Action<LoadFromAssetBundleResult<T>> resultCallback) where T : Asset
    {
        LoadFromAssetBundleResult<T>? result = null;
        LoadAsset<T>(asset, loaded => result = loaded);
        while (result == null) yield return null;
        resultCallback(result.Value);
    }

    /// <summary>Loads a scene from its bundle. After a success the caller holds a reference to the bundle, as for an asset.</summary>
    public void LoadScene(VantorAsset asset, bool additive, Action<LoadFromAssetBundleResult<Scene>> resultCallback) =>
        Routine.Start(LoadSceneCoroutine(asset, additive, resultCallback));

    public IEnumerator LoadSceneCoroutine(VantorAsset asset, bool additive, Action<LoadFromAssetBundleResult<Scene>> resultCallback)
    {
        WarnIfDisabled("scenes");
        var bundle = asset.bundle!;
        AssetBundleLoadResult opened = default;
        yield return LoadAssetBundleAndDependenciesCoroutine(bundle, result => opened = result);
        if (opened.IsError)
        {
            resultCallback(new(null, null, opened.Error));
            yield break;
        }

        var name = asset.GetSceneName();
        if (!opened.AssetBundle!.Has($"templates/scenes/{name}.xml"))
        {
            GiveBack(bundle);
            resultCallback(new(opened.AssetBundle, null, BUNDLELOADERROR_NOTSTREAMEDSCENEBUNDLE));
            yield break;
        }

        var load = Scenes.Load(name, additive);
        yield return load;
        if (load.Scene == null) GiveBack(bundle);
        resultCallback(new(opened.AssetBundle, load.Scene,
            load.Scene == null ? string.Format(null, BUNDLELOADERROR_LOADASSET, asset.name, bundle.id) : ""));
    }

    /// <summary>
    /// Logs a warning if bundles are disabled. Assets are then loaded from the shipped files, and references aren't counted.
    /// </summary>
    static void WarnIfDisabled(string things)
    {
        if (!AreAssetBundlesEnabled)
            Logger.WarnCh(AssetBundleUtils.LOG_CHANNEL, $"Shouldn't be using this function - load {things} from TesselAssetLoader");
    }

    void GiveBack(VantorAssetBundle bundle)
    {
        DecreaseRefCount(bundle, true);
        TidyOpenBundles();
    }

    /// <summary>Downloads a bundle without keeping it open.</summary>
    public void PreloadAssetBundle(
        VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete = null, bool preloadAllDependencies = true) =>
        Routine.Start(PreloadAssetBundleCoroutine(bundle, onComplete, preloadAllDependencies));

    public IEnumerator PreloadAssetBundleCoroutine(
        VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete, bool preloadAllDependencies)
    {
        AssetBundleLoadResult result = new(bundle, null);
        if (AreAssetBundlesEnabled)
        {
            if (preloadAllDependencies) yield return LoadAssetBundleAndDependenciesCoroutine(bundle, loaded => result = loaded);
            else yield return DownloadSingleAssetBundleAndWaitForCompleteCoroutine(bundle, loaded => result = loaded);
        }
        onComplete?.Invoke(result);
        if (result.AssetBundle == null) yield break;
        if (preloadAllDependencies) DecreaseRefCount(bundle, true);
        TidyOpenBundles();
    }

    /// <summary>Opens a bundle, and keeps it open until <see cref="UnlockAssetBundle"/> even if it isn't used.</summary>
    public void LoadAndLockAssetBundle(
        VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete = null, bool preloadAllDependencies = true) =>
        Routine.Start(LoadAndLockAssetBundleCoroutine(bundle, onComplete, preloadAllDependencies));

    public IEnumerator LoadAndLockAssetBundleCoroutine(
        VantorAssetBundle bundle, Action<AssetBundleLoadResult>? onComplete, bool preloadAllDependencies) =>
        PreloadAssetBundleCoroutine(bundle, result =>
        {
            if (!result.IsError) AddAssetBundleLock(bundle, preloadAllDependencies);
            onComplete?.Invoke(result);
        }, preloadAllDependencies);

    /// <summary>Removes a lock. A bundle that isn't used stays open until the next <see cref="TidyOpenBundles"/>.</summary>
    public void UnlockAssetBundle(VantorAssetBundle bundle, bool unloadAllDependencies = true) =>
        RemoveAssetBundleLock(bundle, unloadAllDependencies);

    // Locks and references

    public void AddAssetBundleLock(VantorAssetBundle bundle, bool addToDependencies)
    {
        foreach (var open in CountedOf(bundle, addToDependencies)) open.LockCount++;
    }

    public void RemoveAssetBundleLock(VantorAssetBundle bundle, bool removeFromDependencies)
    {
        foreach (var open in CountedOf(bundle, removeFromDependencies)) open.LockCount = Math.Max(0, open.LockCount - 1);
    }

    public void IncreaseRefCount(VantorAssetBundle bundle, bool includeDependencies)
    {
        foreach (var open in CountedOf(bundle, includeDependencies)) open.RefCount++;
    }

    public void DecreaseRefCount(VantorAssetBundle bundle, bool includeDependencies)
    {
        foreach (var open in CountedOf(bundle, includeDependencies)) open.RefCount = Math.Max(0, open.RefCount - 1);
    }

    /// <summary>Returns the open bundles whose references are counted: none while bundles are disabled.</summary>
    IEnumerable<OpenAssetBundle> CountedOf(VantorAssetBundle bundle, bool includeDependencies) =>
        AreAssetBundlesEnabled ? OpenOf(bundle, includeDependencies) : [];

    IEnumerable<OpenAssetBundle> OpenOf(VantorAssetBundle bundle, bool includeDependencies)
    {
        foreach (var one in WithDependencies(bundle, includeDependencies))
            if (openBundles.TryGetValue(one.id, out var open)) yield return open;
    }

    /// <summary>Registers an object as a user of its asset's bundle, which stays open until the user is removed.</summary>
    public void AddAssetBundleReference(IAssetBundleUser user)
    {
        if (AreAssetBundlesEnabled && user.VantorAsset?.bundle is { } bundle) AddAssetBundleReference(bundle, user);
    }

    /// <summary>Registers an object as a user of a further bundle, besides the one that contains its asset.</summary>
    public void AddAssetBundleReference(VantorAssetBundle bundle, IAssetBundleUser user)
    {
        foreach (var open in OpenOf(bundle, true)) open.References.Add(user);
    }

    /// <summary>
    /// Releases all references of this user. A bundle that was closed and reopened meanwhile has no reference from this user any more.
    /// </summary>
    public void RemoveAssetBundleReference(IAssetBundleUser user)
    {
        foreach (var open in openBundles.Values.ToArray()) RemoveReference(open, user);
        TidyOpenBundles();
    }

    /// <summary>
    /// Releases the user's references to this bundle and its dependencies. The bundles stay open until <see cref="TidyOpenBundles"/>.
    /// </summary>
    public void RemoveAssetBundleReference(VantorAssetBundle bundle, IAssetBundleUser user)
    {
        foreach (var open in OpenOf(bundle, true)) RemoveReference(open, user);
    }

    void RemoveReference(OpenAssetBundle open, IAssetBundleUser user)
    {
        if (!open.References.Remove(user)) return;
        open.RefCount = Math.Max(0, open.RefCount - 1);
        if (!open.CanCloseBundle) return;
        for (var i = assetBundleCloseListeners.Count - 1; i >= 0; i--) assetBundleCloseListeners[i].AssetBundleCanClose(open);
    }

    // Closing

    public void AddAssetBundleCloseListener(iAssetBundleCloseListener listener) => assetBundleCloseListeners.Add(listener);
    public void RemoveAssetBundleCloseListener(iAssetBundleCloseListener listener) => assetBundleCloseListeners.Remove(listener);

    /// <summary>Closes the bundles that have neither references nor locks.</summary>
    public void TidyOpenBundles()
    {
        foreach (var open in openBundles.Values.Where(static open => open.CanCloseBundle).ToArray()) Close(open);
    }

    public void UnloadAllAssetBundles()
    {
        foreach (var open in openBundles.Values.ToArray()) Close(open);
    }

    void Close(OpenAssetBundle open)
    {
        for (var i = assetBundleCloseListeners.Count - 1; i >= 0; i--) assetBundleCloseListeners[i].AssetBundleWillClose(open);
        openBundles.Remove(open.VantorAssetBundle.id);
        Assets.Remove(open.AssetBundle);
        open.AssetBundle.Dispose();
    }
}
