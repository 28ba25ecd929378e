using Vantor.Animation;

namespace Kestrine.Play.Drawing;

// The visual intensity consists of a few levels: the longer the streak, the livelier the scene.

public readonly record struct VisualIntensityChange_Event(int IntensityLevel, bool Instant);

public interface IVisualIntensityChangeListener
{
    void VisualIntensityChanged(int intensityLevel, bool instant);
}

public sealed class VisualIntensityChangeNotifier : ChangeNotifier<IVisualIntensityChangeListener, VisualIntensityChange_Event>
{
    int intensityLevel;
    bool instantChange = true;

    protected override void OnChangedEvent(VisualIntensityChange_Event evt)
    {
        intensityLevel = evt.IntensityLevel;
        instantChange = evt.Instant;
        NotifyAllListeners();
    }

    protected override void NotifyListener(IVisualIntensityChangeListener listener, bool immediateNotification) =>
        listener.VisualIntensityChanged(intensityLevel, immediateNotification || instantChange);
}

/// <summary>
/// Two colour intensities of an effect. One is used below a given level of visual intensity, the other one from this level on.
/// </summary>
public class VisualIntensityDefinition : Component
{
    [Authored] public float DefaultColorIntensity = 0;
    [Authored] public int IntensityLevelForChange = 0;
    [Authored] public float ColorIntensityAtLevelForChange = 1;

    public float GetIntensity(int level) => level < IntensityLevelForChange ? DefaultColorIntensity : ColorIntensityAtLevelForChange;
}

/// <summary>
/// Fades an effect to another look when the visual intensity reaches a given level, and back when it drops below this level.
/// </summary>
public abstract class VisualIntensitySetter : Component, ITimeBasedTweenerChangeListener
{
    const float TIME_TO_TWEEN_INTENSITY_LEVEL = 0.5f;

    VisualIntensityDefinition? definition;
    TimeBasedTweener? percentTweener;
    float endPercent, currentPercent;

    protected bool IsTweening => percentTweener is { Active: true };

    protected void Setup(VisualIntensityDefinition? definition)
    {
        this.definition = definition;
        percentTweener = new(this);
    }

    public void VisualIntensityChanged(int level, bool instant)
    {
        if (!definition || percentTweener == null) return;
        var percent = definition.GetIntensity(level);
        if (instant)
        {
            percentTweener.Reset();
            endPercent = percent;
            currentPercent = percent;
            Refresh();
        }
        else if (percent != endPercent)
        {
            endPercent = percent;
            percentTweener.TweenForSystemTime(currentPercent, percent, TIME_TO_TWEEN_INTENSITY_LEVEL, Ease.Linear);
        }
    }

    public void TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value)
    {
        currentPercent = value;
        Refresh();
    }

    protected void Refresh() => Apply(currentPercent);

    protected abstract void Apply(float percent);

    protected override void OnUpdate() => percentTweener?.Tick(0);

    // Color.Lerp isn't used here, since effects may have colours that are brighter than white.
    protected static Color Blend(Color from, Color to, float percent) => (Color)Vector4.Lerp(from, to, percent);
}
