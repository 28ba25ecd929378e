namespace Quillon.UI.Animation.Actions;

/// <summary>A custom animation, which a step plays from 0 to 1 through <see cref="UIAnimCustomAction"/>.</summary>
public abstract class UIAnimCustomActionComponent : Component
{
    /// <summary>The time at which the action's step starts within the sequence.</summary>
    public float StartTime { get; private set; }
    public float EndTime { get; private set; }

    public virtual void SetupTimings(float startTime, float endTime)
    {
        StartTime = startTime;
        EndTime = endTime;
    }

    /// <summary>Stores the values that <see cref="ResetToCache"/> restores.</summary>
    public virtual void CacheValues() { }
    /// <summary>Restores the values from before the sequence.</summary>
    public abstract void ResetToCache();
    /// <summary>Shows the state at the start of the step.</summary>
    public abstract void PrepareState();
    /// <param name="easedValue">
    /// The progress: 0 at the start of each loop, and 1 at its end. In between, some eases exceed this range.
    /// </param>
    public abstract void PerformAction(float easedValue);
}
