namespace Kestrine.Rules.Execution;

/// <summary>Passes every event on, but first lets the caller of a command capture the events of one type.</summary>
public sealed class MorvicEventDispatcher(IMorvicEventDispatcher? dispatcher) : IMorvicEventDispatcher
{
    Type? capturingType;
    Action<object>? capturingCallback;

    public IMorvicEventDispatcher? Dispatcher => dispatcher;
    public bool HasHandler => dispatcher != null;
    public bool HasEventCaptured => CapturedEvent != null;
    /// <summary>The last event that was captured.</summary>
    public object? CapturedEvent { get; private set; }

    public bool IsHandler<T>() => dispatcher is T;

    /// <summary>Captures events of this type and of derived ones. Without a callback, a command may raise only one such event.</summary>
    public void SetCapturing(Type type, Action<object>? callback = null)
    {
        capturingType = type;
        capturingCallback = callback;
        CapturedEvent = null;
    }

    public void ClearCapturing()
    {
        capturingType = null;
        capturingCallback = null;
        CapturedEvent = null;
    }

    public bool HasListener<T>() => dispatcher?.HasListener<T>() == true || MatchesCapturingType<T>();

    public void Dispatch<T>(T logicEvent) where T : struct
    {
        if (MatchesCapturingType<T>()) Capture(logicEvent);
        dispatcher?.Dispatch(logicEvent);
    }

    public void DispatchAllocated<T>(T logicEvent) where T : class
    {
        if (MatchesCapturingType<T>()) Capture(logicEvent);
        dispatcher?.DispatchAllocated(logicEvent);
    }

    bool MatchesCapturingType<T>() => capturingType?.IsAssignableFrom(typeof(T)) == true;

    void Capture(object logicEvent)
    {
        if (HasEventCaptured && capturingCallback == null)
            throw new InvalidOperationException(
                $"Multiple events of the same type captured: {logicEvent.GetType().Name}"
                    + " - if this is expected use ExecuteAndCaptureEvents()");
        CapturedEvent = logicEvent;
        capturingCallback?.Invoke(logicEvent);
    }
}

/// <summary>Keeps all events in the order in which they came.</summary>
public sealed class ListMorvicEventDispatcher : IMorvicEventDispatcher
{
    public List<object> List { get; } = [];

    public bool HasListener<T>() => true;
    public void Dispatch<T>(T logicEvent) where T : struct => List.Add(logicEvent);
    public void DispatchAllocated<T>(T logicEvent) where T : class => List.Add(logicEvent);
    public void Clear() => List.Clear();
}

/// <summary>Drops all events, for commands that no listener should notice.</summary>
public sealed class StubMorvicEventDispatcher : IMorvicEventDispatcher
{
    public bool HasListener<T>() => false;
    public void Dispatch<T>(T logicEvent) where T : struct { }
    public void DispatchAllocated<T>(T logicEvent) where T : class { }
}
