/*
 * Moves a value from a start to an end along an easing curve and reports each step to one
 * listener. Start sets up the tween, then the owner has to call Tick repeatedly; Tick computes
 * Progress and Value, calls TimeBasedTweenerChanged and, once the end time is reached,
 * TimeBasedTweenerComplete.
 */
using Vantor.Animation;

namespace Kestrine.Play.Drawing;

public interface ITimeBasedTweenerChangeListener
{
    void TimeBasedTweenerComplete(TimeBasedTweener tweener) { }
    void TimeBasedTweenerChanged(TimeBasedTweener tweener, float progress, float value);
}

/// <summary>Tweens a value by the song's time or by system time, which continues when the song stops.</summary>
public sealed class TimeBasedTweener(ITimeBasedTweenerChangeListener changeListener)
{
    public enum eTimeType { SuppliedTime, SystemTime }

    double startTime, endTime, lastTime;
    float startValue, endValue;
    Ease easeType;

    public eTimeType TimeType { get; set; }
    public float Progress { get; private set; }
    public float Value { get; private set; }
    public bool Active { get; private set; }

    public void Tween(double startTime, double duration, Ease easeType, eTimeType timeType) =>
        Start(startTime, duration, 0, 1, easeType, timeType);

    /// <summary>
    /// The start time of 0 is arbitrary, since Tick adds up Time.Delta from it and only the
    /// duration counts.
    /// </summary>
    public void TweenForSystemTime(double duration, Ease easeType) => Start(0, duration, 0, 1, easeType, eTimeType.SystemTime);

    public void TweenForSystemTime(float from, float to, double duration, Ease easeType) =>
        Start(0, duration, from, to, easeType, eTimeType.SystemTime);

    /// <summary>Advances the tween. The given time is ignored if <see cref="TimeType"/> is SystemTime.</summary>
    public void Tick(double time)
    {
        if (!Active) return;
        if (TimeType == eTimeType.SystemTime) time = lastTime + Time.Delta;
        // The time is stored before the listener is called, since the listener may begin another tween.
        lastTime = time;
        var isComplete = time >= endTime;
        var length = endTime - startTime;
        // With start 10, length 2 and time 10.5, Progress is 0.25. A tween without length skips
        // the division and jumps to 1 once its start is reached.
        if (length > 0) Progress = (float)Math.Clamp((time - startTime) / length, 0, 1);
        else Progress = isComplete ? 1 : 0;
        Value = startValue + easeType.Evaluate(Progress) * (endValue - startValue);
        changeListener.TimeBasedTweenerChanged(this, Progress, Value);
        if (!isComplete) return;
        // Cleared before the call, so that a tween the listener starts on completion stays active.
        Active = false;
        changeListener.TimeBasedTweenerComplete(this);
    }

    /// <summary>
    /// Stops without a call to the listener; Progress and Value keep their last state.
    /// </summary>
    public void Reset() => Active = false;

    void Start(double startTime, double duration, float startValue, float endValue, Ease easeType, eTimeType timeType)
    {
        this.startTime = startTime;
        lastTime = startTime;
        endTime = startTime + duration;
        this.startValue = startValue;
        this.endValue = endValue;
        this.easeType = easeType;
        TimeType = timeType;
        Value = 0;
        Progress = 0;
        Active = true;
    }
}
