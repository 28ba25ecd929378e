namespace Kestrine.Play.Touch;

/// <summary>
/// Takes touches from the bridge to iOS, which names each by its address. Here a touch gets the lowest finger that is free.
/// </summary>
public sealed class InputControllerImplementation_NativeIOS : InputControllerImplementation
{
    readonly record struct IOSTouch(int FingerId, TouchPhase Phase, Vector2 Position, double Timestamp);

    const int MAX_CAPACITY = 100;
    /// <summary>No touch lies at this address.</summary>
    const long NoTouch = 0;

    /// <summary>The address of each finger's touch.</summary>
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
            // Freed only now: a touch that begins in the frame in which another ends must not get the same finger.
            if (touch.Phase >= TouchPhase.Ended) touchIds[touch.FingerId] = NoTouch;
        }
    }
}
