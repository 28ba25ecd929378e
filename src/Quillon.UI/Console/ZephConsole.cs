using Quillon.UI.Console.Plugins;

namespace Quillon.UI.Console;

public delegate void ZephCLogSelectedHandler(LogEntryReference logIndex);

/// <summary>
/// The developers' console: the log, and a menu to which any part of the game can add commands. Players have no console; the static methods
/// then do nothing. Code that adds a menu path must remove it when the command is no longer available.
/// </summary>
/// <remarks>Contains the console's state. Views draw it, and report what was pressed.</remarks>
public sealed class ZephConsole : Component, IChannelResponder
{
    static readonly string[] levels = Enum.GetNames<LogLevel>();

    readonly List<ZephConsoleExternalUI> externalUIs = [];
    readonly ZephConsoleView builtInView;
    ImmediateGui gui = null!;
    EventDispatcher input = null!;
    ZephConsoleLogger? logger;
    bool visible = true;
    int currentTopMenuIndex = -1;
    string searchTerm = "";

    public ZephConsole() => builtInView = new(this);

    public static ZephConsole? instance { get; private set; }
    public static bool Exists => instance;
    /// <summary>Whether the built-in view shows the channel of each entry. It doesn't if only one channel is shown.</summary>
    public static bool ShowChannel { get; set; }
    /// <summary>Whether the console is open. While it is, the game must ignore keys.</summary>
    public static bool HasKeyboard => Exists && instance!.visible;

    internal LogLevel ViewingLevel { get; private set; } = LogLevel.Debug;
    /// <summary>The channels that are shown; null for all.</summary>
    internal string[]? ViewingChannels { get; private set; }

    public ZephCustomMenu Menu { get; } = new();
    public event Action? OnVisiblityChanged;
    public event ZephCLogSelectedHandler? OnLogSelectedHandler;
    /// <summary>Draws a plug-in that is shown instead of the log.</summary>
    public Action<ImmediateGui>? DrawGUIBodyHandler { get; private set; }

    /// <summary>Draws a page that replaces the whole console, such as the password entry. Null to show the console.</summary>
    internal Action<ImmediateGui>? Gate { get; set; }

    public bool Visible
    {
        get => visible;
        set
        {
            visible = value;
            Enabled = value;
            input.Object.Active = value;
            if (!value) gui.Draw(null);
            var state = State;
            foreach (var ui in externalUIs.ToArray()) ui.SetActive(value, state);
            OnVisiblityChanged?.Invoke();
        }
    }

    public ZephConsoleState State => new(currentTopMenuIndex, GetCurrentMenu(), searchTerm);

    public static ZephConsole Start(bool visible)
    {
        if (instance) return instance;
        if (ZephConsoleLogger.Instance == null)
            EngineLog.Info("ZephConsoleLogger is not initialised: the console will know no channels, and hear of no new entries.");
        var console = new SceneObject("ZephConsole").Add<ZephConsole>();
        console.Visible = visible;
        return console;
    }

    public static void AddMenu(string name, Action callback)
    {
        if (instance) instance.Menu.AddButton(name, callback);
    }

    public static void AddToggle(string name, Action toggleCallback, Func<bool> getterCallback)
    {
        if (instance) instance.Menu.AddToggle(name, toggleCallback, getterCallback);
    }

    public static void AddEnum<T>(string name, Action<T> setterCallback, Func<T> getterCallback)
    {
        if (instance) instance.Menu.AddEnum(name, setterCallback, getterCallback);
    }

    public static void AddList<T>(string name, IList<T> items, Action<T> setterCallback, Func<T?> getterCallback)
    {
        if (instance) instance.Menu.AddList(name, items, setterCallback, getterCallback);
    }

    public static void AddArray<T>(string name, T[] items, Action<T> setterCallback, Func<T?> getterCallback)
    {
        if (instance) instance.Menu.AddArray(name, items, setterCallback, getterCallback);
    }

    public static void RemoveMenu(string name)
    {
        if (!instance) return;
        instance.Menu.Remove(name);
        foreach (var ui in instance.externalUIs) ui.MenuRemoved();
        // Removed entries mustn't stay on screen, where they could be pressed.
        if (instance.currentTopMenuIndex == (int)ConsoleMenu.Menu) instance.PushState();
    }

    public static bool ActivateMenu(string name) => instance && instance.Menu.Activate(name);

    /// <summary>Returns the console's plug-in of this type, which is created if necessary.</summary>
    public T RegisterPlugin<T>() where T : Component, new() => Object.TryGet<T>(out var there) ? there : Object.Add<T>();

    protected override void OnCreated()
    {
        if (!instance) instance = this;
        Object.Persistent = true;
        gui = ImmediateGui.Create(Object);
        // The console has its own dispatcher, since the game's may be locked, or not exist yet.
        input = new SceneObject("Input", Object).Add<EventDispatcher>();
        // Higher finger ids are ignored: they belong to a bot, which may be playing a song behind the console.
        input.LastFinger = 2;
        // Without this, every press here would be cancelled when the game locks or unlocks its own dispatcher.
        input.ComesFirst = true;
        Object.Add<ZephCInspector>();
        Menu.AddButton("Clear", Clear);
    }

    protected override void OnEnabled()
    {
        logger = ZephConsoleLogger.Instance;
        logger?.SetChannelResponder(this);
    }

    protected override void OnUpdate()
    {
        var draw = Gate ?? DrawGUIBodyHandler ?? (HasExternalUI() ? null : builtInView.Draw);
        gui.Draw(draw);
    }

    protected override void OnDestroyed() => logger?.SetChannelResponder(null);

    public void Clear() => logger?.Clear();

