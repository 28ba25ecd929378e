using System.Runtime;

namespace Kestrine.Play.Flow;

/// <summary>Makes the garbage collector avoid long pauses while a song is played.</summary>
public sealed class NoGarbageCollectionDuringGamePlay : IDiDestroyedHandler
{
    readonly EventBus eventBus;
    GCLatencyMode? before;

    public NoGarbageCollectionDuringGamePlay(EventBus eventBus, DeviceSettings deviceSettings, IDiDestroyer destroyer)
    {
        this.eventBus = eventBus;
        if (deviceSettings.Developer.DebugSettings_GcDuringGame.Value) return;
        eventBus.AddListener<GameControllerStateChangedEvent>(OnStateChanged);
        destroyer.AddDestroyable(this);
    }

    public void OnDiDestroyed()
    {
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnStateChanged);
        Enable();
    }

    void OnStateChanged(GameControllerStateChangedEvent changed)
    {
        switch (changed.NewState)
        {
            case GameControllerState.Playing when before == null:
                before = GCSettings.LatencyMode;
                GCSettings.LatencyMode = GCLatencyMode.SustainedLowLatency;
                // In fact the collector still runs, but it avoids long pauses.
                Logger.Info("GC: GarbageCollector disabled");
                break;
            case GameControllerState.Playing or GameControllerState.WaitingForInputOnInteractions or GameControllerState.RewindForMiss:
                break;
            default:
                Enable();
                break;
        }
    }

    void Enable()
    {
        if (before is not { } mode) return;
        GCSettings.LatencyMode = mode;
        before = null;
        UnusedMemory.CollectSoon();
        Logger.Info("GC: GarbageCollector enabled");
    }
}
