namespace Kestrine.Game.Commands;

/// <summary>Passes what the rules raise to the session's signals. <see cref="RuleSignals"/> makes them.</summary>
public sealed class MorvicEventsDispatcher : IMorvicEventDispatcher
{
    DiContainer? sessionContainer;

    /// <summary>Events from the session's start itself are raised before this, and are dropped. Screens read the profile instead.</summary>
    public void SetSessionContainer(DiContainer container) => sessionContainer = container;

    public bool HasListener<T>() => sessionContainer?.Resolve<Signal<T>>() != null;

    public void Dispatch<T>(T logicEvent) where T : struct => sessionContainer?.Resolve<Signal<T>>()?.Dispatch(logicEvent);

    public void DispatchAllocated<T>(T logicEvent) where T : class => sessionContainer?.Resolve<Signal<T>>()?.Dispatch(logicEvent);
}

/// <summary>Creates the signal for a type of the rules' events when it is first resolved, so that the signals needn't be listed.</summary>
public sealed class RuleSignals : DiObjectFactory
{
    readonly Dictionary<Type, object> signals = [];

    public object? Create(DiContainer container, Type type)
    {
        // Events of screens are bound where they belong: for the menus, say, or for one play.
        if (type.GenericTypeArguments[0].Assembly != typeof(IMorvicEventDispatcher).Assembly) return null;
        if (!signals.TryGetValue(type, out var signal)) signals[type] = signal = Activator.CreateInstance(type)!;
        return signal;
    }
}
