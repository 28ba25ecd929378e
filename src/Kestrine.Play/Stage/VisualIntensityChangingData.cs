namespace Kestrine.Play.Stage;

/// <summary>A sprite, and what gives it its colours as the play gets livelier.</summary>
public sealed class SpriteVisualIntensityChangingData
{
    [Authored] public SpriteRenderer Colorable = null!;
    [Authored] public VisualIntensityDefinition VisualIntensityDefinition = null!;
    [Authored] public VisualIntensityColorSetter VisualIntensityColorSetter = null!;
}

/// <summary>A row of bars, and what gives it its colours as the play gets livelier.</summary>
public sealed class StraightEqualizerVisualIntensityChangingData
{
    [Authored] public StraightEqualizer StraightEqualizer = null!;
    [Authored] public VisualIntensityDefinition VisualIntensityDefinition = null!;
    [Authored] public VisualIntensityColorSetter VisualIntensityColorSetter = null!;
}
