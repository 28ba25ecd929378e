namespace Quillon.Hosting.Contexts;

/// <summary>Calls services once per frame, in the order in which they were added.</summary>
public sealed class DiVantorBehaviour : Component, IDiUpdater, IDiLateUpdater
{
    readonly InterfaceList<IUpdatableBehaviour> updates = new();
    readonly InterfaceList<ILateUpdatableBehaviour> lateUpdates = new();

    public void AddUpdatable(IUpdatableBehaviour listener) => updates.Add(listener);
    public void RemoveUpdatable(IUpdatableBehaviour listener) => updates.Remove(listener);
    public void AddLateUpdatable(ILateUpdatableBehaviour listener) => lateUpdates.Add(listener);
    public void RemoveLateUpdatable(ILateUpdatableBehaviour listener) => lateUpdates.Remove(listener);

    protected override void OnUpdate()
    {
        foreach (var listener in updates)
            listener.Update();
    }

    protected override void OnLateUpdate()
    {
        foreach (var listener in lateUpdates)
            listener.LateUpdate();
    }
}
