namespace Quillon.UI.Layout;

/// <summary>Lets some objects rest while its own place is out of sight, such as what glows far down on a long page.</summary>
public sealed class VisibilityEnabler : Component
{
    /// <summary>Not its own object, which couldn't wake itself again.</summary>
    [Authored] SceneObject[] objectsToEnable = [];
    /// <summary>The window that it is seen through; the whole screen without one.</summary>
    [Authored] UIRect? maskRect = null;

    bool? wasVisible;

    // After lists have moved.
    protected override void OnLateUpdate()
    {
        var window = maskRect ? maskRect.ScreenArea : new(0, 0, Display.Width, Display.Height);
        var isVisible = Rect.ScreenArea.Intersect(window) is { Width: > 0, Height: > 0 };
        if (isVisible == wasVisible) return;
        wasVisible = isVisible;
        foreach (var resting in objectsToEnable) resting.Active = isVisible;
    }
}
