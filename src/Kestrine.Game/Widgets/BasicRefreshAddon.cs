namespace Kestrine.Game.Widgets;

/// <summary>A part of a screen that is redrawn when the screen requests it.</summary>
public abstract class BasicRefreshAddon : Component
{
    public abstract void Refresh();

    public static void RefreshAll(IEnumerable<BasicRefreshAddon?>? addons)
    {
        foreach (var addon in addons ?? [])
            if (addon) addon.Refresh();
    }
}
