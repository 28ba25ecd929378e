namespace Kestrine.Play.Stage;

/// <summary>A sprite, with the components that change its colours at high visual intensity.</summary>
public sealed class SpriteVisualIntensityChangingData
{
    [Authored] public SpriteRenderer Colorable = null!;
    [Authored] public VisualIntensityDefinition VisualIntensityDefinition = null!;
    [Authored] public VisualIntensityColorSetter VisualIntensityColorSetter = null!;
}

/// <summary>A row of equaliser bars, with the components that change its colours at high visual intensity.</summary>
public sealed class StraightEqualizerVisualIntensityChangingData
{
    [Authored] public StraightEqualizer StraightEqualizer = null!;
    [Authored] public VisualIntensityDefinition VisualIntensityDefinition = null!;
    [Authored] public VisualIntensityColorSetter VisualIntensityColorSetter = null!;
}
