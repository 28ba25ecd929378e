namespace Quillon.UI.Animation.Paths;

/// <summary>
/// Keeps its object over a target: another object, one registered by name, or a point in the world. If the target leaves the screen, the
/// object can stay at the screen's border.
/// </summary>
public class FlowTransformTracker : Component
{
    /// <summary>The axes along which the object doesn't follow its target.</summary>
    public sealed class Constraints
    {
        [Authored] public bool X, Y, Z;
    }

    public sealed class ScreenPadding
    {
        [Authored] public float Top, Left, Right, Bottom;
    }

    /// <summary>Whether the target is found by its name. See <see cref="FlowTransformProxy"/>.</summary>
    [Authored] bool useProxyIdentifier;
    [Authored] SceneObject? targetTransform = null;
    [Authored] string proxyIdentifier = "";
    [Authored] bool shouldRespectTargetScale = false;
    [Authored] bool pixelPerfect = false;
    [Authored] Vector3 worldOffset = default, localOffset = default;
    [Authored] Vector2 screenOffset = default;
    /// <summary>
    /// If a UI element is tracked by an object in the world: whether the object is placed so that the main camera shows it over the
    /// element.
    /// </summary>
    [Authored] bool transformFinalPositionToMainCameraSpace = false;
    [Authored] Constraints axisConstraints = new();
    [Authored] bool keepOnScreen = false;
    /// <summary>Distances from the screen's edges at which the target counts as off screen, and as back on screen.</summary>
    [Authored] ScreenPadding offScreenPadding = new(), onScreenPadding = new();
    [Authored] float keepOnScreenBorder = 0;

    Vector3? targetPosition;
    Canvas? rootCanvas;
    bool awaitsName = true;

    public event Action<bool>? OnIsOffscreenChanged;
    public bool IsOffscreen { get; private set; }
    public Vector3 WorldPoint { get; private set; }
    public bool IsTargetUI { get; private set; }

    /// <summary>Tracks the object with this name. Offsets that aren't given stay unchanged.</summary>
    public virtual void Track(string identifier, Vector2? screenOffset = null, Vector3? worldOffset = null, Vector3? localOffset = null) =>
        Track(FlowTransformProxy.GetTransform(identifier), identifier, screenOffset, worldOffset, localOffset);

    public virtual void Track(
        SceneObject? target, Vector2? screenOffset = null, Vector3? worldOffset = null, Vector3? localOffset = null) =>
        Track(target, null, screenOffset, worldOffset, localOffset);

    void Track(SceneObject? target, string? identifier, Vector2? onScreen, Vector3? inWorld, Vector3? local)
    {
        targetTransform = target;
        targetPosition = null;
        awaitsName = true;
        useProxyIdentifier = identifier is not null;
        proxyIdentifier = identifier ?? proxyIdentifier;
        IsTargetUI = target != null && target.Rect != null;
        screenOffset = onScreen ?? screenOffset;
        worldOffset = inWorld ?? worldOffset;
        localOffset = local ?? localOffset;
        UpdateTracking();
    }

    /// <param name="worldPosition">Null keeps the point that was tracked before.</param>
    /// <param name="isUI">Whether the point is in the UI's space, instead of the space that the main camera sees.</param>
    public virtual void Track(Vector3? worldPosition, Vector2? screenOffset = null, bool isUI = false)
    {
        targetTransform = null;
        useProxyIdentifier = false;
        targetPosition = worldPosition ?? targetPosition;
        IsTargetUI = isUI;
        this.screenOffset = screenOffset ?? this.screenOffset;
        UpdateTracking();
    }

    /// <summary>Stops tracking. A target that was found by name is tracked again when the component is next enabled.</summary>
    public virtual void ClearTracking()
    {
        targetTransform = null;
        targetPosition = null;
        awaitsName = false;
    }

    /// <summary>Makes the tracker follow the top edge of the target's visible parts.</summary>
    public void CalculateWorldOffsetFromBounds()
    {
        if (targetTransform == null) return;
        var renderers = targetTransform.GetAllInChildren<Renderer>();
        if (renderers.Length > 0) worldOffset = new(0, renderers.Max(r => r.WorldBounds.Max.Y) - targetTransform.Position.Y, 0);
    }

    // The object must be placed even if this component is disabled.
    protected override void OnCreated() => FindAndFollow();

    protected override void OnEnabled()
    {
        awaitsName = true;
        FindAndFollow();
    }

    // The search by name is repeated: an object that was created just after this one may have registered the name.
    protected override void OnStarted() => FindAndFollow();

