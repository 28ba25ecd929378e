namespace Kestrine.Play.Stage;

/// <summary>A part of the visualiser that follows the level of one frequency band.</summary>
public class VisualizerFrequency : Component
{
    public virtual void UpdateFrequencyValue(float value) { }
}

public sealed class VisualizerFrequencyRotator : VisualizerFrequency
{
    [Authored] float baseRotationSpeed = 10;
    [Authored] float visualiserExtraAngle = 10;

    float baseRotation, softenedValue;

    public override void UpdateFrequencyValue(float value) => softenedValue = value;

    protected override void OnUpdate()
    {
        baseRotation = (baseRotation + Time.Delta * baseRotationSpeed) % 360;
        Object.Rotation = Angles.ToRotation(new(0, 0, -(baseRotation + visualiserExtraAngle * softenedValue)));
    }
}

public sealed class VisualizerFrequencyScaler : VisualizerFrequency
{
    [Authored] float minScale = 1;
    [Authored] float maxScale = 2;

    Vector3? originalScale;

    protected override void OnStarted() => originalScale ??= Object.LocalScale;

    public override void UpdateFrequencyValue(float value)
    {
        var original = originalScale ??= Object.LocalScale;
        var scale = float.Lerp(minScale, maxScale, Math.Clamp(value, 0, 1));
        Object.LocalScale = new(scale * original.X, scale * original.Y, original.Z);
    }
}

public sealed class FrequencyRangeListener : Component
{
    [Authored] VisualizerFrequency[] visualizers = [];

    public void UpdateValue(float value)
    {
        foreach (var visualizer in visualizers) visualizer.UpdateFrequencyValue(value);
    }
}

/// <summary>
/// Lists the effects that are meant for a loud frequency band, as information for authors. The game itself doesn't use this.
/// </summary>
public sealed class FrequencyRangeThresholdListener : Component
{
    [Authored] public VisualizerActionTrigger[] thresholdTriggers = [];
}
