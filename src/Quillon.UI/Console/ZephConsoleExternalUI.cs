namespace Quillon.UI.Console;

/// <summary>The menus of the toolbar.</summary>
public enum ConsoleMenu { Channels, Levels, Search, Menu, Hide }

public delegate void ExternalUIToolbarButtonPressed(ConsoleMenu? menu);
public delegate void ExternalUIMenuButtonPressed(ZephConsoleStateMenuItem item);
public delegate void ExternalUISearchTermChanged(string searchTerm);
public delegate void ExternalUIConsoleLogSelected(LogEntryReference consoleLog);

/// <summary>A view of the console. The console tells the view what to show, and the view reports what the user presses.</summary>
public interface ZephConsoleExternalUI
{
    void SetActive(bool shouldEnable, ZephConsoleState zephConsoleState);
    void AddToolbarButtonListener(ExternalUIToolbarButtonPressed listener);
    void RemoveToolbarButtonListener(ExternalUIToolbarButtonPressed listener);
    void AddMenuButtonListener(ExternalUIMenuButtonPressed listener);
    void RemoveMenuButtonListener(ExternalUIMenuButtonPressed listener);
    void AddSearchTermChangedListener(ExternalUISearchTermChanged listener);
    void RemoveSearchTermChangedListener(ExternalUISearchTermChanged listener);
    void AddConsoleLogSelectedListener(ExternalUIConsoleLogSelected listener);
    void RemoveConsoleLogSelectedListener(ExternalUIConsoleLogSelected listener);
    void StateChanged(ZephConsoleState state);
    /// <param name="visibleChannels">The channels to show; null for all.</param>
    void RefreshLog(LogLevel consoleLevel, string searchTerm, string[]? visibleChannels);
    void LogSelected(LogEntryReference consoleLog);
    void MenuRemoved();
}

/// <param name="CurrentToolbarIndex">The open menu of the toolbar, or -1.</param>
/// <param name="Menu">The entries of the open menu. Null if it has none.</param>
public readonly record struct ZephConsoleState(int CurrentToolbarIndex, ZephConsoleStateMenuItem[]? Menu, string SearchTerm)
{
    public ConsoleMenu? CurrentConsoleMenu => CurrentToolbarIndex == -1 ? null : (ConsoleMenu)CurrentToolbarIndex;
}

/// <param name="Index">The number by which the view reports that the entry was pressed.</param>
/// <param name="MenuItem">The entry in the menu. Null for channels, levels, and the entry that leads back.</param>
public readonly record struct ZephConsoleStateMenuItem(
    string Text, bool ToggleValue, ZephConsoleStateMenuItem.VisualType Visual, int Index, IMenuItem? MenuItem = null)
{
    public enum VisualType { Button, Toggle, Folder, ParentFolder }
}
