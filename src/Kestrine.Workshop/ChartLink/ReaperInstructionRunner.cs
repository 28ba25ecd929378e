namespace Kestrine.Workshop.ChartLink;

/// <summary>Handles those of the workstation's instructions that concern the current part of the game.</summary>
public interface IReaperDispatch
{
    /// <summary>Whether the instruction can be handled here and now. Other instructions wait.</summary>
    bool Wants(string instruction);
    /// <summary>Handles an instruction. Returns false if it is unknown.</summary>
    bool Dispatch(string instruction);
}

/// <summary>
/// Runs the audio workstation's instructions, one in each frame. An instruction that fails is dropped, and the next ones still run.
/// </summary>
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
