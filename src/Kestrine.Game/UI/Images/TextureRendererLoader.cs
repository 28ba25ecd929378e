using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Renderers;

namespace Kestrine.Game.UI.Images;

/// <summary>Loads a texture that the configuration refers to, and shows it on an object in the scene.</summary>
public sealed class TextureRendererLoader : Component
{
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] TextureRenderer renderer = null!;
    [Authored] TamberFlowImageState? states = null;
    [Authored] KestrineVantorAssetLoaderProgressElement? downloadProgressElement = null;
    /// <summary>Download priority; the highest comes first.</summary>
    [Authored] int loadPriority = AssetLoadingPriority.DEFAULT_IMAGE_LOADING_PRIORITY;

    ShownAsset<Texture>? shown;
    int? shaderParam;
    /// <summary>Removes the texture from its shader parameter. The next texture may be set on another parameter.</summary>
    Action? takeOff;

    public TextureRenderer Renderer => renderer;

    /// <param name="textureShaderId">The shader parameter to set. Null for the renderer's own parameter.</param>
    /// <param name="priority">The download priority for this asset only.</param>
    public void LoadTexture(
        VantorAsset? asset, Action<TextureRendererLoader>? onLoadComplete = null, int? textureShaderId = null, int? priority = null)
    {
        shaderParam = textureShaderId;
        (shown ??= new(Object, assetLoader, states, SetTexture, downloadProgressElement, loadPriority)).Load(
            asset, onLoadComplete is null ? null : () => onLoadComplete(this), priority);
    }

    void SetTexture(Texture? texture)
    {
        takeOff?.Invoke();
        takeOff = null;
        if (!texture) return;
        var param = shaderParam ?? renderer.ShaderParam;
        renderer.SetTexture(texture, param);
        takeOff = () => renderer.SetTexture(null, param);
    }
}
