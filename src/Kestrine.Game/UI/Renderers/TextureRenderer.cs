namespace Kestrine.Game.UI.Renderers;

/// <summary>Shows a texture on an object in the scene, without giving it a material of its own.</summary>
public sealed class TextureRenderer : Component
{
    [Authored] string textureShaderParamName = "_MainTex";
    [Authored] Renderer[] texturables = [];

    public IReadOnlyList<Renderer> Texturables => texturables;
    public int ShaderParam => Shader.Property(textureShaderParamName);

    public void SetTexture(Texture? texture) => SetTexture(texture, ShaderParam);

    public void SetTexture(Texture? texture, int shaderParam)
    {
        foreach (var renderer in texturables)
            (renderer.Overrides ??= new()).Set(shaderParam, texture);
    }
}
