/*
 * Keeps a tree of commands and remembers which of its pages is open. Adding, removing and
 * activating split the name at its slashes and hand the parts to the root folder. Clicks go by
 * index to the open page instead, and its answer becomes the next page. Changes to the tree, its
 * order or the open page drop the cached links, which are rebuilt on the next request.
 */
using System.Text.RegularExpressions;

namespace Quillon.UI.Console;

/// <param name="Path">The folder's path, as <see cref="MenuItemExtensions.GetFolderPath"/> returns it.</param>
public readonly record struct MenuItemSortSettings(string Path, bool SortEnabled);

/// <summary>The tree of developers' commands, each at a path like "Cheats/Add coins", and the page that is open.</summary>
public sealed partial class ZephCustomMenu
{
    readonly FolderMenuItem root = new("root") { Children = [] };
    IMenuItem currentMenu;
    /// <summary>
    /// The open page's links, or null if they must be rebuilt. Code that changes the tree or the
    /// page must reset this.
    /// </summary>
    string[]? currentLinks;
    MenuItemSortSettings[] sortOverrideSettings = [];
    bool automaticallySortMenuItems;

    public ZephCustomMenu() => currentMenu = root;

    public void AddButton(string name, Action activateCallback) => AddItem(name, new ButtonMenuItem(activateCallback));

    public void AddToggle(string name, Action activateCallback, Func<bool> getValueCallback) =>
        AddItem(name, new ToggleMenuItem(activateCallback, getValueCallback));

    public void AddEnum<T>(string name, Action<T> setValueCallback, Func<T> getValueCallback) =>
        AddItem(name, new EnumMenuItem<T>(setValueCallback, getValueCallback));

    public void AddList<T>(string name, IList<T> list, Action<T> setValueCallback, Func<T?> getValueCallback) =>
        AddItem(name, new ListMenuItem<T>(list, setValueCallback, getValueCallback));

    public void AddArray<T>(string name, T[] list, Action<T> setValueCallback, Func<T?> getValueCallback) =>
        AddItem(name, new ArrayMenuItem<T>(list, setValueCallback, getValueCallback));

    /// <summary>Adds an entry to the menu. If the path already exists, the old entry is kept.</summary>
    public void AddItem(string name, IMenuItem item)
    {
        if (string.IsNullOrEmpty(name)) return;
        root.AddPath(SplitPath(name), 0, item);
        // Sorts only after the item is in the tree, because its parent decides whether sorting
        // applies.
        if (item.Parent is FolderMenuItem folder && GetIsFolderSorted(folder)) ApplySortingRecursively(folder);
        currentLinks = null;
    }

    public void Remove(string name)
    {
        if (string.IsNullOrEmpty(name)) return;
        root.RemovePath(SplitPath(name), 0);
        // The open page may have been removed, too.
        while (currentMenu.Parent is { } parent && !parent.Children!.Contains(currentMenu)) currentMenu = parent;
        currentLinks = null;
    }

    /// <summary>
    /// Runs a command by its path, whatever page is open. Returns false for a null or empty name.
    /// </summary>
    public bool Activate(string name) => !string.IsNullOrEmpty(name) && root.ActivatePath(SplitPath(name), 0);

    public void SetSorting(bool sortByDefault, MenuItemSortSettings[]? settings)
    {
        automaticallySortMenuItems = sortByDefault;
        sortOverrideSettings = settings ?? [];
        // Folders that are no longer sorted keep their present order; the order of adding isn't
        // restored.
        ApplySortingRecursively(root);
        currentLinks = null;
    }

    public bool GetIsFolderSorted(FolderMenuItem? folder)
    {
        if (folder == null) return false;
        var path = folder.GetFolderPath();
        // The first setting with this path wins over the default, so a folder can be left unsorted
        // while the default is true.
        foreach (var setting in sortOverrideSettings)
            if (setting.Path == path) return setting.SortEnabled;
        return automaticallySortMenuItems;
    }

    public void PopToRoot()
    {
        currentMenu = root;
        currentLinks = null;
    }

    public IMenuItem GetCurrentMenuItem() => currentMenu;
    public string[] GetCurrentMenuLink() => currentLinks ??= currentMenu.GetLinks();

    public void OnCurrentLinkClicked(int index)
    {
        // The index counts entries as ZephConsole lists them: on a page with a parent, 0 leads
        // back and 1 is the first child; on the root, 0 is the first child. Without a next page,
        // the root opens.
        currentMenu = currentMenu.OnChildClicked(index) ?? root;
        currentLinks = null;
    }

    void ApplySortingRecursively(IMenuItem? item)
    {
        if (item?.Children is not { Count: > 0 } children) return;
        if (item is FolderMenuItem folder && GetIsFolderSorted(folder))
            children.Sort(static (a, b) => MenuItemExtensions.NaturalSortCompare(a.GetRawLinkName(), b.GetRawLinkName()));
        // Subfolders are visited even if this folder isn't sorted, since each has its own setting.
        children.ForEach(ApplySortingRecursively);
    }

    /// <summary>
    /// Spaces around slashes are dropped, so "Cheats / Add coins" and "Cheats/Add coins" give the
    /// same two parts.
    /// </summary>
    static string[] SplitPath(string path) => Slash().Split(path);

    [GeneratedRegex(@"\s*\/\s*")]
    private static partial Regex Slash();
}
