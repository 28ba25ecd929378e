namespace Kestrine.Play.Stage;

/// <summary>An effect of the stage that charts can trigger. At high visual intensity, it has the song's colours.</summary>
public sealed class VisualImpact : Component
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] uint beatmapVisualImpactTemplateId = 0;
    [Authored] public VisualizerActionTrigger VisualizerTrigger = null!;
    [Authored] public VisualIntensityDefinition VisualIntensityDefinition = null!;
    [Authored] public VisualIntensityColorSetter VisualIntensityColorSetter = null!;

    /// <summary>The configuration's entry for this impact.</summary>
    public BeatmapVisualImpactTemplate? VisualImpactTemplate => gameConfig.GetBeatmapVisualImpactById(beatmapVisualImpactTemplateId);
}
