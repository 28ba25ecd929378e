namespace Quillon.Framework.Events;

/// <summary>Determines whether a listener may fire events itself.</summary>
public enum NestedEventsPolicy
{
    AlwaysAllow = 0,
    DisallowFiringInSameEventBus = 1,
    DisallowFiringInAllEventBuses = 2,
}

public sealed class NestedEventException(IEventBus eventBus, string message) : Exception(message)
{
    /// <summary>The bus on which a listener tried to fire another event.</summary>
    public IEventBus EventBus => eventBus;
}
