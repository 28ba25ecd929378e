using Kestrine.Game.Delivery.Queue;
using Quillon.UI.Flow;

namespace Kestrine.Game.UI.Images;

/// <summary>An image whose sprite is set by the configuration, and loaded on demand.</summary>
public sealed class TamberFlowImage : FlowImage
{
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] TamberFlowImageState? states = null;
    [Authored] KestrineVantorAssetLoaderProgressElement? downloadProgressElement = null;
    /// <summary>Download priority; the highest comes first.</summary>
    [Authored] int loadPriority = AssetLoadingPriority.DEFAULT_IMAGE_LOADING_PRIORITY;

    ShownAsset<Sprite>? shown;

    /// <param name="priority">The download priority for this asset only.</param>
    public void LoadImage(VantorAsset? asset, Action<TamberFlowImage>? onLoadComplete = null, int? priority = null)
    {
        (shown ??= new(Object, assetLoader, states, sprite => Sprite = sprite, downloadProgressElement, loadPriority)).Load(
            asset, onLoadComplete is null ? null : () => onLoadComplete(this), priority);
        if (!Sprite) MarkMesh();
    }

    /// <summary>Draws nothing while there is no sprite. The base class would draw a plain rectangle.</summary>
    protected override void Populate(MeshBuilder mesh)
    {
        if (Sprite || shown is not { HasAsset: true }) base.Populate(mesh);
    }

    public void CleanupLoadedAsset()
    {
        shown?.Release();
        Sprite = null;
    }
}
