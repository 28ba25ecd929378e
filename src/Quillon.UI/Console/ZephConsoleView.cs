namespace Quillon.UI.Console;

/// <summary>The console's view for as long as there is no window, or if its template is broken.</summary>
sealed class ZephConsoleView(ZephConsole console)
{
    const int MenuItemWidth = 270;
    static readonly Color menuColor = new(0.8f, 0.6f, 0);
    static readonly ConsoleMenu[] toolbar = Enum.GetValues<ConsoleMenu>();

    readonly List<int> cachedLogs = [];
    /// <summary>Beyond the end: it follows.</summary>
    double scrollPosition = double.MaxValue;
    (int, object?, LogLevel, string) cachedFor;
    LogEntry entry;

    public void Draw(QuickGui gui)
    {
        var state = console.State;
        gui.Row(toolbar.Length);
        foreach (var menu in toolbar)
            if (gui.Button(Mark(menu.ToString(), menu == state.CurrentConsoleMenu), menuColor)) console.OnToolbarButton(menu);

        if (state.CurrentConsoleMenu == ConsoleMenu.Menu && state.Menu is { Length: 0 }) gui.Label("No Custom Menus...", menuColor);
        var columns = Math.Max(1, (int)gui.Width / MenuItemWidth);
        foreach (var row in (state.Menu ?? []).Chunk(columns))
        {
            gui.Row(columns);
            foreach (var item in row)
                if (gui.Button(item.MenuItem?.GetLinkName() ?? Mark(item.Text, item.ToggleValue), menuColor)) console.OnMenuButton(item);
            for (var i = row.Length; i < columns; i++) gui.Label("", menuColor);
        }
        if (state.CurrentConsoleMenu == ConsoleMenu.Search && gui.Field(state.SearchTerm) is var term && term != state.SearchTerm)
            console.OnSearchTermChanged(term);
        DrawLog(gui);
    }

    static string Mark(string text, bool isOn) => isOn ? $"[{text}]" : text;

    void DrawLog(QuickGui gui)
    {
        UpdateCache();
        var follows = scrollPosition == double.MaxValue;
        if (!follows && gui.Button("Scroll to bottom", menuColor)) follows = true;
        if (follows) scrollPosition = double.MaxValue;
        var (room, height) = (gui.RoomLeft, cachedLogs.Count * (double)QuickGui.LineHeight);
        gui.BeginScroll(ref scrollPosition, height);
        var showsChannel = ZephConsole.ShowChannel && console.ViewingChannels is not [_];
        var first = (int)(scrollPosition / QuickGui.LineHeight);
        gui.Skip(first * (double)QuickGui.LineHeight);
        for (var i = first; i < cachedLogs.Count && i <= first + room / QuickGui.LineHeight + 1; i++)
        {
            if (!Logger.Ring.TryRead(cachedLogs[i], ref entry)) continue;
            if (gui.Line(entry.GetZephConsoleMessage(showsChannel), entry.GetColorForLevel()))
                console.OnLogSelected(new(cachedLogs[i]));
        }
        gui.EndScroll();
        if (scrollPosition >= height - room - 1) scrollPosition = double.MaxValue;
    }

    void UpdateCache()
    {
        ZephConsoleLogger.Instance?.FlushQueuedThreadLogs();
        var now = (ZephConsoleLogger.Instance?.StateHash ?? Logger.Ring.GetLatestIndex(), (object?)console.ViewingChannels,
            console.ViewingLevel, console.State.SearchTerm);
        if (now == cachedFor) return;
        cachedFor = now;
        cachedLogs.Clear();
        Logger.Ring.Find(console.ShouldShow, cachedLogs);
    }
}
