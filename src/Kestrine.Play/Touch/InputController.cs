namespace Kestrine.Play.Touch;

/// <summary>Receives the events of all fingers. The record is reused for the finger's next touch, so don't keep it.</summary>
public interface InputListener
{
    void OnTouchStart(TouchInput touchInput);
    void OnDragStart(TouchInput touchInput);
    void OnDragUpdate(TouchInput touchInput);
    void OnDragEnd(TouchInput touchInput);
    void OnTouchEnd(TouchInput touchInput);
}

/// <summary>
/// The one place through which the game gets touches. Each comes with its age, so that it is judged at the moment at which the finger
/// met the screen, and not in the frame that saw it.
/// </summary>
public sealed class InputController : IUpdatableBehaviour, IDiDestroyedHandler, iInputControllerImplementationListener, iTouchInputProvider
{
    public const int MAX_NUMBER_OF_TOUCHES = 11;
    /// <summary>Players without a touch screen have only one finger.</summary>
    public const int MouseFinger = 0;

    readonly Dictionary<int, TouchInput> touches = [];
    readonly IDiUpdater updater;
    iInputControllerImplementation? inputImplementation;
    /// <summary>Replaced rather than changed, since a listener may remove itself while the list is being walked.</summary>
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

    /// <summary>
    /// Whether a finger is the player's and on the screen: neither a key, nor a finger of a bot, which the UI ignores, too.
    /// </summary>
    public static bool IsOnScreen(int finger) =>
        finger < LaneKeys.FirstFinger && !(EventDispatcher.Current is { } ui && finger > ui.LastFinger);

    /// <summary>Turns keys into fingers. Null outside of a play.</summary>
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

    /// <summary>The first one turns input on.</summary>
    public void AddInputListener(InputListener? inputListener)
    {
        if (inputListener == null || inputListeners.Contains(inputListener)) return;
        if (inputListeners.Length == 0) StartInput();
        inputListeners = [.. inputListeners, inputListener];
    }

    /// <summary>The last one turns input off.</summary>
    public void RemoveInputListener(InputListener? inputListener)
    {
        if (inputListener == null || !inputListeners.Contains(inputListener)) return;
        inputListeners = [.. inputListeners.Where(listener => listener != inputListener)];
        if (inputListeners.Length == 0) StopInput();
    }

    public void StartInput() => inputImplementation?.StartImplementation();
    public void StopInput() => inputImplementation?.StopImplementation();

    /// <summary>Made on first use.</summary>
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
