namespace Kestrine.Screens.Calibration;

/// <summary>Hears every touch that lands on it, and the keys that play notes, and says how long ago that was.</summary>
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
