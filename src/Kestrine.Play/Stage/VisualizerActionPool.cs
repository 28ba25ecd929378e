namespace Kestrine.Play.Stage;

/// <summary>Plays copies of one action, as many at a time as are triggered. The first copies are created while loading.</summary>
public sealed class VisualizerActionPool : VisualizerActionTrigger, iVisualizerListener
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject(Optional = true)] readonly VisualizerIntensityMonitor? intensityMonitor = null;

    /// <summary>The action that is copied. Inactive itself. Free copies wait beside it.</summary>
    [Authored] VisualizerAction actionToPool = null!;
    [Authored] SceneObject activeParent = null!;
    [Authored] int numObjectsInPool = 2;

    /// <summary>The one that has waited longest comes first.</summary>
    readonly List<VisualizerAction> pooledObjects = [];
    readonly HashSet<VisualizerAction> activeObjects = new(ReferenceEqualityComparer.Instance);

    protected override void OnCreated()
    {
        activeObjects.EnsureCapacity(numObjectsInPool);
        // Copies of an active object initialise themselves at once.
        actionToPool.Object.Active = true;
        for (var i = 0; i < numObjectsInPool; i++) pooledObjects.Add(MakeCopy());
        actionToPool.Object.Active = false;
    }

    /// <summary>Destroys the free copies. Those that are playing are destroyed with their parent.</summary>
    protected override void OnDestroyed()
    {
        foreach (var action in pooledObjects) action.Object.Destroy();
        pooledObjects.Clear();
    }

    VisualizerAction MakeCopy()
    {
        var copy = vantorFactory.InstantiateFromPrefab(actionToPool, actionToPool.Object.Parent)!;
        copy.AddListener(this);
        copy.Object.Active = false;
        return copy;
    }

    public override void SetColors(Color baseColor, Color darkColor)
    {
        actionToPool.SetColors(baseColor, darkColor);
        foreach (var action in pooledObjects) action.SetColors(baseColor, darkColor);
        foreach (var action in activeObjects) action.SetColors(baseColor, darkColor);
    }

    public override void TriggerActions()
    {
        if (pooledObjects.Count == 0) pooledObjects.Add(MakeCopy());
        var action = pooledObjects[0];
        pooledObjects.RemoveAt(0);
        action.Object.SetParent(activeParent);
        action.Object.Active = true;
        activeObjects.Add(action);
        action.Fire();
        intensityMonitor?.StartMonitoring(action);
    }

    public void OnComplete(iVisualizerAction action)
    {
        if (action is not VisualizerAction finished || !activeObjects.Remove(finished)) return;
        pooledObjects.Add(finished);
        intensityMonitor?.StopMonitoring(finished);
        SceneObject copy = finished.Object, original = actionToPool.Object;
        copy.Active = false;
        copy.SetParent(original.Parent, keepWorldPlacement: false);
        copy.Position = original.Position;
        copy.LocalScale = original.LocalScale;
        copy.Rotation = original.Rotation;
    }
}
