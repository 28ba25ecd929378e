using Kestrine.Game.UI.Renderers;

namespace Kestrine.Game.UI.Images;

/// <summary>Shows a texture that configuration names on something in the scene.</summary>
public sealed class TextureRendererLoader : Component
{
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] TextureRenderer renderer = null!;
    [Authored] TamberFlowImageState? states = null;

    ShownAsset<Texture>? shown;
    int? shaderParam;

    public TextureRenderer Renderer => renderer;

    /// <param name="textureShaderId">Which of its shader's textures it is; otherwise the renderer says.</param>
    public void LoadTexture(VantorAsset? asset, Action<TextureRendererLoader>? onLoadComplete = null, int? textureShaderId = null)
    {
        shaderParam = textureShaderId;
        (shown ??= new(assetLoader, states, SetTexture)).Load(asset, onLoadComplete is null ? null : () => onLoadComplete(this));
    }

    void SetTexture(Texture? texture)
    {
        if (shaderParam is { } param) renderer.SetTexture(texture, param);
        else renderer.SetTexture(texture);
    }

    protected override void OnDestroyed() => shown?.Release();
}
