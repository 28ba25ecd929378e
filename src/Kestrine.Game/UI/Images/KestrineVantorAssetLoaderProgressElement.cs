namespace Kestrine.Game.UI.Images;

/// <summary>Shows the progress of a load that another element has started.</summary>
public sealed class KestrineVantorAssetLoaderProgressElement : UIElement, iVantorAssetLoadProgressListener
{
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] Image? downloadProgress = null;
    [Authored] VantorAssetDownloadProgressElementState? state = null;

    VantorAsset? vantorAsset;
    Action? stopFollowing;

    public void Setup<T>(VantorAsset? asset) where T : Asset
    {
        if (asset == vantorAsset) return;
        Clear();
        if (asset == null) return;
        vantorAsset = asset;
        stopFollowing = () => assetLoader.StopCaringAboutVantorAssetDownload<T>(asset, this);
        assetLoader.RequestUpdatesForAssetLoad<T>(asset, this, notifyImmediately: true);
    }

    public void AssetBundleLoadUpdate(VantorAssetLoadState loadState, VantorAssetLoadProgressData data)
    {
        if (downloadProgress) downloadProgress.FillAmount = data.Progress;
        if (!state) return;
        state[VantorAssetDownloadProgressElementState.State.Downloading] = loadState == VantorAssetLoadState.Downloading;
        state[VantorAssetDownloadProgressElementState.State.DownloadQueued] = loadState == VantorAssetLoadState.InDownloadQueue;
        state[VantorAssetDownloadProgressElementState.State.Downloaded] = loadState == VantorAssetLoadState.ObjectLoaded;
        state[VantorAssetDownloadProgressElementState.State.LoadingObject] = loadState == VantorAssetLoadState.LoadingObject;
    }

    /// <summary>Shows the progress of a load that a developer has slowed down.</summary>
    public void DebugHandleDelayedVantorAssetLoadUpdate(VantorAsset asset, float progress)
    {
        if (asset == vantorAsset) AssetBundleLoadUpdate(VantorAssetLoadState.Downloading, new(asset, null, progress));
    }

    public void Hide()
    {
        if (state)
        {
            state[VantorAssetDownloadProgressElementState.State.Downloading] = false;
            state[VantorAssetDownloadProgressElementState.State.DownloadQueued] = false;
            state[VantorAssetDownloadProgressElementState.State.Downloaded] = false;
            state[VantorAssetDownloadProgressElementState.State.LoadingObject] = false;
        }
        Clear();
    }

    public void Clear()
    {
        stopFollowing?.Invoke();
        vantorAsset = null;
        stopFollowing = null;
    }

    protected override void OnDestroyed() => Clear();
}

public sealed class VantorAssetDownloadProgressElementState : TypedFlowMultiToggle<VantorAssetDownloadProgressElementState.State>
{
    public enum State { Downloading, DownloadQueued, LoadingObject, Downloaded }
}
