using Kestrine.Game.Delivery.Queue;

namespace Kestrine.Game.UI.Images;

/// <summary>The states of something that shows an asset.</summary>
public enum ShownAssetState { Loading, Loaded }

/// <summary>Holds one asset at a time for something that shows it. Every load answers, unless another one took its place.</summary>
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

        // What a template shows stays until its first asset is there.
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

    /// <summary>Shows nothing, and stops caring about a load under way.</summary>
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

    /// <summary>Keeps the placeholder, for an asset that is missing or isn't what was expected.</summary>
    public void Reject() => SetState(ShownAssetState.Loading);

    void SetState(ShownAssetState? state)
    {
        if (!states) return;
        states.SetStateActive((int)ShownAssetState.Loading, state == ShownAssetState.Loading);
        states.SetStateActive((int)ShownAssetState.Loaded, state == ShownAssetState.Loaded);
    }
}

/// <summary>Shows how far an image or a renderer has come with its asset.</summary>
public sealed class TamberFlowImageState : TypedFlowMultiToggle<ShownAssetState>;
