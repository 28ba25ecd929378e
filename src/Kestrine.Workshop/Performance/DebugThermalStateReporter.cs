namespace Kestrine.Workshop.Performance;

/// <summary>Says in the log when the device becomes so warm that it slows down: then a play that stutters isn't the game's fault.</summary>
public sealed class DebugThermalStateReporter : IUpdatableBehaviour
{
    /// <summary>Seconds between two readings. They run on the thread pool, since some sensors take milliseconds to answer.</summary>
    const double Interval = 5;

    ThermalState stateBefore;
    Task<ThermalState>? reading;
    double nextReading;

    public DebugThermalStateReporter(IDiUpdater updater) => updater.AddUpdatable(this);

    public void Update()
    {
        if (reading is { IsCompletedSuccessfully: true })
        {
            Report(reading.Result);
            reading = null;
        }
        if (reading != null || Time.Unscaled < nextReading) return;
        nextReading = Time.Unscaled + Interval;
        reading = Task.Run(static () => ThermalStateInfo.GetThermalState());
    }

    public void Report(ThermalState state)
    {
        if (state == stateBefore) return;
        if (state is ThermalState.Serious or ThermalState.Critical)
            Logger.WarnCh("Performance", $"Thermal state changed to {state}. was {stateBefore}");
        stateBefore = state;
    }
}
