namespace Quillon.UI.Animation.Paths;

/// <summary>Keeps its object over a target: another object, one known by name, or a point of the world. It can hold it at the screen's border.</summary>
public class FlowTransformTracker : Component
{
    [Authored] SceneObject? targetTransform = null;
    /// <summary>Counts when it is set, see <see cref="FlowTransformProxy"/>.</summary>
    [Authored] string proxyIdentifier = "";
    [Authored] bool shouldRespectTargetScale = false;
    [Authored] bool pixelPerfect = false;
    [Authored] Vector3 worldOffset = default, localOffset = default;
    [Authored] Vector2 screenOffset = default;
    [Authored] bool keepOnScreen = false;
    /// <summary>How far inside the edges the target counts as gone, and as back again: left, bottom, right, top.</summary>
    [Authored] Vector4 offScreenPadding = default, onScreenPadding = default;
    [Authored] float keepOnScreenBorder = 0;

    Vector3? targetPosition;

    public event Action<bool>? OnIsOffscreenChanged;
    public bool IsOffscreen { get; private set; }
    public Vector3 WorldPoint { get; private set; }
    public bool IsTargetUI => targetTransform != null && targetTransform.Rect != null;

    /// <summary>Offsets that aren't given stay as they are.</summary>
    public virtual void Track(string identifier, Vector2? screenOffset = null, Vector3? worldOffset = null, Vector3? localOffset = null) =>
        Track(FlowTransformProxy.GetTransform(identifier), identifier, screenOffset, worldOffset, localOffset);

    public virtual void Track(SceneObject? target, Vector2? screenOffset = null, Vector3? worldOffset = null, Vector3? localOffset = null) =>
        Track(target, "", screenOffset, worldOffset, localOffset);

    void Track(SceneObject? target, string identifier, Vector2? onScreen, Vector3? inWorld, Vector3? local)
    {
        (targetTransform, proxyIdentifier, targetPosition) = (target, identifier, null);
        (screenOffset, worldOffset, localOffset) = (onScreen ?? screenOffset, inWorld ?? worldOffset, local ?? localOffset);
        UpdateTracking();
    }

    public virtual void Track(Vector3 worldPosition, Vector2? screenOffset = null)
    {
        (targetTransform, proxyIdentifier, targetPosition) = (null, "", worldPosition);
        this.screenOffset = screenOffset ?? this.screenOffset;
        UpdateTracking();
    }

    public virtual void ClearTracking() => (targetTransform, proxyIdentifier, targetPosition) = (null, "", null);

    protected override void OnEnabled() => UpdateTracking();
    protected override void OnLateUpdate() => UpdateTracking();

    public virtual void UpdateTracking()
    {
        if (targetTransform == null && proxyIdentifier.Length > 0) targetTransform = FlowTransformProxy.GetTransform(proxyIdentifier);
        if (targetTransform != null)
        {
            if (shouldRespectTargetScale) Object.LocalScale = targetTransform.LocalScale;
            WorldPoint = targetTransform.ToWorld(localOffset) + worldOffset;
        }
        else if (targetPosition is { } point) WorldPoint = point + worldOffset;
        else return;

        if (Object.Rect == null) Object.Position = WorldPoint;
        else if (Rect.Canvas is { } canvas && canvas != null) Place(canvas.Root.Rect.Area.Size);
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
        Rect.AnchoredPosition = pixelPerfect ? new(MathF.Round(place.X), MathF.Round(place.Y)) : place;
    }

    Vector2 Hold(Vector2 place, Vector2 half)
    {
        var padding = IsOffscreen ? onScreenPadding : offScreenPadding;
        var limit = half - new Vector2(place.X > 0 ? padding.Z : padding.X, place.Y > 0 ? padding.W : padding.Y);
        var (x, y) = (MathF.Abs(place.X), MathF.Abs(place.Y));
        // Exactly on the limit nothing changes.
        var changes = IsOffscreen ? x < limit.X && y < limit.Y : x > limit.X || y > limit.Y;
        if (changes)
        {
            IsOffscreen = !IsOffscreen;
            OnIsOffscreenChanged?.Invoke(IsOffscreen);
        }
        if (!IsOffscreen || place == default) return place;
        var border = limit - new Vector2(keepOnScreenBorder);
        return place * MathF.Min(x > 0 ? border.X / x : float.MaxValue, y > 0 ? border.Y / y : float.MaxValue);
    }
}
