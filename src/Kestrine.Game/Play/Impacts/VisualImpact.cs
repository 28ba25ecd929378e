namespace Kestrine.Game.Play.Impacts;

/// <summary>One thing that charts can ask of the stage. In lively times it takes the song's colours.</summary>
public sealed class VisualImpact : Component, IVisualIntensityColorSetterChangeListener
{
    /// <summary>The configured impact that this one shows.</summary>
    [Authored] int beatmapVisualImpactTemplateId = 0;
    [Authored] VisualizerActionTrigger trigger = null!;
    [Authored] VisualIntensityDefinition visualIntensityDefinition = null!;
    [Authored] VisualIntensityColorSetter visualIntensityColorSetter = null!;

    public uint TemplateId => (uint)beatmapVisualImpactTemplateId;
    public VisualizerActionTrigger Trigger => trigger;

    public void SetSong(SongTemplate? song) =>
        visualIntensityColorSetter.Setup(visualIntensityDefinition, this, Color.White, Color.White, song.GetDarkColor(), song.GetBaseColor());

    public void VisualIntensityChanged(int intensityLevel, bool instant) => visualIntensityColorSetter.VisualIntensityChanged(intensityLevel, instant);

    public void VisualIntensityColorSetterChanged(VisualIntensityColorSetter setter, Color newColorA, Color newColorB) => trigger.SetColors(newColorA, newColorB);
}
