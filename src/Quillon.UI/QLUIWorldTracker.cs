namespace Quillon.UI;

/// <summary>
/// Keeps a UI element over a point in the world, and destroys it when its target is destroyed. The element's anchors must be in the middle
/// of the canvas.
/// </summary>
public class QLUIWorldTracker : Component
{
    /// <summary>The object to follow. Without one, <see cref="TrackingWorldPosition"/> is used.</summary>
    [Authored] public SceneObject? TrackingTransform { get; set; }
    [Authored] public Vector3? TrackingWorldPosition { get; set; }
    [Authored] public QLRootUI? Root { get; set; }
    /// <summary>The camera that sees the target. Null for the main camera.</summary>
    [Authored] public Camera? Cam { get; set; }
    [Authored] public Vector3 WorldOffset { get; set; }
    [Authored] public Vector2 ScreenOffset { get; set; }

    public virtual void Track(Vector3 worldPosition, Vector2 screenOffset)
    {
        TrackingTransform = null;
        TrackingWorldPosition = worldPosition;
        ScreenOffset = screenOffset;
        UpdateTracking();
    }

    public virtual void Track(SceneObject worldTransform, Vector2 screenOffset, Vector3 worldOffset)
    {
        TrackingTransform = worldTransform;
        TrackingWorldPosition = null;
        ScreenOffset = screenOffset;
        WorldOffset = worldOffset;
        UpdateTracking();
    }

    protected override void OnEnabled() => UpdateTracking();
    protected override void OnStarted() => UpdateTracking();

    protected override void OnLateUpdate()
    {
        if (TrackingTransform || TrackingWorldPosition is not null) UpdateTracking();
        else OnTrackingTransformLost();
    }

    protected virtual void OnTrackingTransformLost() => Object.Destroy();

    public virtual void UpdateTracking()
    {
        if (!Root) Root = QLRootUI.InternalInstance;
        if (!Root || (TrackingTransform ? TrackingTransform.Position : TrackingWorldPosition) is not { } point) return;
        Rect.AnchoredPosition = Root.WorldToScreenAnchor(point + WorldOffset, Cam ? Cam : Camera.Main) + ScreenOffset;
    }
}
