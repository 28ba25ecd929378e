namespace Kestrine.Rules.Execution;

/// <summary>Notifies listeners of what the rules did. A listener must not run a command.</summary>
public interface IMorvicEventDispatcher
{
    void Dispatch<T>(T logicEvent) where T : struct;
    /// <summary>For events that are classes.</summary>
    void DispatchAllocated<T>(T logicEvent) where T : class;
    bool HasListener<T>();
}
