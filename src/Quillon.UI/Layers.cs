namespace Quillon.UI;

public readonly record struct RectOffset(
    [property: Authored] int left, [property: Authored] int right, [property: Authored] int top, [property: Authored] int bottom);

public enum ScreenOrientation { Portrait = 1, PortraitUpsideDown = 2, LandscapeLeft = 3, LandscapeRight = 4 }

/// <summary>Determines how the UI fits the screen in certain orientations.</summary>
public sealed class QLUIScreenConfig
{
    [Authored] public ScreenOrientation[] ScreenOrientations = [];
    /// <summary>The space that is left free at each side, in units of the canvas.</summary>
    [Authored] public RectOffset Offset;
    [Authored] public float ScalerMatchWidthOrHeight { get; set => field = Math.Clamp(value, 0, 1); }

    /// <summary>Landscape if the window is wider than high, otherwise portrait.</summary>
    public static ScreenOrientation CurrentOrientation =>
        Display.Height >= Display.Width ? ScreenOrientation.Portrait : ScreenOrientation.LandscapeLeft;
}

/// <summary>An object with a fixed order among its siblings, in whatever order they are added.</summary>
public interface QLUIOrderable
{
    int UISortOrder { get; }
}

public sealed class QLUIOrdering : Component, QLUIOrderable
{
    [Authored] public int UISortOrder { get; set; }

    /// <summary>Sorts the children by their order, which is 0 if a child has none. Children with the same order aren't swapped.</summary>
    public static void ApplyOrdering(SceneObject parent)
    {
        var sorted = parent.Children.OrderBy(
            static child => child.Get<QLUIOrderable>() is { } orderable && orderable.Exists() ? orderable.UISortOrder : 0).ToArray();
        for (var i = 0; i < sorted.Length; i++) sorted[i].SiblingIndex = i;
    }
}

/// <summary>Keeps a layer clear of notches and round corners.</summary>
public sealed class QLUISafeRegionConstrain : Component
{
    public RectOffset CurrentOffset { get; private set; }

    public void ApplyOffset(RectOffset offset)
    {
        if (!Object.Rect) return;
        CurrentOffset = offset;
        Rect.StretchToParent(offset);
    }
}

/// <summary>Marks an object that stays on its layer when the scene is unloaded.</summary>
public class QLUISceneLoadPersisted : Component;

/// <summary>Marks the controls among its object's descendants, so that <see cref="QLRootUI.HasInputActivity"/> can ignore them.</summary>
public sealed class QLUITouchPassthrough : Component;

public static class QLUIExtensions
{
    public static void StretchToParent(this UIRect rect) => rect.Fill();
    public static void StretchToParent(this UIRect rect, Vector2 padding) => rect.Fill(padding.X, padding.Y, padding.X, padding.Y);
    public static void StretchToParent(this UIRect rect, Vector2 offsetMin, Vector2 offsetMax) =>
        rect.Fill(offsetMin.X, offsetMin.Y, -offsetMax.X, -offsetMax.Y);
    public static void StretchToParent(this UIRect rect, RectOffset padding) =>
        rect.Fill(padding.left, padding.bottom, padding.right, padding.top);
}
