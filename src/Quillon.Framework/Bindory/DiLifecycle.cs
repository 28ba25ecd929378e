using System.Runtime.ExceptionServices;

namespace Quillon.Framework.Bindory;

public interface IDiInitializedHandler
{
    void OnDiInitialized();
}

/// <summary>An object that is notified when the container that injected it is destroyed, for example to remove event listeners.</summary>
public interface IDiDestroyedHandler
{
    void OnDiDestroyed();
}

public interface IDiInitializer
{
    /// <summary>Adds a listener for the container's initialisation. If that has already happened, it is called at once.</summary>
    void AddInitializable(IDiInitializedHandler listener);
    void RemoveInitializable(IDiInitializedHandler listener);
}

public interface IDiDestroyer
{
    void AddDestroyable(IDiDestroyedHandler listener);
    void RemoveDestroyable(IDiDestroyedHandler listener);
}

/// <summary>Contains the listeners for a container's initialisation and destruction, in the order in which they were added.</summary>
sealed class DiLifecycle(DiContainer container) : IDiInitializer, IDiDestroyer
{
    readonly InterfaceList<IDiInitializedHandler> initializes = new();
    readonly InterfaceList<IDiDestroyedHandler> destroys = new();

    public void AddInitializable(IDiInitializedHandler listener)
    {
        FailIfDestroyed();
        if (container.HasInitialized)
            listener.OnDiInitialized();
        else
            initializes.Add(listener);
    }

    public void RemoveInitializable(IDiInitializedHandler listener) => initializes.Remove(listener);

    public void AddDestroyable(IDiDestroyedHandler listener) => TryAddDestroyable(listener);

    public void RemoveDestroyable(IDiDestroyedHandler listener) => destroys.Remove(listener);

    /// <summary>Adds a listener for the container's destruction. Returns false if it was already added.</summary>
    public bool TryAddDestroyable(IDiDestroyedHandler listener)
    {
        FailIfDestroyed();
        return destroys.Add(listener);
    }

    public void Initialize()
    {
        foreach (var handler in initializes)
            handler.OnDiInitialized();
        initializes.Clear();
    }

    /// <summary>Notifies all listeners, even if some of them fail. Their exceptions are thrown at the end.</summary>
    public void Destroy()
    {
        List<Exception> failures = [];
        foreach (var handler in destroys)
        {
            try
            {
                handler.OnDiDestroyed();
            }
            catch (Exception e)
            {
                failures.Add(e);
            }
        }
        destroys.Clear();

        if (failures.Count == 1)
            ExceptionDispatchInfo.Throw(failures[0]);
        if (failures.Count > 1)
            throw new AggregateException(failures);
    }

    void FailIfDestroyed()
    {
        if (container.HasDestroyed)
            throw new InvalidOperationException(container.DebugName + " has already destroyed.");
    }
}
