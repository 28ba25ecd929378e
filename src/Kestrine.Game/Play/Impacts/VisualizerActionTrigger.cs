namespace Kestrine.Game.Play.Impacts;

/// <summary>Something on the stage that can be set off.</summary>
public abstract class VisualizerActionTrigger : Component
{
    public abstract void SetColors(Color baseColor, Color darkColor);
    public abstract void TriggerActions();
}

/// <summary>Plays copies of one animation, as many at a time as are asked for. Those that it begins with are made while loading.</summary>
public sealed class VisualizerActionPool : VisualizerActionTrigger
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject(Optional = true)] readonly VisualizerIntensityMonitor? intensityMonitor = null;

    /// <summary>Inactive itself.</summary>
    [Authored] VisualizerActionAnimation actionToPool = null!;
    [Authored] int numObjectsInPool = 2;

    readonly Queue<VisualizerActionAnimation> pooledObjects = new();

    protected override void OnCreated()
    {
        for (int i = 0; i < numObjectsInPool; i++) pooledObjects.Enqueue(MakeCopy());
    }

    VisualizerActionAnimation MakeCopy()
    {
        VisualizerActionAnimation copy = vantorFactory.InstantiateFromPrefab(actionToPool, actionToPool.Object.Parent)!;
        copy.Prepare(OnComplete);
        return copy;
    }

    /// <summary>All copies share their material.</summary>
    public override void SetColors(Color baseColor, Color darkColor) => actionToPool.SetColors(baseColor, darkColor);

    public override void TriggerActions()
    {
        if (!pooledObjects.TryDequeue(out VisualizerActionAnimation? action)) action = MakeCopy();
        action.Object.Active = true;
        action.Fire();
        intensityMonitor?.StartMonitoring(action);
    }

    void OnComplete(VisualizerActionAnimation action)
    {
        intensityMonitor?.StopMonitoring(action);
        action.Object.Active = false;
        pooledObjects.Enqueue(action);
    }
}
