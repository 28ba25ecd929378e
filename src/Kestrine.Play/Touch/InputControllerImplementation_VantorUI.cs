namespace Kestrine.Play.Touch;

/// <summary>
/// Receives the touches that no button or other element of the interface has used. They reach an invisible element behind all others.
/// </summary>
public sealed class InputControllerImplementation_VantorUI : InputControllerImplementation
{
    readonly GameCanvas gameCanvas;
    VantorUITouchCapturer? touchCapturer;

    protected override bool LiftMoves => true;

    public InputControllerImplementation_VantorUI(GameCanvas gameCanvas)
    {
        this.gameCanvas = gameCanvas;
        Logger.InfoCh(Channel, "InputControllerImplementation_VantorUI ctr");
    }

    public override void StartImplementation()
    {
        Cleanup();
        SceneObject capturer = new("Input UI Touch Capturer", gameCanvas.HudLayer.Object);
        capturer.Add<Touchable>().Rect.Fill();
        capturer.SiblingIndex = 0;
        touchCapturer = capturer.Add<VantorUITouchCapturer>();
    }

    public override void StopImplementation() => Cleanup();

    public override void Dispose()
    {
        base.Dispose();
        Cleanup();
    }

    void Cleanup()
    {
        if (touchCapturer) touchCapturer.Object.Destroy();
        touchCapturer = null;
    }

    public override void Tick()
    {
        while (touchCapturer && touchCapturer.TryTakeNextTouch(out var touch))
            Dispatch(touch.FingerId, touch.Phase, touch.Position, touch.Timestamp);
    }
}

public readonly record struct UITouch(int FingerId, TouchPhase Phase, Vector2 Position, double Timestamp);

/// <summary>Stores the touches from UI events in a queue, until the game reads them.</summary>
public sealed class VantorUITouchCapturer : Component, IPointerDown, IPointerUp, IPotentialDrag, IDrag
{
    readonly Queue<UITouch> touches = new(500);

    public bool TryTakeNextTouch(out UITouch touch) => touches.TryDequeue(out touch);

    public void OnPointerDown(PointerEvent e) => Keep(e, TouchPhase.Began);
    /// <summary>Disables the drag threshold, since notes need every movement.</summary>
    public void OnPotentialDrag(PointerEvent e) => e.UseDragThreshold = false;
    public void OnDrag(PointerEvent e) => Keep(e, TouchPhase.Moved);
    public void OnPointerUp(PointerEvent e) => Keep(e, TouchPhase.Ended);

    void Keep(PointerEvent e, TouchPhase phase) => touches.Enqueue(new(e.Id, phase, e.Position, e.Time));
}
