namespace Kestrine.Game.UI.Controls;

/// <summary>Finds out how much of a rectangle is on the screen.</summary>
public static class VisibilityUtils
{
    public static int CountCornersVisibleFrom(this UIRect rect)
    {
        var min = rect.Area.Min;
        var max = rect.Area.Max;
        return Count(min) + Count(new(min.X, max.Y)) + Count(max) + Count(new(max.X, min.Y));

        int Count(Vector2 corner) =>
            rect.LocalToScreen(corner) is { X: >= 0, Y: >= 0 } at && at.X < Display.Width && at.Y < Display.Height ? 1 : 0;
    }

    public static bool IsVisibleFrom(this UIRect rect) => rect.CountCornersVisibleFrom() > 0;
    public static bool IsFullyVisibleFrom(this UIRect rect) => rect.CountCornersVisibleFrom() == 4;
}
