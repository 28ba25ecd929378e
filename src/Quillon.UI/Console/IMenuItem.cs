namespace Quillon.UI.Console;

public enum MenuItemType { Folder, Button, Toggle, Enum }

/// <summary>A page or an entry of the console's menu.</summary>
public interface IMenuItem
{
    string Name { get; set; }
    /// <summary>Returns the item's text without the tick of a toggle. For a folder, the text ends with a slash, as in paths.</summary>
    string GetRawLinkName();
    /// <summary>Returns the item's text with the tick of a toggle.</summary>
    string GetLinkName();
    MenuItemType ItemType { get; }
    bool HasCallback { get; }
    void TriggerCallback();
    List<IMenuItem>? Children { get; set; }
    IMenuItem? Parent { get; set; }
    Action? ActivateCallback { get; set; }
    Func<bool>? GetValueCallback { get; }
}
