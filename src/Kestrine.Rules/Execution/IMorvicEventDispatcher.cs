namespace Kestrine.Rules.Execution;

/// <summary>Tells whoever listens what the rules did. A listener must not run a command.</summary>
public interface IMorvicEventDispatcher
{
    void Dispatch<T>(T logicEvent) where T : struct;
    /// <summary>For an event that is an object already.</summary>
    void DispatchAllocated<T>(T logicEvent) where T : class;
    bool HasListener<T>();
}
