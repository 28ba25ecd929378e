using Vantor.Animation;

namespace Kestrine.Play.Drawing;

// The longer the streak, the livelier the scene, in a few steps.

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

/// <summary>From which level on something looks different, and how much.</summary>
public class VisualIntensityDefinition : Component
{
    [Authored] public float DefaultColorIntensity = 0;
    [Authored] public int IntensityLevelForChange = 0;
    [Authored] public float ColorIntensityAtLevelForChange = 1;

    public float GetIntensity(int level) => level < IntensityLevelForChange ? DefaultColorIntensity : ColorIntensityAtLevelForChange;
}

/// <summary>Fades from one look to another when the level passes the definition's.</summary>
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
            endPercent = currentPercent = percent;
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

    // Not Color.Lerp: effects may use colours brighter than white.
    protected static Color Blend(Color from, Color to, float percent) => (Color)Vector4.Lerp(from, to, percent);
}
