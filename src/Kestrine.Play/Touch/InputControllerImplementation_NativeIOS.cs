namespace Kestrine.Play.Touch;

/// <summary>
/// Receives touches from the bridge to iOS, where each touch is identified by an address. Each new touch gets the lowest finger id that is
/// free.
/// </summary>
public sealed class InputControllerImplementation_NativeIOS : InputControllerImplementation
{
    readonly record struct IOSTouch(int FingerId, TouchPhase Phase, Vector2 Position, double Timestamp);

    const int MAX_CAPACITY = 100;
    /// <summary>The address that means "no touch".</summary>
    const long NoTouch = 0;

    /// <summary>The addresses of the touches. The index in this list is the finger id.</summary>
    readonly List<long> touchIds = new(MAX_CAPACITY);
    readonly Queue<IOSTouch> touchQueue = new(MAX_CAPACITY);

    public InputControllerImplementation_NativeIOS() => Logger.InfoCh(Channel, "InputControllerImplementation_NativeIOS ctr");

    public override double GetSystemTime() => IOSNativeTouch.GetNativeTouchTime();

    public override void StartImplementation()
    {
        Logger.InfoCh(Channel, "InputControllerImplementation_NativeIOS StartImplementation");
        IOSNativeTouch.OnTouch += NativeTouchCallback;
        IOSNativeTouch.StartNativeTouch();
    }

    public override void StopImplementation()
    {
        Logger.InfoCh(Channel, "InputControllerImplementation_NativeIOS StopImplementation");
        IOSNativeTouch.OnTouch -= NativeTouchCallback;
        IOSNativeTouch.StopNativeTouch();
    }

    void NativeTouchCallback(long touchAddress, int phase, float x, float y, double timestamp) => touchQueue.Enqueue(new(
        GetOrAllocateFinger(touchAddress), phase is >= 0 and < 4 ? (TouchPhase)phase : TouchPhase.Canceled,
        new(Display.Width * x, Display.Height * (1 - y)), timestamp));

    int GetOrAllocateFinger(long touchId)
    {
        var finger = touchIds.IndexOf(touchId);
        if (finger >= 0) return finger;
        finger = touchIds.IndexOf(NoTouch);
        if (finger < 0)
        {
            finger = touchIds.Count;
            touchIds.Add(NoTouch);
        }
        touchIds[finger] = touchId;
        return finger;
    }

    public override void Tick()
    {
        while (touchQueue.TryDequeue(out var touch))
        {
            Dispatch(touch.FingerId, touch.Phase, touch.Position, touch.Timestamp);
            // The finger id becomes free only now. Otherwise, another touch that begins in the same frame would get it.
            if (touch.Phase >= TouchPhase.Ended) touchIds[touch.FingerId] = NoTouch;
        }
    }
}
