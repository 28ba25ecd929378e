namespace Quillon.UI.Console;

/// <summary>The console's built-in view, used until the console window exists, or if the window's template is broken.</summary>
sealed class ZephConsoleView(ZephConsole console)
{
    const int MenuItemWidth = 270;
    static readonly Color menuColor = new(0.8f, 0.6f, 0);
    static readonly ConsoleMenu[] toolbar = Enum.GetValues<ConsoleMenu>();

    /// <summary>
    /// The scroll range above and below the first visible line. The real range is unknown, since not all lines are measured.
    /// </summary>
    const double Room = 1_000_000;

    readonly List<int> cachedLogs = [];
    /// <summary>Cached heights of the lines that have been measured, by their log index.</summary>
    readonly Dictionary<int, float> heights = [];
    /// <summary>The index of the first visible line.</summary>
    int first;
    /// <summary>The height of the first visible line's hidden upper part.</summary>
    float hidden;
    float lastWidth;
    bool follows = true;
    (object?, LogLevel, string) cachedFor;
    /// <summary>The log index of the first entry that hasn't been filtered yet.</summary>
    int nextLog;
    LogEntry entry;

    public void Follow() => follows = true;

    public void Draw(ImmediateGui gui)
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

    void DrawLog(ImmediateGui gui)
    {
        UpdateCache();
        if (!follows && gui.Button("Scroll to bottom", menuColor)) Follow();
        if (heights.Count > 1000 || gui.Width != lastWidth) heights.Clear();
        lastWidth = gui.Width;

        var room = gui.RoomLeft;
        var position = Room;
        gui.BeginScroll(ref position, 2 * Room);
        if (position < Room) follows = false;
        if (follows) FindEnd(gui, room);
        else Move(gui, (float)(position - Room));
        gui.Skip(position - hidden);

        var bottom = -hidden;
        for (var i = first; i < cachedLogs.Count && bottom < room; i++)
        {
            var height = GetHeight(gui, i);
            bottom += height;
            if (gui.Line(Read(i), entry.GetColorForLevel(), height)) console.OnLogSelected(new(cachedLogs[i]));
        }

        gui.EndScroll();
        if (bottom <= room) Follow();
    }

    /// <summary>Finds the first line to draw when the newest one is at the bottom.</summary>
    void FindEnd(ImmediateGui gui, float room)
    {
        first = cachedLogs.Count;
        hidden = -room;
        while (first > 0 && hidden < 0) hidden += GetHeight(gui, --first);
        hidden = Math.Max(0, hidden);
    }

    void Move(ImmediateGui gui, float by)
    {
        first = Math.Clamp(first, 0, Math.Max(0, cachedLogs.Count - 1));
        hidden += by;
        while (hidden < 0 && first > 0) hidden += GetHeight(gui, --first);
        while (first < cachedLogs.Count - 1 && hidden >= GetHeight(gui, first)) hidden -= GetHeight(gui, first++);
        hidden = Math.Max(0, hidden);
    }

    float GetHeight(ImmediateGui gui, int place)
    {
        if (!heights.TryGetValue(cachedLogs[place], out var height)) heights[cachedLogs[place]] = height = gui.MeasureLine(Read(place));
        return height;
    }

    /// <summary>Returns an entry's text. Empty if another thread has just overwritten the entry.</summary>
    string Read(int place) => Logger.Ring.TryRead(cachedLogs[place], ref entry)
        ? entry.GetZephConsoleMessage(ZephConsole.ShowChannel && console.ViewingChannels is not [_]) : "";

    /// <summary>
    /// Adds the new entries that pass the filters. Old ones aren't checked again: there may be 100,000, and a hundred more each second.
    /// </summary>
    void UpdateCache()
    {
        ZephConsoleLogger.Instance?.FlushQueuedThreadLogs();
        var now = ((object?)console.ViewingChannels, console.ViewingLevel, console.State.SearchTerm);
        if (now != cachedFor || nextLog > Logger.Ring.GetLatestIndex() + 1)
        {
            cachedFor = now;
            nextLog = 0;
            cachedLogs.Clear();
            heights.Clear();
        }
        nextLog = Logger.Ring.Find(console.ShouldShow, cachedLogs, nextLog);

        var earliest = Logger.Ring.GetEarliestIndex();
        var lost = 0;
        while (lost < cachedLogs.Count && cachedLogs[lost] < earliest) lost++;
        if (lost == 0) return;
        cachedLogs.RemoveRange(0, lost);
        // The index is corrected, so that the same lines stay visible.
        first = Math.Max(0, first - lost);
    }
}
