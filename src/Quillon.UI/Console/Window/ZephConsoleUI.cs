namespace Quillon.UI.Console.Window;

/// <summary>The console's window. It has no state of its own: it shows the console's state, and reports what was pressed.</summary>
public sealed class ZephConsoleUI : Component, ZephConsoleExternalUI
{
    [Authored] ZephConsoleUIToolbar? toolbar;
    [Authored] ZephConsoleUILog? log;
    [Authored] ZephConsoleUIMenuController? menus;
    [Authored] SceneObject? visibleRoot;
    [Authored] ZephConsoleUISearch? search;
    [Authored] ZephConsoleUILogInspector? logInspector;
    [Authored] CanvasScaler? canvasHeightScaler;
    [Authored] bool dontDestroyOnLoad = true;

    event ExternalUIToolbarButtonPressed? OnToolbarButton;
    event ExternalUIMenuButtonPressed? OnMenuButton;
    event ExternalUISearchTermChanged? OnSearchTermChanged;
    event ExternalUIConsoleLogSelected? OnConsoleLogSelected;

    public static bool IsScreenPortrait() => Display.Width < Display.Height;

    protected override void OnCreated()
    {
        if (toolbar) toolbar.OnToolbarChanged += menu => OnToolbarButton?.Invoke(menu);
        if (menus) menus.OnMenuItemSelected += item => OnMenuButton?.Invoke(item);
        if (search) search.SearchChanged += term => OnSearchTermChanged?.Invoke(term);
        if (logInspector) logInspector.OnLogInspectorClosed += () => OnConsoleLogSelected?.Invoke(default);
        if (log) log.OnConsoleLogSelected += entry =>
        {
            LogSelected(entry);
            OnConsoleLogSelected?.Invoke(entry);
        };
        if (dontDestroyOnLoad) Object.Persistent = true;
    }

    protected override void OnEnabled()
    {
        if (canvasHeightScaler) canvasHeightScaler.Match = IsScreenPortrait() ? 0 : 1;
    }

    public void SetActive(bool shouldEnable, ZephConsoleState state)
    {
        if (visibleRoot) visibleRoot.Active = shouldEnable;
        StateChanged(state);
        if (log) log.SetActive(shouldEnable);
    }

    public void StateChanged(ZephConsoleState state)
    {
        if (toolbar) toolbar.UpdateState(state);
        if (menus) menus.SetState(state);
        if (search) search.SetState(state);
    }

    public void RefreshLog(LogLevel consoleLevel, string searchTerm, string[]? visibleChannels)
    {
        if (log) log.RefreshLog(consoleLevel, searchTerm, visibleChannels);
    }

    public void LogSelected(LogEntryReference consoleLog)
    {
        if (logInspector) logInspector.ShowForLog(consoleLog);
    }

    public void MenuRemoved()
    {
        if (menus) menus.MenuRemoved();
    }

    public void AddToolbarButtonListener(ExternalUIToolbarButtonPressed listener) => OnToolbarButton += listener;
    public void RemoveToolbarButtonListener(ExternalUIToolbarButtonPressed listener) => OnToolbarButton -= listener;
    public void AddMenuButtonListener(ExternalUIMenuButtonPressed listener) => OnMenuButton += listener;
    public void RemoveMenuButtonListener(ExternalUIMenuButtonPressed listener) => OnMenuButton -= listener;
    public void AddSearchTermChangedListener(ExternalUISearchTermChanged listener) => OnSearchTermChanged += listener;
    public void RemoveSearchTermChangedListener(ExternalUISearchTermChanged listener) => OnSearchTermChanged -= listener;
    public void AddConsoleLogSelectedListener(ExternalUIConsoleLogSelected listener) => OnConsoleLogSelected += listener;
    public void RemoveConsoleLogSelectedListener(ExternalUIConsoleLogSelected listener) => OnConsoleLogSelected -= listener;
}
