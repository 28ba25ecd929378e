namespace Quillon.UI;

/// <summary>
/// Keeps an element over a point of the world, and goes when what it follows goes. Its anchors belong in the middle of the canvas.
/// </summary>
public class QLUIWorldTracker : Component
{
    /// <summary>What is followed, or else the place.</summary>
    [Authored] public SceneObject? TrackingTransform { get; set; }
    [Authored] public Vector3? TrackingWorldPosition { get; set; }
    [Authored] public QLRootUI? Root { get; set; }
    /// <summary>The main camera without one.</summary>
    [Authored] public Camera? Cam { get; set; }
    [Authored] public Vector3 WorldOffset { get; set; }
    [Authored] public Vector2 ScreenOffset { get; set; }

    public virtual void Track(Vector3 worldPosition, Vector2 screenOffset)
    {
        (TrackingTransform, TrackingWorldPosition, ScreenOffset) = (null, worldPosition, screenOffset);
        UpdateTracking();
    }

    public virtual void Track(SceneObject worldTransform, Vector2 screenOffset, Vector3 worldOffset)
    {
        (TrackingTransform, TrackingWorldPosition, ScreenOffset, WorldOffset) = (worldTransform, null, screenOffset, worldOffset);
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
