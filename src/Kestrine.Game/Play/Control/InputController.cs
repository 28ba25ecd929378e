namespace Kestrine.Game.Play.Control;

/// <summary>Hears every finger. All get the same record, which is used again for the finger's next touch.</summary>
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
public sealed class InputController : IUpdatableBehaviour, IDiDestroyedHandler
{
    public const int MAX_NUMBER_OF_TOUCHES = 11;
    /// <summary>Players without a touch screen have only one finger.</summary>
    public const int MouseFinger = 0;

    readonly Dictionary<int, TouchInput> touches = [];
    readonly IDiUpdater updater;
    /// <summary>Replaced when it changes: a listener may leave while it is called.</summary>
    InputListener[] inputListeners = [];
    LaneKeys? laneKeys;

    public InputController(IDiUpdater updater, IDiDestroyer destroyer)
    {
        this.updater = updater;
        updater.AddUpdatable(this);
        destroyer.AddDestroyable(this);
        for (int finger = 0; finger < MAX_NUMBER_OF_TOUCHES; finger++) GetTouchInput(finger);
    }

    /// <summary>While there is a play, keys are fingers, too.</summary>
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

    public void AddInputListener(InputListener? inputListener)
    {
        if (inputListener != null && !inputListeners.Contains(inputListener)) inputListeners = [.. inputListeners, inputListener];
    }

    public void RemoveInputListener(InputListener? inputListener) => inputListeners = [.. inputListeners.Where(listener => listener != inputListener)];

    /// <summary>Made on first use.</summary>
    public TouchInput GetTouchInput(int fingerId)
    {
        if (!touches.TryGetValue(fingerId, out TouchInput? touch)) touches[fingerId] = touch = new(fingerId);
        return touch;
    }

    public void OnDiDestroyed()
    {
        LaneKeys = null;
        updater.RemoveUpdatable(this);
        inputListeners = [];
    }

    public void Update()
    {
        foreach (Touch touch in Input.TouchEvents) Dispatch(touch);
    }

    void Dispatch(in Touch touch)
    {
        TouchInput input = GetTouchInput(touch.Id);
        Vector3 position = new(touch.Position, 0);
        // The song's time is that of the frame's start, not of this moment.
        double age = Time.Unscaled - touch.Time;
        InputListener[] listeners = inputListeners;
        switch (touch.Phase)
        {
            case TouchPhase.Began:
                input.Activate(position, touch.Time, age);
                input.StartedOnUI = EventDispatcher.Current is { } ui && ui.IsPointerOverUI(touch.Id);
                foreach (InputListener listener in listeners) listener.OnTouchStart(input);
                foreach (InputListener listener in listeners) listener.OnDragStart(input);
                break;
            case TouchPhase.Moved or TouchPhase.Stationary:
                input.Update(position, touch.Time, age);
                foreach (InputListener listener in listeners) listener.OnDragUpdate(input);
                break;
            default:
                input.End(position, touch.Time, age);
                foreach (InputListener listener in listeners) listener.OnDragEnd(input);
                foreach (InputListener listener in listeners) listener.OnTouchEnd(input);
                input.Reset();
                break;
        }
    }
}
