namespace Kestrine.Game.Commands;

/// <summary>Passes the rules' events to the session's signals, which <see cref="RuleSignals"/> creates.</summary>
public sealed class MorvicEventsDispatcher : IMorvicEventDispatcher
{
    DiContainer? sessionContainer;

    /// <summary>
    /// Sets the container with the session's signals. Events that the rules raise earlier, while the session starts, are dropped: screens
    /// read the profile instead.
    /// </summary>
    public void SetSessionContainer(DiContainer container) => sessionContainer = container;

    public bool HasListener<T>() => sessionContainer?.Resolve<Signal<T>>() != null;

    public void Dispatch<T>(T logicEvent) where T : struct => sessionContainer?.Resolve<Signal<T>>()?.Dispatch(logicEvent);

    public void DispatchAllocated<T>(T logicEvent) where T : class => sessionContainer?.Resolve<Signal<T>>()?.Dispatch(logicEvent);
}

/// <summary>Creates the signal for each type of the rules' events when it is first resolved, so that it needn't be bound.</summary>
public sealed class RuleSignals : DiObjectFactory
{
    readonly Dictionary<Type, object> signals = [];

    public object? Create(DiContainer container, Type type)
    {
        // Signals are only created for the rules' events. Those of screens are bound by a context, such as the menus or a play.
        if (type.GenericTypeArguments[0].Assembly != typeof(IMorvicEventDispatcher).Assembly) return null;
        if (!signals.TryGetValue(type, out var signal)) signals[type] = signal = Activator.CreateInstance(type)!;
        return signal;
    }
}
