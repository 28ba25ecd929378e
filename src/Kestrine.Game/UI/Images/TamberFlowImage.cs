using Kestrine.Game.Delivery.Queue;
using Quillon.UI.Flow;

namespace Kestrine.Game.UI.Images;

/// <summary>An image whose sprite is named by configuration and loaded when it is wanted.</summary>
public sealed class TamberFlowImage : FlowImage
{
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] TamberFlowImageState? states = null;
    [Authored] KestrineVantorAssetLoaderProgressElement? downloadProgressElement = null;
    /// <summary>Download priority; the highest comes first.</summary>
    [Authored] int loadPriority = AssetLoadingPriority.DEFAULT_IMAGE_LOADING_PRIORITY;

    ShownAsset<Sprite>? shown;

    /// <param name="priority">For this asset only.</param>
    public void LoadImage(VantorAsset? asset, Action<TamberFlowImage>? onLoadComplete = null, int? priority = null)
    {
        (shown ??= new(Object, assetLoader, states, sprite => Sprite = sprite, downloadProgressElement, loadPriority)).Load(
            asset, onLoadComplete is null ? null : () => onLoadComplete(this), priority);
        if (!Sprite) MarkMesh();
    }

    /// <summary>Draws nothing while the sprite is loading, or if it is missing, rather than a plain rectangle.</summary>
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
