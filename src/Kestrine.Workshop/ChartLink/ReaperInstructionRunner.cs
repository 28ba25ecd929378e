namespace Kestrine.Workshop.ChartLink;

/// <summary>Does what the workstation says, as far as this part of the game can.</summary>
public interface IReaperDispatch
{
    /// <summary>It can be done here, now. Everything else waits.</summary>
    bool Wants(string instruction);
    /// <summary>False when nobody ever can.</summary>
    bool Dispatch(string instruction);
}

/// <summary>Runs the instructions, one in each frame. One that fails is dropped, and holds up nothing.</summary>
public sealed class ReaperInstructionRunner : IUpdatableBehaviour, IDiDestroyedHandler
{
    [Inject] readonly IDiUpdater updater = null!;
    [Inject] readonly ReaperInstructionCache reaperInstructionCache = null!;
    [Inject] readonly IReaperDispatch reaperDispatch = null!;
    [Inject] readonly Signal<Performance_AppStateChangedEvent> stateChangedListener = null!;

    public bool Running { get; private set; }

    [Inject]
    void OnInject()
    {
        updater.AddUpdatable(this);
        stateChangedListener.Add(OnAppStateChanged);
    }

    void OnAppStateChanged(Performance_AppStateChangedEvent change) => Running |= change.CurrentStage
        is Performance_AppStateChangedEvent.Stage.LoadedIntoMainMenu or Performance_AppStateChangedEvent.Stage.LoadedIntoRhythmGame;

    public void Update()
    {
        if (!Running || reaperInstructionCache.TakeNext(reaperDispatch.Wants) is not { } instruction) return;
        var name = instruction.Length > 60 ? instruction[..60] + "…" : instruction;
        try
        {
            if (!reaperDispatch.Dispatch(instruction)) Logger.WarnCh("Reaper", "Nobody understands: ", name);
        }
        catch (Exception error)
        {
            Logger.WarnCh("Reaper", $"\"{name}\" failed: {error}");
        }
    }

    public void OnDiDestroyed()
    {
        updater.RemoveUpdatable(this);
        stateChangedListener.Remove(OnAppStateChanged);
    }
}
