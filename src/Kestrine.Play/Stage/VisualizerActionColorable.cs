namespace Kestrine.Play.Stage;

/// <summary>A part of an effect that can get the stage's colours.</summary>
public class VisualizerActionColorable : Component
{
    public virtual void SetColors(Color baseColor, Color darkColor) { }
}

/// <summary>Sprites with a gradient between two colours. All objects that share the sprites' material change their colours, too.</summary>
public sealed class VisualizerAction2ColorGradientColorable : VisualizerActionColorable
{
    static readonly int topColParam = Shader.Property("_TopColor"), bottomColParam = Shader.Property("_BottomColor");

    [Authored] SpriteRenderer[] colorables = [];

    public override void SetColors(Color baseColor, Color darkColor)
    {
        foreach (var renderer in colorables)
        {
            if (renderer.SharedMaterial is not { } material || !material) continue;
            material.Properties.Set(topColParam, baseColor);
            material.Properties.Set(bottomColParam, darkColor);
        }
    }
}
