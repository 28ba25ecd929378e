/*
 * Calls UnusedMemory.CollectWhatGathered about once a second, and answers the system's low memory
 * event with UnusedMemory.Release unless that happened less than 8 seconds ago.
 */
namespace Kestrine.Game.App;

/// <summary>Releases unused memory when much of it has accumulated, and when the system reports low memory.</summary>
public sealed class AppLowMemoryDetection : Component
{
    const double MinTimeBetweenWarnings = 8, TimeBetweenLooks = 1;

    /// <summary>
    /// Negative infinity lets the first warning through at any time.
    /// </summary>
    double timeOfLastWarning = double.NegativeInfinity, nextLook;

    protected override void OnCreated() => Engine.LowMemory += OnLowMemory;
    protected override void OnDestroyed() => Engine.LowMemory -= OnLowMemory;

    protected override void OnUpdate()
    {
        if (Time.Now < nextLook) return;
        nextLook = Time.Now + TimeBetweenLooks;
        UnusedMemory.CollectWhatGathered();
    }

    void OnLowMemory()
    {
        if (Time.Now - timeOfLastWarning < MinTimeBetweenWarnings)
        {
            Logger.WarnCh("Memory", "Device Low On Memory. Ignoring as we've only just flushed memory.");
            return;
        }
        // Ignored warnings don't extend the wait. After a release at 10 seconds, a warning at 17
        // is ignored and one at 18 releases again.
        timeOfLastWarning = Time.Now;
        Logger.WarnCh("Memory", "Device Low On Memory. Flushing.");
        UnusedMemory.Release();
    }
}
