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
    (object?, LogLevel, string) cachedFor;
    /// <summary>What comes from here on wasn't looked at yet.</summary>
    int nextLog;
    LogEntry entry;

    public void Follow() => scrollPosition = double.MaxValue;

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
        if (!follows && gui.Button("Scroll to bottom", menuColor)) Follow();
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
        if (scrollPosition >= height - room - 1) Follow();
    }

    /// <summary>Only what is new is looked at: there may be 100,000 lines, and a hundred more each second.</summary>
    void UpdateCache()
    {
        ZephConsoleLogger.Instance?.FlushQueuedThreadLogs();
        var now = ((object?)console.ViewingChannels, console.ViewingLevel, console.State.SearchTerm);
        if (now != cachedFor || nextLog > Logger.Ring.GetLatestIndex() + 1)
        {
            (cachedFor, nextLog) = (now, 0);
            cachedLogs.Clear();
        }
        nextLog = Logger.Ring.Find(console.ShouldShow, cachedLogs, nextLog);

        var earliest = Logger.Ring.GetEarliestIndex();
        var lost = 0;
        while (lost < cachedLogs.Count && cachedLogs[lost] < earliest) lost++;
        if (lost == 0) return;
        cachedLogs.RemoveRange(0, lost);
        // What is in sight stays there.
        scrollPosition -= lost * (double)QuickGui.LineHeight;
    }
}
