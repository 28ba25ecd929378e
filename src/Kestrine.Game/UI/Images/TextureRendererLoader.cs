using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Renderers;

namespace Kestrine.Game.UI.Images;

/// <summary>Shows a texture that configuration names on something in the scene.</summary>
public sealed class TextureRendererLoader : Component
{
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] TextureRenderer renderer = null!;
    [Authored] TamberFlowImageState? states = null;
    [Authored] KestrineVantorAssetLoaderProgressElement? downloadProgressElement = null;
    /// <summary>What is needed sooner has more.</summary>
    [Authored] int loadPriority = AssetLoadingPriority.DEFAULT_IMAGE_LOADING_PRIORITY;

    ShownAsset<Texture>? shown;
    int? shaderParam;
    /// <summary>Takes the texture from where it was put, which needn't be where the next one goes.</summary>
    Action? takeOff;

    public TextureRenderer Renderer => renderer;

    /// <param name="textureShaderId">Which of its shader's textures it is; otherwise the renderer says.</param>
    /// <param name="priority">For this asset only.</param>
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
