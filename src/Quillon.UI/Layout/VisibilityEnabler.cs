namespace Quillon.UI.Layout;

/// <summary>Deactivates some objects, such as glowing effects far down on a long page, while its own rectangle can't be seen.</summary>
public sealed class VisibilityEnabler : Component
{
    /// <summary>
    /// The objects to deactivate. This component's own object must not be among them, since it couldn't be activated again.
    /// </summary>
    [Authored] SceneObject[] objectsToEnable = [];
    /// <summary>The viewport in which the rectangle is visible. Null for the whole screen.</summary>
    [Authored] UIRect? maskRect = null;

    bool? wasVisible;

    // This runs late in the frame, after lists have moved.
    protected override void OnLateUpdate()
    {
        var window = maskRect ? maskRect.ScreenArea : new(0, 0, Display.Width, Display.Height);
        var isVisible = Rect.ScreenArea.Intersect(window) is { Width: > 0, Height: > 0 };
        if (isVisible == wasVisible) return;
        wasVisible = isVisible;
        foreach (var resting in objectsToEnable) resting.Active = isVisible;
    }
}
