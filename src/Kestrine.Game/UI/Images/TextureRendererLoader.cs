using Kestrine.Game.UI.Renderers;

namespace Kestrine.Game.UI.Images;

/// <summary>Shows a texture that configuration names on something in the scene.</summary>
public sealed class TextureRendererLoader : Component
{
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] TextureRenderer renderer = null!;
    [Authored] TamberFlowImageState? states = null;

    ShownAsset<Texture>? shown;

    public void LoadTexture(VantorAsset? asset, Action<TextureRendererLoader>? onLoadComplete = null) =>
        (shown ??= new(assetLoader, states, renderer.SetTexture)).Load(asset, onLoadComplete is null ? null : () => onLoadComplete(this));

    protected override void OnDestroyed() => shown?.Release();
}
