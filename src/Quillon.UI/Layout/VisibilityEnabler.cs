namespace Quillon.UI.Layout;

/// <summary>Deactivates some objects while its own rectangle is out of sight, such as glowing effects far down on a long page.</summary>
public sealed class VisibilityEnabler : Component
{
    /// <summary>Must not include this component's object, which couldn't activate itself again.</summary>
    [Authored] SceneObject[] objectsToEnable = [];
    /// <summary>The viewport in which the rectangle is visible. Null for the whole screen.</summary>
    [Authored] UIRect? maskRect = null;

    bool? wasVisible;

    // Runs late in the frame, after lists have moved.
    protected override void OnLateUpdate()
    {
        var window = maskRect ? maskRect.ScreenArea : new(0, 0, Display.Width, Display.Height);
        var isVisible = Rect.ScreenArea.Intersect(window) is { Width: > 0, Height: > 0 };
        if (isVisible == wasVisible) return;
        wasVisible = isVisible;
        foreach (var resting in objectsToEnable) resting.Active = isVisible;
    }
}
