namespace Quillon.UI.Console;

public enum MenuItemType { Folder, Button, Toggle, Enum }

/// <summary>A page or an entry of the console's menu.</summary>
public interface IMenuItem
{
    string Name { get; set; }
    /// <summary>What its path is made of: without its value.</summary>
    string GetRawLinkName();
    /// <summary>What is shown, with its value.</summary>
    string GetLinkName();
    MenuItemType ItemType { get; }
    bool HasCallback { get; }
    void TriggerCallback();
    List<IMenuItem>? Children { get; set; }
    IMenuItem? Parent { get; set; }
    Action? ActivateCallback { get; set; }
    Func<bool>? GetValueCallback { get; }
}
