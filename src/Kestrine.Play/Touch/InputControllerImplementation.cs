namespace Kestrine.Play.Touch;

/// <summary>Provides the <see cref="TouchInput"/> of each finger.</summary>
public interface iTouchInputProvider
{
    TouchInput GetTouchInput(int fingerId);
}

/// <summary>Notified of the touches that a source receives from the device.</summary>
public interface iInputControllerImplementationListener
{
    void OnTouchStart(TouchInput touchInput);
    void OnDragStart(TouchInput touchInput);
    void OnDragUpdate(TouchInput touchInput);
    void OnDragEnd(TouchInput touchInput);
    void OnTouchEnd(TouchInput touchInput);
}

/// <summary>Logs the touches that a source receives from the device, and the events that it creates from them.</summary>
public interface ITouchLog
{
    void TouchReceivedAtImplementation(int fingerId, TouchPhase phase, Vector2 position, double timestamp);
    void TouchStartedAtImplementation(TouchInput touch);
    void TouchMovedAtImplementation(TouchInput touch, TouchPhase phase);
    void TouchEndedAtImplementation(TouchInput touch, TouchPhase phase);
}

/// <summary>A source of touches. There are several ways to get touches from a device.</summary>
public interface iInputControllerImplementation : IDisposable
{
    void SetListener(iInputControllerImplementationListener? listener);
    void SetTouchInputProvider(iTouchInputProvider? touchInputProvider);
    /// <summary>Reports all touches since the last tick to the listener, in their order.</summary>
    void Tick();
    void StartImplementation();
    void StopImplementation();
    void SetLogger(ITouchLog? logger);
    /// <summary>Returns the current time in seconds, on the clock that is used for the touches' timestamps.</summary>
    double GetSystemTime();
}

/// <summary>
/// The base of all sources of touches. Updates a finger's <see cref="TouchInput"/> with the data from the device, and then notifies the
/// listener.
/// </summary>
public abstract class InputControllerImplementation : iInputControllerImplementation
{
    protected const string Channel = "Input";

    iInputControllerImplementationListener? listener;
    iTouchInputProvider? touchInputProvider;
    ITouchLog? inputLogger;

    public void SetListener(iInputControllerImplementationListener? listener) => this.listener = listener;
    public void SetTouchInputProvider(iTouchInputProvider? touchInputProvider) => this.touchInputProvider = touchInputProvider;
    public void SetLogger(ITouchLog? logger) => inputLogger = logger;
    /// <summary>Whether lifting a finger at a new position also counts as a movement to this position.</summary>
    protected virtual bool LiftMoves => false;

    public virtual void StartImplementation() { }
    public virtual void StopImplementation() { }
    public virtual void Tick() { }
    /// <summary>
    /// Returns the time when the frame started. It is compared with the song's time, which is also taken at the start of the frame.
    /// </summary>
    public virtual double GetSystemTime() => Time.Unscaled;

    public virtual void Dispose()
    {
        SetListener(null);
        SetTouchInputProvider(null);
        SetLogger(null);
    }

    protected void Dispatch(int fingerId, TouchPhase phase, Vector2 position, double timestamp, bool startedOnUI = false)
    {
        inputLogger?.TouchReceivedAtImplementation(fingerId, phase, position, timestamp);
        if (touchInputProvider?.GetTouchInput(fingerId) is not { } touch) return;
        Vector3 place = new(position, 0);
        var age = GetSystemTime() - timestamp;

        switch (phase)
        {
            case TouchPhase.Began:
                touch.Activate(place, timestamp, age);
                touch.StartedOnUI = startedOnUI;
                inputLogger?.TouchStartedAtImplementation(touch);
                listener?.OnTouchStart(touch);
                listener?.OnDragStart(touch);
                break;
            case TouchPhase.Moved or TouchPhase.Stationary:
                touch.Update(place, timestamp, age);
                inputLogger?.TouchMovedAtImplementation(touch, phase);
                listener?.OnDragUpdate(touch);
                break;
            default:
                touch.End(place, timestamp, age, LiftMoves);
                inputLogger?.TouchEndedAtImplementation(touch, phase);
                listener?.OnDragEnd(touch);
                listener?.OnTouchEnd(touch);
                touch.Reset();
                break;
        }
    }
}

/// <summary>The default source of touches. It uses the device's timestamps, and also receives touches while there is no listener.</summary>
public sealed class InputControllerImplementation_NativeTouch : InputControllerImplementation
{
    public InputControllerImplementation_NativeTouch() =>
        Logger.InfoCh(Channel, "InputControllerImplementation_NativeTouch ctr - Starting");

    public override void Tick()
    {
        foreach (var touch in Input.TouchEvents)
            Dispatch(touch.Id, touch.Phase, touch.Position, touch.Time, EventDispatcher.Current is { } ui && ui.IsPointerOverUI(touch.Id));
    }

    public override void Dispose()
    {
        Logger.InfoCh(Channel, "InputControllerImplementation_NativeTouch Dispose");
        base.Dispose();
    }
}
