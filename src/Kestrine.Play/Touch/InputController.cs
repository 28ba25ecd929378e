namespace Kestrine.Play.Touch;

/// <summary>
/// Receives the touch events of all fingers. A finger's <see cref="TouchInput"/> is reused for its next touch, so listeners shouldn't store
/// it.
/// </summary>
public interface InputListener
{
    void OnTouchStart(TouchInput touchInput);
    void OnDragStart(TouchInput touchInput);
    void OnDragUpdate(TouchInput touchInput);
    void OnDragEnd(TouchInput touchInput);
    void OnTouchEnd(TouchInput touchInput);
}

/// <summary>
/// Passes all touches on to the game. Each touch has an age, so that it can be judged by the moment at which the finger touched the screen,
/// instead of the later frame that processes it.
/// </summary>
public sealed class InputController : IUpdatableBehaviour, IDiDestroyedHandler, iInputControllerImplementationListener, iTouchInputProvider
{
    public const int MAX_NUMBER_OF_TOUCHES = 11;
    /// <summary>The finger id of the mouse, which is the only finger of players without a touch screen.</summary>
    public const int MouseFinger = 0;

    readonly Dictionary<int, TouchInput> touches = [];
    readonly IDiUpdater updater;
    iInputControllerImplementation? inputImplementation;
    /// <summary>
    /// This array is replaced instead of changed, since a listener may remove itself while the listeners are being notified.
    /// </summary>
    InputListener[] inputListeners = [];
    LaneKeys? laneKeys;

    public InputController(iInputControllerImplementation inputImplementation, IDiUpdater updater, IDiDestroyer destroyer)
    {
        this.inputImplementation = inputImplementation;
        this.updater = updater;
        updater.AddUpdatable(this);
        destroyer.AddDestroyable(this);
        for (var finger = 0; finger < MAX_NUMBER_OF_TOUCHES; finger++) GetTouchInput(finger);
        inputImplementation.SetTouchInputProvider(this);
        inputImplementation.SetListener(this);
    }

    /// <summary>Whether a finger id belongs to a real finger on the screen or to the mouse, and not to a key or a bot.</summary>
    public static bool IsOnScreen(int finger) =>
        finger < LaneKeys.FirstFinger && !(EventDispatcher.Current is { } ui && finger > ui.LastFinger);

    /// <summary>Simulates fingers when keys are pressed. Null outside of a play.</summary>
    public LaneKeys? LaneKeys
    {
        get => laneKeys;
        set
        {
            laneKeys?.Stop();
            laneKeys = value;
            laneKeys?.Start();
        }
    }

    /// <summary>Adds a listener. The first listener starts the input.</summary>
    public void AddInputListener(InputListener? inputListener)
    {
        if (inputListener == null || inputListeners.Contains(inputListener)) return;
        if (inputListeners.Length == 0) StartInput();
        inputListeners = [.. inputListeners, inputListener];
    }

    /// <summary>Removes a listener. Input stops when no listener is left.</summary>
    public void RemoveInputListener(InputListener? inputListener)
    {
        if (inputListener == null || !inputListeners.Contains(inputListener)) return;
        inputListeners = [.. inputListeners.Where(listener => listener != inputListener)];
        if (inputListeners.Length == 0) StopInput();
    }

    public void StartInput() => inputImplementation?.StartImplementation();
    public void StopInput() => inputImplementation?.StopImplementation();

    /// <summary>Returns the object with a finger's state. It is created on first use.</summary>
    public TouchInput GetTouchInput(int fingerId)
    {
        if (!touches.TryGetValue(fingerId, out var touch)) touches[fingerId] = touch = new(fingerId);
        return touch;
    }

    public void Update()
    {
        laneKeys?.Update();
        inputImplementation?.Tick();
    }

    public void OnDiDestroyed()
    {
        LaneKeys = null;
        updater.RemoveUpdatable(this);
        StopInput();
        inputImplementation?.Dispose();
        inputImplementation = null;
    }

    public void OnTouchStart(TouchInput touchInput)
    {
        foreach (var listener in inputListeners) listener.OnTouchStart(touchInput);
    }

    public void OnDragStart(TouchInput touchInput)
    {
        foreach (var listener in inputListeners) listener.OnDragStart(touchInput);
    }

    public void OnDragUpdate(TouchInput touchInput)
    {
        foreach (var listener in inputListeners) listener.OnDragUpdate(touchInput);
    }

    public void OnDragEnd(TouchInput touchInput)
    {
        foreach (var listener in inputListeners) listener.OnDragEnd(touchInput);
    }

    public void OnTouchEnd(TouchInput touchInput)
    {
        foreach (var listener in inputListeners) listener.OnTouchEnd(touchInput);
    }
}