    public void Focus(Action<ImmediateGui> handler) => DrawGUIBodyHandler = handler;
    public void Defocus()
    {
        DrawGUIBodyHandler = null;
        builtInView.Follow();
    }

    public void HandleChannelAdded(string newChannel)
    {
        if (currentTopMenuIndex == (int)ConsoleMenu.Channels) PushState();
    }

    internal bool ShouldShow(LogEntry entry) => Shows(entry, ViewingLevel, ViewingChannels, searchTerm);

    /// <summary>Whether an entry passes all filters.</summary>
    public static bool Shows(LogEntry entry, LogLevel level, IReadOnlyCollection<string>? channels, string searchTerm) =>
        entry.level >= level
        && (channels is null or { Count: 0 } || channels.Contains(entry.GetChannel()))
        && (searchTerm.Length == 0 || entry.message?.FindSequenceIgnoreCase(searchTerm) >= 0);

    // Views

    public bool HasExternalUI() => externalUIs.Count > 0;

    public void AddExternalUI(ZephConsoleExternalUI ui)
    {
        if (externalUIs.Contains(ui)) return;
        externalUIs.Add(ui);
        ui.AddToolbarButtonListener(OnToolbarButton);
        ui.AddMenuButtonListener(OnMenuButton);
        ui.AddSearchTermChangedListener(OnSearchTermChanged);
        ui.AddConsoleLogSelectedListener(OnLogSelected);
        ui.SetActive(visible, State);
        ui.RefreshLog(ViewingLevel, searchTerm, ViewingChannels);
    }

    public void RemoveExternalUI(ZephConsoleExternalUI ui)
    {
        if (!externalUIs.Remove(ui)) return;
        ui.RemoveToolbarButtonListener(OnToolbarButton);
        ui.RemoveMenuButtonListener(OnMenuButton);
        ui.RemoveSearchTermChangedListener(OnSearchTermChanged);
        ui.RemoveConsoleLogSelectedListener(OnLogSelected);
    }

    public void SetSelectedLogOnExternalUIs(LogEntryReference log)
    {
        foreach (var ui in externalUIs) ui.LogSelected(log);
    }

    void PushState()
    {
        var state = State;
        foreach (var ui in externalUIs) ui.StateChanged(state);
    }

    void FilterChanged()
    {
        foreach (var ui in externalUIs) ui.RefreshLog(ViewingLevel, searchTerm, ViewingChannels);
    }

    // Input from the views

    internal void OnToolbarButton(ConsoleMenu? menu)
    {
        Defocus();
        if (menu == ConsoleMenu.Hide)
        {
            Visible = !visible;
            return;
        }
        var index = menu is { } chosen ? (int)chosen : -1;
        // Pressing the open menu's button closes the menu.
        currentTopMenuIndex = index == currentTopMenuIndex ? -1 : index;
        if (menu == ConsoleMenu.Menu) Menu.PopToRoot();
        PushState();
    }

    internal void OnMenuButton(ZephConsoleStateMenuItem item)
    {
        switch ((ConsoleMenu)currentTopMenuIndex)
        {
            case ConsoleMenu.Channels when logger is not null && item.Index < logger.Channels.Count:
                ViewingChannels = Toggle(logger.Channels[item.Index]);
                FilterChanged();
                break;
            case ConsoleMenu.Levels:
                ViewingLevel = (LogLevel)item.Index;
                FilterChanged();
                break;
            case ConsoleMenu.Menu:
                Menu.OnCurrentLinkClicked(item.Index);
                break;
            default: return;
        }

        PushState();
    }

    string[]? Toggle(string channel)
    {
        if (channel == ZephConsoleLogger.AllChannelsName) return null;
        if (ViewingChannels is null) return [channel];
        if (!ViewingChannels.Contains(channel)) return [.. ViewingChannels, channel];
        return ViewingChannels.Length == 1 ? null : [.. ViewingChannels.Where(other => other != channel)];
    }

    internal void OnSearchTermChanged(string term)
    {
        searchTerm = term;
        builtInView.Follow();
        FilterChanged();
    }

    internal void OnLogSelected(LogEntryReference log)
    {
        if (log.HasValue) OnLogSelectedHandler?.Invoke(log);
        else Defocus();
    }

    /// <summary>Returns the entries of the open menu.</summary>
    ZephConsoleStateMenuItem[]? GetCurrentMenu() => (ConsoleMenu)currentTopMenuIndex switch
    {
        ConsoleMenu.Channels => logger?.Channels.Select((channel, i) => new ZephConsoleStateMenuItem(
            channel, ViewingChannels?.Contains(channel) ?? i == 0, ZephConsoleStateMenuItem.VisualType.Toggle, i)).ToArray(),
        ConsoleMenu.Levels => [.. levels.Select((level, i) => new ZephConsoleStateMenuItem(
            level, i == (int)ViewingLevel, ZephConsoleStateMenuItem.VisualType.Toggle, i))],
        ConsoleMenu.Menu => GetPage(Menu.GetCurrentMenuItem()),
        _ => null,
    };

    static ZephConsoleStateMenuItem[] GetPage(IMenuItem page)
    {
        List<ZephConsoleStateMenuItem> entries = [];
        if (page.Parent != null) entries.Add(new("<<", false, ZephConsoleStateMenuItem.VisualType.ParentFolder, 0));
        foreach (var child in page.Children ?? [])
        {
            var visual = child.HasChildren() ? ZephConsoleStateMenuItem.VisualType.Folder
                : child.ItemType == MenuItemType.Toggle ? ZephConsoleStateMenuItem.VisualType.Toggle
                : ZephConsoleStateMenuItem.VisualType.Button;
            entries.Add(new(child.GetRawLinkName(), child.GetToggleValue(), visual, entries.Count, child));
        }
        return [.. entries];
    }
}
