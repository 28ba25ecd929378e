namespace Kestrine.Game.Widgets;

/// <summary>A part of a screen that draws itself anew when the screen says so.</summary>
public abstract class BasicRefreshAddon : Component
{
    public abstract void Refresh();

    public static void RefreshAll(IEnumerable<BasicRefreshAddon?>? addons)
    {
        foreach (var addon in addons ?? [])
            if (addon) addon.Refresh();
    }
}
