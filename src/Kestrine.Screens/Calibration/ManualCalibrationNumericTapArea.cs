namespace Kestrine.Screens.Calibration;

/// <summary>Hears every touch that lands on it, and says how long ago that was.</summary>
public sealed class ManualCalibrationNumericTapArea : Component, InputListener
{
    [Inject] readonly InputController inputController = null!;
    [Inject] readonly EventDispatcher eventSystem = null!;

    readonly List<SceneObject> hits = [];
    event Action<double>? TapOccurred;

    public void AddListener(Action<double> callback) => TapOccurred += callback;
    public void RemoveListener(Action<double> callback) => TapOccurred -= callback;

    protected override void OnEnabled() => inputController.AddInputListener(this);
    protected override void OnDisabled() => inputController.RemoveInputListener(this);
    protected override void OnDestroyed() => TapOccurred = null;

    public void OnTouchStart(TouchInput touchInput)
    {
        hits.Clear();
        eventSystem.HitTest(new(touchInput.StartPosition.X, touchInput.StartPosition.Y), hits);
        if (hits.Count > 0 && hits[0] == Object) TapOccurred?.Invoke(touchInput.LastSystemTimeDelta);
    }

    public void OnDragStart(TouchInput touchInput) { }
    public void OnDragUpdate(TouchInput touchInput) { }
    public void OnDragEnd(TouchInput touchInput) { }
    public void OnTouchEnd(TouchInput touchInput) { }
}
