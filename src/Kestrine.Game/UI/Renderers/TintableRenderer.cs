namespace Kestrine.Game.UI.Renderers;

/// <summary>Tints an object in the scene, without giving it a material of its own.</summary>
public sealed class TintableRenderer : Component
{
    [Authored] string tintShaderParamName = "_Color";
    [Authored] Renderer[] tintables = [];

    public void SetTint(Color colour)
    {
        foreach (var renderer in tintables)
            (renderer.Overrides ??= new()).Set(Shader.Property(tintShaderParamName), (Vector4)colour);
    }
}
