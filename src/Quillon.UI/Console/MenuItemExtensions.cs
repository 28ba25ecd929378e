namespace Quillon.UI.Console;

public static class MenuItemExtensions
{
    /// <summary>Returns the path of the folder that contains the item. If the item is a folder, returns its own path.</summary>
    public static string GetFolderPath(this IMenuItem item) =>
        (item.Parent?.GetFolderPath() ?? "") + (item.ItemType == MenuItemType.Folder ? item.GetRawLinkName() : "");

    public static bool HasChildren(this IMenuItem item) => item.Children is { Count: > 0 };
    public static bool HasParent(this IMenuItem item) => item.Parent != null;
    public static bool GetToggleValue(this IMenuItem item) => item.GetValueCallback?.Invoke() ?? false;
    public static bool PathIndexHasChild(string[] path, int index) => index + 1 < path.Length;

    public static IMenuItem? FindChild(this IMenuItem item, string name) => item.Children?.Find(child => child.Name == name);

    public static void AddChild(this IMenuItem item, IMenuItem child)
    {
        // If an entry is added below a button, the button becomes a folder.
        item.ActivateCallback = null;
        (item.Children ??= []).Add(child);
        child.Parent = item;
    }

    /// <summary>Adds an entry at a path, and creates missing folders. An existing entry at this path isn't replaced.</summary>
    public static void AddPath(this IMenuItem item, string[] path, int pathIndex, IMenuItem childItem)
    {
        var child = item.FindChild(path[pathIndex]);
        if (child == null)
        {
            child = PathIndexHasChild(path, pathIndex) ? new FolderMenuItem(path[pathIndex]) : childItem;
            child.Name = path[pathIndex];
            item.AddChild(child);
        }
        if (PathIndexHasChild(path, pathIndex)) child.AddPath(path, pathIndex + 1, childItem);
    }

    public static bool ActivatePath(this IMenuItem item, string[] path, int pathIndex)
    {
        if (item.FindChild(path[pathIndex]) is not { } child) return false;
        if (PathIndexHasChild(path, pathIndex) && child.HasChildren()) return child.ActivatePath(path, pathIndex + 1);
        child.TriggerCallback();
        return true;
    }

    /// <summary>Removes the entry at exactly this path, and folders that become empty.</summary>
    public static void RemovePath(this IMenuItem item, string[] path, int pathIndex)
    {
        if (item.FindChild(path[pathIndex]) is not { } child) return;
        if (PathIndexHasChild(path, pathIndex))
        {
            if (!child.HasChildren()) return;
            child.RemovePath(path, pathIndex + 1);
            if (child.HasChildren()) return;
        }
        item.Children!.Remove(child);
    }

    /// <summary>Returns the texts of a page's entries. On all pages but the root, an entry that leads back comes first.</summary>
    public static string[] GetLinks(this IMenuItem item) =>
        [.. item.HasParent() ? ["<"] : Array.Empty<string>(), .. item.Children?.Select(static child => child.GetLinkName()) ?? []];

    public static bool IsParentPath(this IMenuItem item, int index)
    {
        if (item.HasParent()) index--;
        return index < 0 || index >= (item.Children?.Count ?? 0);
    }

    /// <summary>Handles a click on an entry, and returns the page to show next.</summary>
    public static IMenuItem? OnChildClicked(this IMenuItem item, int index)
    {
        if (item.IsParentPath(index)) return item.Parent;
        var child = item.Children![item.HasParent() ? index - 1 : index];
        if (!child.HasCallback) return child;
        child.TriggerCallback();
        return item;
    }

    /// <summary>
    /// Compares texts, ignoring upper and lower case. Numbers are compared by their value: "Item 2" comes before "item 10".
    /// </summary>
    public static int NaturalSortCompare(string a, string b)
    {
        int i = 0, j = 0;
        while (i < a.Length && j < b.Length)
        {
            if (char.IsDigit(a[i]) && char.IsDigit(b[j]))
            {
                if (CompareNumbers(TakeNumber(a, ref i), TakeNumber(b, ref j)) is not 0 and var order) return order;
                continue;
            }
            var difference = char.ToLowerInvariant(a[i++]) - char.ToLowerInvariant(b[j++]);
            if (difference != 0) return difference;
        }
        return j < b.Length ? -1 : i < a.Length ? 1 : 0;
    }

    static ReadOnlySpan<char> TakeNumber(string text, ref int at)
    {
        var start = at;
        while (at < text.Length && char.IsDigit(text[at])) at++;
        while (start < at - 1 && char.GetNumericValue(text[start]) == 0) start++;
        return text.AsSpan(start, at - start);
    }

    /// <summary>Compares numbers of any length, given as their digits.</summary>
    static int CompareNumbers(ReadOnlySpan<char> a, ReadOnlySpan<char> b)
    {
        if (a.Length != b.Length) return Math.Sign(a.Length - b.Length);
        for (var i = 0; i < a.Length; i++)
            if (char.GetNumericValue(a[i]).CompareTo(char.GetNumericValue(b[i])) is not 0 and var order) return order;
        return 0;
    }
}
