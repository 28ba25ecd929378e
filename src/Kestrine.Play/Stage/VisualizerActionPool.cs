namespace Kestrine.Play.Stage;

/// <summary>
/// Plays copies of an effect, so that it can run several times at once. The first copies are created while the play loads.
/// </summary>
public sealed class VisualizerActionPool : VisualizerActionTrigger, iVisualizerListener
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject(Optional = true)] readonly VisualizerIntensityMonitor? intensityMonitor = null;

    /// <summary>The effect that is copied. It is inactive, since only its copies are played.</summary>
    [Authored] VisualizerAction actionToPool = null!;
    [Authored] SceneObject activeParent = null!;
    [Authored] int numObjectsInPool = 2;

    /// <summary>The copies that aren't in use. The one that hasn't been used for the longest time comes first.</summary>
    readonly List<VisualizerAction> pooledObjects = [];
    readonly HashSet<VisualizerAction> activeObjects = new(ReferenceEqualityComparer.Instance);

    protected override void OnCreated()
    {
        activeObjects.EnsureCapacity(numObjectsInPool);
        // The effect is active while it is copied, since active copies are initialised at once.
        actionToPool.Object.Active = true;
        for (var i = 0; i < numObjectsInPool; i++) pooledObjects.Add(MakeCopy());
        actionToPool.Object.Active = false;
    }

    /// <summary>Destroys the copies that aren't in use. Copies in use are destroyed with their parent.</summary>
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
