namespace Kestrine.Screens.Calibration;

/// <summary>
/// Reports each tap in its area, and each press of a key that plays notes, with the time that has passed since the touch or the key press.
/// </summary>
public sealed class ManualCalibrationNumericTapArea : Component, InputListener
{
    [Inject] readonly InputController inputController = null!;
    [Inject] readonly EventDispatcher eventSystem = null!;

    readonly LaneKeys keys;
    event Action<double>? TapOccurred;

    /// <summary>The keys only tap, since there is nothing to swipe or to hold.</summary>
    public ManualCalibrationNumericTapArea() =>
        keys = new(lane => lane < 0 ? null : Rect.ScreenArea.Center, static () => -1, static _ => false);

    public void AddListener(Action<double> callback) => TapOccurred += callback;
    public void RemoveListener(Action<double> callback) => TapOccurred -= callback;

    protected override void OnEnabled()
    {
        inputController.AddInputListener(this);
        keys.Start();
    }

    protected override void OnDisabled()
    {
        keys.Stop();
        inputController.RemoveInputListener(this);
    }

    protected override void OnDestroyed() => TapOccurred = null;

    public void OnTouchStart(TouchInput touchInput)
    {
        if (eventSystem.FindHit(new(touchInput.StartPosition.X, touchInput.StartPosition.Y)) == Object)
            TapOccurred?.Invoke(touchInput.LastSystemTimeDelta);
    }

    public void OnDragStart(TouchInput touchInput) { }
    public void OnDragUpdate(TouchInput touchInput) { }
    public void OnDragEnd(TouchInput touchInput) { }
    public void OnTouchEnd(TouchInput touchInput) { }
}
