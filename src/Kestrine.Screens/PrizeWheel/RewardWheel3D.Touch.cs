namespace Kestrine.Screens.PrizeWheel;

// Turning the wheel by hand, and tapping its rewards.
public sealed partial class RewardWheel3D : InputListener
{
    const int NoTouch = -1;
    const float LongestTap = 0.3f, TapInches = 0.2f;
    /// <summary>
    /// When a finger catches the turning wheel, the wheel's own movement fades out at this rate: in a quarter of a second.
    /// </summary>
    const float CatchesPerSecond = 4;

    /// <summary>The inner and the outer radius of the ring where a finger can grab the wheel, in the wheel's units.</summary>
    [Authored] float dragColliderStartRadius = 0, dragColliderEndRadius = 0;
    /// <summary>How quickly the wheel takes on the finger's speed. A higher value is quicker.</summary>
    [Authored] float rotationDragThrowSpeed = 10;

    Graphic? uiRaycastTarget;
    int activeTouchId = NoTouch;
    /// <summary>
    /// The wheel's rotation minus the finger's direction from the wheel's centre, in degrees. Null while no finger holds the wheel.
    /// </summary>
    float? touchedRotation;
    /// <summary>
    /// The wheel's speed at the moment when the finger caught it. The wheel's own movement fades out from this speed, while the finger
    /// already moves the wheel.
    /// </summary>
    float caughtSpeed;
    double touchedDownTime;
    Vector3 lastTouchScreenPosition;

    public void ResetActiveTouch()
    {
        activeTouchId = NoTouch;
        touchedRotation = null;
    }

    public void AddInputListener()
    {
        ResetActiveTouch();
        inputController.AddInputListener(this);
    }

    public void OnTouchStart(TouchInput touchInput)
    {
        if (activeTouchId != NoTouch || claiming) return;
        activeTouchId = touchInput.FingerId;
        if (!IsOnWheelLayer(touchInput.LastPosition) || GetTouchPoint(touchInput.LastPosition) is not { } point) return;
        var distance = Vector3.Distance(point, Flat(rotationRoot!.Position)) / rotationRoot.WorldScale.X;
        if (distance <= dragColliderStartRadius || distance >= dragColliderEndRadius) return;
        touchedDownTime = Time.Now;
        lastTouchScreenPosition = touchInput.LastPosition;
        touchedRotation = Rotation - GetYawTowards(point);
        caughtSpeed = rotationSpd;
        standsUntil = 0;
    }

    public void OnDragStart(TouchInput touchInput) { }

    public void OnDragUpdate(TouchInput touchInput)
    {
        if (touchInput.FingerId == activeTouchId) lastTouchScreenPosition = touchInput.LastPosition;
    }

    public void OnDragEnd(TouchInput touchInput) { }

    public void OnTouchEnd(TouchInput touchInput)
    {
        if (touchInput.FingerId != activeTouchId) return;
        lastTouchScreenPosition = touchInput.LastPosition;
        var tapped = touchedRotation == null ? null : FindTapped(touchInput);
        // The wheel keeps turning at the speed that the finger gave it.
        ResetActiveTouch();
        if (tapped != null) RewardClicked?.Invoke(tapped);
    }

    BaseRewardTemplate? FindTapped(TouchInput touch)
    {
        if (Time.Now - touchedDownTime > LongestTap || Vector3.Distance(touch.StartPosition, touch.LastPosition) >= TapInches * device.Dpi)
            return null;
        return GetTouchPoint(lastTouchScreenPosition) is { } point && segments != null
            ? Array.Find(segments, data => data.Segment.IsTouchPositionWithinTouchRadius(point))?.Reward : null;
    }

    void Drag()
    {
        if (GetTouchPoint(lastTouchScreenPosition) is not { } point) return;
        var before = Rotation;
        touchedRotation += caughtSpeed * Time.Delta * (1 - Math.Clamp((float)(Time.Now - touchedDownTime) * CatchesPerSecond, 0, 1));
        TurnTo(GetYawTowards(point) + touchedRotation!.Value);
        if (Time.Delta > 0)
            rotationSpd = Approach(rotationSpd, MathF.IEEERemainder(Rotation - before, 360) / Time.Delta, rotationDragThrowSpeed);
    }

    /// <summary>Whether a touch reaches the wheel, and not a button or a dialog in front of it.</summary>
    bool IsOnWheelLayer(Vector3 screen)
    {
        if (interactionLocker.Locked || EventDispatcher.Current is not { } dispatcher) return false;
        if (!uiRaycastTarget) return true;
        List<SceneObject> hits = [];
        dispatcher.HitTest(new(screen.X, screen.Y), hits, uiRaycastTarget.Object.GetInParents<Canvas>(true));
        return hits is [var first, ..] && first == uiRaycastTarget.Object;
    }

    /// <summary>Returns the point where a touch hits the plane of the wheel. Null if the camera looks along that plane.</summary>
    Vector3? GetTouchPoint(Vector3 screen)
    {
        if (!image3DRender || !image3DRender.Cam || !rotationRoot) return null;
        var ray = image3DRender.Cam.ScreenToRay(new(screen.X, screen.Y));
        return MathF.Abs(ray.Direction.Y) < 1e-6f ? null : Flat(ray.At((rotationRoot.Position.Y - ray.Origin.Y) / ray.Direction.Y));
    }

    float GetYawTowards(Vector3 point)
    {
        var way = point - rotationRoot!.Position;
        return MathF.Atan2(way.X, way.Z) * 180 / MathF.PI;
    }

    static Vector3 Flat(Vector3 position) => position with { Y = 0 };
}
