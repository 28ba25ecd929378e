namespace Quillon.UI.Animation.Actions;

/// <summary>A custom animation, which a step plays from 0 to 1 through <see cref="UIAnimCustomAction"/>.</summary>
public abstract class UIAnimCustomActionComponent : Component
{
    /// <summary>The time at which its step starts within the sequence.</summary>
    public float StartTime { get; private set; }
    public float EndTime { get; private set; }

    public virtual void SetupTimings(float startTime, float endTime)
    {
        StartTime = startTime;
        EndTime = endTime;
    }

    /// <summary>Reads what must be restored later.</summary>
    public virtual void CacheValues() { }
    /// <summary>Restores what was there before the sequence.</summary>
    public abstract void ResetToCache();
    /// <summary>Takes on the state at the step's start.</summary>
    public abstract void PrepareState();
    /// <param name="easedValue">0 at the start and 1 at the end of each loop; some eases leave that range in between.</param>
    public abstract void PerformAction(float easedValue);
}
