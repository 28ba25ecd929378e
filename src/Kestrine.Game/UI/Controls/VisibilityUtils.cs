namespace Kestrine.Game.UI.Controls;

/// <summary>Tells what of a rectangle lies on the screen.</summary>
public static class VisibilityUtils
{
    public static int CountCornersVisibleFrom(this UIRect rect)
    {
        var area = rect.ScreenArea;
        return CountWithin(area.Min.X, area.Max.X, Display.Width) * CountWithin(area.Min.Y, area.Max.Y, Display.Height);
    }

    public static bool IsVisibleFrom(this UIRect rect) => rect.CountCornersVisibleFrom() > 0;
    public static bool IsFullyVisibleFrom(this UIRect rect) => rect.CountCornersVisibleFrom() == 4;

    static int CountWithin(float from, float to, int length) =>
        (from >= 0 && from < length ? 1 : 0) + (to >= 0 && to < length ? 1 : 0);
}
