using Kestrine.Game.Delivery.Queue;

namespace Kestrine.Game.UI.Images;

/// <summary>The states of an element that shows an asset.</summary>
public enum ShownAssetState { Loading, Loaded }

/// <summary>Loads one asset at a time for an element that shows it. Each load calls back, unless another one has replaced it.</summary>
/// <param name="owner">The asset is released when this object is destroyed.</param>
/// <param name="priority">Download priority for loads that don't set their own.</param>
public sealed class ShownAsset<T>(
    SceneObject owner, VantorAssetAssetLoader assetLoader, FlowMultiToggle? states, Action<T?> show,
    KestrineVantorAssetLoaderProgressElement? progress = null, int priority = AssetLoadingPriority.DEFAULT_IMAGE_LOADING_PRIORITY)
    : iVantorAssetLoadProgressListener where T : Asset
{
    VantorAsset? shown;
    bool isLoading;
    Action? onLoadComplete;

    /// <summary>Whether an asset was requested, loaded or not.</summary>
    public bool HasAsset => shown is not null;

    public void Load(VantorAsset? asset, Action? onLoadComplete = null, int? ownPriority = null)
    {
        if (asset is not null && asset.id == shown?.id)
        {
            if (isLoading) this.onLoadComplete += onLoadComplete;
            else onLoadComplete?.Invoke();
            return;
        }

        // The template's own content stays visible until the first asset is loaded.
        if (shown is not null || asset is null) Release();
        this.onLoadComplete = onLoadComplete;
        isLoading = asset is not null;
        SetState(asset is null ? null : ShownAssetState.Loading);

        if (asset is null)
            onLoadComplete?.Invoke();
        else
        {
            // The object's own event is used, since components that were never active aren't told of their destruction. The loader outlives
            // the session, and would keep all of them in memory.
            owner.Destroyed += Release;
            assetLoader.LoadVantorAsset<T>(shown = asset, this, GetPriority(ownPriority));
            if (progress && isLoading) progress.Setup<T>(asset);
        }
    }

    /// <summary>Returns the first priority that isn't -1: the load's own, the template's, or the default for images.</summary>
    int GetPriority(int? own) =>
        own is { } wanted and not -1 ? wanted
        : priority != -1 ? priority
        : AssetLoadingPriority.DEFAULT_IMAGE_LOADING_PRIORITY;

    /// <summary>Removes the asset from the element, and cancels a load that is still running.</summary>
    public void Release()
    {
        owner.Destroyed -= Release;
        assetLoader.StopCaringAboutVantorAssetDownload<T>(shown, this);
        if (progress && shown is not null) progress.Hide();
        shown = null;
        show(null);
    }

    void Release(SceneObject _) => Release();

    void iVantorAssetLoadProgressListener.AssetBundleLoadUpdate(VantorAssetLoadState state, VantorAssetLoadProgressData data)
    {
        if (state is not (VantorAssetLoadState.ObjectLoaded or VantorAssetLoadState.Unknown)) return;
        isLoading = false;
        SetState(state == VantorAssetLoadState.ObjectLoaded ? ShownAssetState.Loaded : null);
        show(data.LoadedObject as T);
        onLoadComplete?.Invoke();
    }

    /// <summary>Shows the placeholder of the loading state again, for an asset that is missing or isn't what was expected.</summary>
    public void Reject() => SetState(ShownAssetState.Loading);

    void SetState(ShownAssetState? state)
    {
        if (!states) return;
        states.SetStateActive((int)ShownAssetState.Loading, state == ShownAssetState.Loading);
        states.SetStateActive((int)ShownAssetState.Loaded, state == ShownAssetState.Loaded);
    }
}

/// <summary>The loading states of an image or a renderer.</summary>
public sealed class TamberFlowImageState : TypedFlowMultiToggle<ShownAssetState>;