    void FindAndFollow()
    {
        if (awaitsName) AcquireTargetTransform();
        UpdateTracking();
    }

    protected override void OnLateUpdate()
    {
        // The named object may appear later, or be destroyed and replaced.
        if (targetTransform == null && awaitsName) AcquireTargetTransform();
        if (targetTransform != null || targetPosition is not null) UpdateTracking();
        else OnTrackingTransformLost();
    }

    protected virtual void OnTrackingTransformLost() { }

    protected virtual void AcquireTargetTransform()
    {
        if (useProxyIdentifier && proxyIdentifier.Length > 0) targetTransform = FlowTransformProxy.GetTransform(proxyIdentifier);
        if (targetTransform != null) IsTargetUI = targetTransform.Rect != null;
    }

    public virtual void UpdateTracking()
    {
        if (targetTransform != null)
        {
            if (shouldRespectTargetScale) Object.LocalScale = targetTransform.LocalScale;
            WorldPoint = targetTransform.ToWorld(localOffset) + worldOffset;
        }
        else if (targetPosition is { } point) WorldPoint = point + worldOffset;
        else return;

        if (Object.Rect == null) SetTransformPosition(WorldPoint with { Z = axisConstraints.Z ? Object.Position.Z : WorldPoint.Z });
        else if (Rect.Canvas is { } canvas && canvas != null) Place(canvas.Root.Rect.Area.Size);
    }

    protected virtual void SetTransformPosition(Vector3 position)
    {
        if (transformFinalPositionToMainCameraSpace && Camera.Main is { } main && main != null)
        {
            var (x, y) = GetScreenPoint(position);
            position = main.ScreenToWorld(new(x, y, -main.Object.Position.Z)) with { Z = 0 };
        }
        Object.Position = position;
    }

    /// <summary>
    /// Returns a position's point on screen, as seen by the camera of the target's canvas or else of the root canvas. Without a camera,
    /// positions already are in pixels.
    /// </summary>
    (float X, float Y) GetScreenPoint(Vector3 position)
    {
        var canvas = targetTransform != null && targetTransform.Rect != null ? targetTransform.Rect.Canvas : null;
        if (canvas == null) canvas = FindRootCanvas();
        var camera = canvas != null && canvas.Root.Mode != CanvasMode.Overlay ? canvas.Root.Camera : null;
        var point = camera != null ? camera.WorldToScreen(position) : position;
        return (point.X, point.Y);
    }

    Canvas? FindRootCanvas()
    {
        if (rootCanvas == null) rootCanvas = Array.Find(SceneObject.FindAll<Canvas>(), static canvas => canvas.Mode != CanvasMode.World);
        return rootCanvas;
    }

    void Place(Vector2 screen)
    {
        Vector2 place = default;
        if (IsTargetUI)
        {
            Object.Position = WorldPoint with { Z = 0 };
            place = Rect.AnchoredPosition;
        }
        else if (Camera.Main is { } camera && camera != null)
        {
            var view = camera.WorldToViewport(WorldPoint);
            place = new Vector2(view.X - 0.5f, view.Y - 0.5f) * screen;
        }

        if (keepOnScreen) place = Hold(place, screen / 2);
        place += screenOffset;
        if (!IsTargetUI && axisConstraints.X) place.X = Rect.AnchoredPosition.X;
        if (!IsTargetUI && axisConstraints.Y) place.Y = Rect.AnchoredPosition.Y;

        if (Object.LocalPosition.Z != 0) Object.LocalPosition = Object.LocalPosition with { Z = 0 };
        Rect.AnchoredPosition = pixelPerfect ? Vector2.Round(place) : place;
    }

    Vector2 Hold(Vector2 place, Vector2 half)
    {
        var padding = IsOffscreen ? onScreenPadding : offScreenPadding;
        var limit = half - new Vector2(
            place.X > 0 ? padding.Right : padding.Left,
            place.Y > 0 ? padding.Top : padding.Bottom);

        var x = MathF.Abs(place.X);
        var y = MathF.Abs(place.Y);
        // A position exactly on the limit changes nothing.
        var changes = IsOffscreen ? x < limit.X && y < limit.Y : x > limit.X || y > limit.Y;
        if (changes)
        {
            IsOffscreen = !IsOffscreen;
            OnIsOffscreenChanged?.Invoke(IsOffscreen);
        }

        if (!IsOffscreen || place == default) return place;
        var border = Vector2.Abs(limit - new Vector2(keepOnScreenBorder));
        return place * MathF.Min(x > 0 ? border.X / x : float.MaxValue, y > 0 ? border.Y / y : float.MaxValue);
    }
}
