namespace Quillon.UI.Scenery;

/// <summary>Gives its object a random colour of a palette, so that objects in rows differ.</summary>
public sealed class AutoTint : Component
{
    [Authored] TintPalette palette = null!;
    [Authored] string materialProperty = "_Color";

    protected override void OnStarted()
    {
        if (palette.palette.Length == 0 || !Object.TryGet<Renderer>(out var tinted)) return;
        var color = palette.palette[Random.Shared.Next(palette.palette.Length)];
        tinted.Material!.Properties.Set(Shader.Property(materialProperty), (Vector4)color);
    }
}

public sealed class TintPalette : Component
{
    [Authored] public Color[] palette = [];
}
