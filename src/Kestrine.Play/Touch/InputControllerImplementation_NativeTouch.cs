namespace Kestrine.Play.Touch;

/// <summary>Takes touches as the device stamped them, whether anybody listens or not. The game's usual way.</summary>
public sealed class InputControllerImplementation_NativeTouch : InputControllerImplementation
{
    public InputControllerImplementation_NativeTouch() =>
        Logger.InfoCh(Channel, "InputControllerImplementation_NativeTouch ctr - Starting");

    public override void Tick()
    {
        foreach (var touch in Input.TouchEvents)
            Listener?.OnTouch(
                touch.Id, touch.Phase, touch.Position, touch.Time, EventDispatcher.Current is { } ui && ui.IsPointerOverUI(touch.Id));
    }

    public override void Dispose()
    {
        Logger.InfoCh(Channel, "InputControllerImplementation_NativeTouch Dispose");
        base.Dispose();
    }
}
